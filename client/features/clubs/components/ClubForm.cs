/*
 * Three controls for the settings of a club: its sign, its language and the level needed to join.
 * Each keeps its value behind a property whose setter compares or checks before it stores, and
 * then brings the display up to date. Language and level tell their listeners from there; the
 * LogoPicker does so through ConfirmSelection, which a tap on a sign reaches by way of
 * OnLogoSelected. CreateClub reads all three, EditClub the language and the level.
 */
using System.Globalization;
using Source.Core.Localization;

namespace Source.Features.Clubs.Components;

/// <summary>Lets a leader choose his club's sign.</summary>
public sealed class LogoPicker : Component
{
    private const float Small = 0.7f;

    public ClubLogo? clubLogoPrefab;

    /// <summary>Lies behind the chosen one.</summary>
    public Box? selector;
    public Box? logoHolder;
    public Listeners<string> onSelectionConfirmed = new();

    private readonly List<ClubLogo> logoInstances = [];
    private string selectedLogo = "";

    private static string[] Offered => Feature.Instance.AvailableLogos;

    public string SelectedLogo
    {
        get => selectedLogo;
        set
        {
            // An unknown slug is logged and dropped, so the earlier choice and its mark stay.
            if (!Offered.Contains(value))
            {
                Log.Error($"The Logo \"{value}\" doesn't exist.");
                return;
            }
            selectedLogo = value;
            MoveSelector();
        }
    }

    /// <summary>
    /// The copies are made anew when the slugs differ from the offered ones in content or order.
    /// With the same list a reopened picker keeps what it has.
    /// </summary>
    protected override void OnEnable()
    {
        // A new rank may have brought more.
        if (!logoInstances.Select(logo => logo.LogoSlug).SequenceEqual(Offered)) InstantiateLogos();
    }

    public void InstantiateLogos()
    {
        foreach (var logo in logoInstances) logo.SceneObject.Destroy();
        logoInstances.Clear();
        foreach (var slug in Offered)
        {
            var logo = clubLogoPrefab!.Copy(logoHolder!.SceneObject);
            logo.SceneObject.Name = slug;
            logo.Transform.LocalScale = new(Small);
            logo.LogoSlug = slug;
            logo.Button!.Interactable = true;
            // The loop variable is a new one in every pass, so each handler keeps the slug of its
            // own sign.
            logo.Button.Clicked += () => OnLogoSelected(slug);
            logoInstances.Add(logo);
        }
        // A choice that is no longer offered gives way to the first sign, or to "" when none is
        // offered. This writes the field directly, because the property would refuse "" with an
        // error.
        if (!Offered.Contains(selectedLogo)) selectedLogo = Offered.FirstOrDefault("");
        MoveSelector();
    }

    private void MoveSelector()
    {
        // Before the copies exist nothing matches and the mark stays where it is. InstantiateLogos
        // ends with this call, so a choice made earlier gets its mark then.
        if (logoInstances.Find(logo => logo.LogoSlug == selectedLogo) is not { } chosen) return;
        selector!.SceneObject.SetParent(chosen.SceneObject, keepWorldPlace: false);
        selector.SceneObject.SiblingIndex = 0;
    }

    public void OnLogoSelected(string slug)
    {
        SelectedLogo = slug;
        ConfirmSelection();
    }

    public void ConfirmSelection() => onSelectionConfirmed.Invoke(selectedLogo);
}

/// <summary>The language of a club, chosen as the player chooses his own.</summary>
public sealed class LanguageDropdown : Component
{
    public SkinableImage? languageFlag;
    public LocalizedText? languageText;
    public Listeners<CultureInfo> onLanguageChanged = new();

    private CultureInfo? _language;

    public CultureInfo Language
    {
        get => _language ?? App.Instance.Localization.CultureInfo;
        set
        {
            // This compares with the field, not with the property: the field starts as null, so
            // the first assignment passes even when it equals the language of the app.
            if (_language?.Name == value.Name) return;
            _language = value;
            var code = LocalizationManager.CulturalInfoToLocaleLong(value);
            languageFlag?.Address = "sidemenu/languages/" + code;
            languageText?.TranslationSlug = "settings.lang_" + code;
            onLanguageChanged.Invoke(value);
        }
    }

    /// <summary>
    /// The getter gives the app's language while none is set, and the setter stores it, fills flag
    /// and text and tells the listeners. A language set before this makes the setter return at
    /// once.
    /// </summary>
    protected override void OnCreate() => Language = Language;

    public void ChangeLanguage() => App.Instance.Scenes.ShowPopupScene("languageselection/scenes/LanguageSelection",
        new SceneParameter("selectedLanguage", Language) { ["callback"] = (Action<CultureInfo>)OnLanguageChanged });

    public void OnLanguageChanged(CultureInfo culture)
    {
        // The popup holds this callback and may call it when the dropdown has already been
        // destroyed.
        if (this.IsAlive()) Language = culture;
    }
}

/// <summary>The level that it takes to join. Held buttons count faster and faster.</summary>
public sealed class LevelSetting : Component
{
    private const double FirstWait = 0.3, ShortestWait = 0.02, Faster = 0.9;

    public bool maxLevelIsUserLevel = true;
    public SkinableText? level;
    public DefaultButton? plus, minus;
    public Listeners<int> onLevelChanged = new();

    private int minLevel = 1;
    private Routine? _sweep;

    public int MinLevel
    {
        get => minLevel;
        set
        {
            // Values outside the range are dropped silently, and number and listeners stay
            // untouched. For a player of level 20 this takes 1 to 20; without maxLevelIsUserLevel
            // there is no upper limit, but zero and less are still refused.
            if (value <= 0 || maxLevelIsUserLevel && value > App.Instance.Data.User.Level) return;
            Set(value);
        }
    }

    /// <summary>Shows what a club has already, also when its leader is below that.</summary>
    public void Set(int value)
    {
        // No range is checked here, so callers other than MinLevel answer for the value
        // themselves.
        minLevel = value;
        level?.Value = value.ToString();
        onLevelChanged.Invoke(value);
    }

    protected override void OnCreate()
    {
        plus!.HoldDown += SweepUp;
        plus.Released += CancelSweep;
        plus.Clicked += () => MinLevel++;
        minus!.HoldDown += SweepDown;
        minus.Released += CancelSweep;
        minus.Clicked += () => MinLevel--;
    }

    public void SweepUp() => Sweep(1);
    public void SweepDown() => Sweep(-1);

    private void Sweep(int step)
    {
        // Stops a sweep that still runs, as two at once would count together.
        CancelSweep();
        _sweep = StartRoutine(Steps(step));
    }

    private IEnumerator<Wait> Steps(int step)
    {
        // Each wait is nine tenths of the last: 0.3, 0.27, 0.243 and so on, until after 26 cuts it
        // is about 0.0194, no longer above ShortestWait, and stays there. The loop has no end of
        // its own; at the limit MinLevel refuses the steps and it runs on until CancelSweep.
        for (var wait = FirstWait; ; wait = wait > ShortestWait ? wait * Faster : wait)
        {
            MinLevel += step;
            yield return Wait.Seconds(wait);
        }
    }

    public void CancelSweep() => _sweep?.Stop();
}
