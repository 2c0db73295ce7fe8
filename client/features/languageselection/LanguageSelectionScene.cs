/*
 * Shows a button for each supported language and hands the picked one to the callback it was
 * opened with. Initialize needs that callback, chooses the starting language and builds the
 * buttons from one template. A tap only moves the selection; SetLanguage reports it and closes the
 * scene.
 */
using System.Globalization;
using System.Numerics;
using Source.Core.Localization;

namespace Source.Features.LanguageSelection;

/// <summary>Lets the player pick a language. What becomes of it is up to whoever opened the screen.</summary>
public sealed class LanguageSelectionScene : SceneController
{
    /// <summary>So few languages get larger stickers on a smaller trunk.</summary>
    private const int Few = 4, FewColumns = 2;
    private const float Larger = 1.45f;

    /// <summary>Nobody glues stickers straight.</summary>
    private static readonly float[] Tilts = [-1.5f, 1, -1, 2, 1.5f];

    /// <summary>A template with a <see cref="Setting"/>.</summary>
    public SceneObject? languageButtonPrefab;
    public GridLayoutGroup? buttonList;
    public Box? trunk;

    /// <summary>
    /// The buttons by their language code, so that a choice can switch off the others.
    /// </summary>
    private readonly Dictionary<string, Setting> _languageButtons = [];
    private LocalizationManager _localizationManager = null!;
    private Action<CultureInfo>? _callback;
    private CultureInfo _selectedLanguage = CultureInfo.InvariantCulture;

    public override void Initialize(SceneParameter parameter)
    {
        _localizationManager = App.Instance.Localization;
        if (!parameter.TryGetValueAs("callback", out _callback))
        {
            Log.Error("The Language Selection Scene needs a SceneParameter \"callback\" of type Action<CultureInfo> in order to do anything.");
            CloseScene();
            return;
        }
        // Whoever opens the scene may name the language to start with; otherwise it is the one in
        // use.
        _selectedLanguage = parameter.TryGetValueAs("selectedLanguage", out CultureInfo? selected) ? selected : _localizationManager.CultureInfo;
        var codes = Languages();
        foreach (var code in codes) AddButton(code);
        // Rounds the rows up: 3 languages in 2 columns give (3 + 2 - 1) / 2 = 2 rows, and 1 gives
        // 1.
        if (codes.Count <= Few) PackSmallTrunk((codes.Count + FewColumns - 1) / FewColumns);
    }

    private void PackSmallTrunk(int rows)
    {
        buttonList!.ConstraintCount = FewColumns;
        buttonList.Transform.LocalScale *= Larger;
        buttonList.Box.AnchoredPosition -= new Vector2(0, 16);
        // The cells are measured before scaling, so their height is multiplied by the same factor
        // as the list.
        trunk?.Size = new Vector2(680, 180 + rows * (buttonList.CellSize.Y + buttonList.Spacing.Y) * Larger);
    }

    private string NameOf(string code) => _localizationManager.GetTranslatedText("settings.lang_" + code);

    /// <summary>The chosen one first, the others by their names.</summary>
    private List<string> Languages()
    {
        var chosen = LocalizationManager.CulturalInfoToLocaleLong(_selectedLanguage);
        // The chosen language is listed even if it isn't among the supported ones. It is left out
        // of the rest, and repeated codes are dropped, because the dictionary holds one button per
        // code and a second one would no longer follow the selection.
        return [chosen, .. App.Instance.Data.RemoteConfig.SupportedLanguages.Where(code => code != chosen).Distinct().OrderBy(NameOf, StringComparer.CurrentCulture)];
    }

    private void AddButton(string code)
    {
        var place = languageButtonPrefab!.Copy(buttonList!.SceneObject);
        place.Name = code;
        var button = place.GetComponentInChildren<Setting>(includeInactive: true)!;
        // The count of buttons so far picks the tilt, so this must come before the button is
        // stored below. The sixth button starts again with the first tilt.
        button.Transform.LocalRotation = button.Transform.LocalRotation with { Z = Tilts[_languageButtons.Count % Tilts.Length] };
        button.OnImageAddress = button.OffImageAddress = "sidemenu/languages/" + code;
        button.text!.Value = NameOf(code);
        button.IsOn = code == LocalizationManager.CulturalInfoToLocaleLong(_selectedLanguage);
        button.onToggle.Add(_ => SelectLanguage(code));
        _languageButtons[code] = button;
    }

    /// <summary>One is always chosen: a tap on it changes nothing.</summary>
    public void SelectLanguage(string code)
    {
        _selectedLanguage = LocalizationManager.LocaleLongToCulturalInfo(code);
        // Sets the tapped button, too, so a tap that switched the chosen one off switches it on
        // again.
        foreach (var (other, button) in _languageButtons) button.IsOn = other == code;
    }

    public void SetLanguage()
    {
        // Only here does the choice leave the scene; closing it in another way reports nothing.
        _callback?.Invoke(_selectedLanguage);
        CloseScene();
    }
}
