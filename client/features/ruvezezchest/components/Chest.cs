namespace Source.Features.RuvezezsChest.Components;

/// <summary>The backend's numbers; the pictures of each chest lie in the folder of its name.</summary>
public enum ChestSkins
{
    NormalChest = 0,
    RedChest = 1,
    GoldChest = 2,
}

/// <summary>The chest with its locks and its magpie, and what can be done with it now.</summary>
public sealed class Chest : Component
{
    private const string JokerIncreaseActive = "ruvezezchest/joker-increase/ft_btn_increase_active";

    /// <summary>Seconds.</summary>
    private const double AppearTime = 0.5, UpgradeTime = 1, UpgradeAfter = 0.4;

    public SkinableSpriteSheetAnimator? opening;
    public SkinableImage? chestImage, increasedGlow, figureBody, leftWing, rightWing;
    public SceneObject[] indicators = [];

    /// <summary>How many keys are missing.</summary>
    public LocalizedText? hint;
    public SkinableText? countdown, jokerOpenText;

    /// <summary>One of them shows: a hint, the time of the lock with what opens it at once, or the way to the treasure.</summary>
    public SceneObject? hintGroup, countdownGroup, jokerOpen, freeOpen;

    /// <summary>Not there yet when the screen opens.</summary>
    public CanvasGroup? optionalParts;
    public DefaultButton? upgradeButton;
    public SceneObject? upgradeGroup;
    public CanvasGroup? upgraded;

    /// <summary>In the offer of the red chest.</summary>
    public SkinableImage? jokerIncreaseImage;
    public DefaultButton? jokerIncreaseButton;

    private Routine? _countdown;
    private bool _isInitialized;

    public event Action? OnTapUpgrade;

    /// <summary>The lock has opened by itself.</summary>
    public event Action<Feature>? OnColdDown;

    public ChestSkins Skin { get; private set; }

    public bool ButtonVisibility
    {
        get;
        set
        {
            field = value;
            upgradeGroup?.SetActive(value);
        }
    } = true;

    public CanvasGroup CGroup => field ??= chestImage!.GetComponent<CanvasGroup>() ?? chestImage!.SceneObject.AddComponent<CanvasGroup>();
    public ImageFX? GlowFx => field ??= chestImage?.GetComponent<ImageFX>();

    protected override void OnCreate() => CGroup.Alpha = 0;

    public void Initialize(ChestSkins skin)
    {
        Skin = skin;
        upgraded!.Alpha = 1;
        upgraded.SceneObject.SetActive(skin != ChestSkins.NormalChest);
        upgradeButton!.SceneObject.SetActive(skin == ChestSkins.NormalChest);
        if (Feature.Instance.IsUpgrade) Upgrade(skin);
        else SetSkin(skin);
        if (!_isInitialized) upgradeButton.Clicked += () => OnTapUpgrade?.Invoke();
        _isInitialized = true;
        optionalParts!.Alpha = 0;
    }

    public void SetSkin(ChestSkins skin)
    {
        var folder = $"ruvezezchest/Chests/{skin}/";
        if (opening!.Address != folder + "chest_open_sequence/chestopen_sprite")
        {
            opening.Address = folder + "chest_open_sequence/chestopen_sprite";
            chestImage!.Address = folder + "ft_challenge_chest";
            increasedGlow!.Address = folder + "ft_chest_glow";
            figureBody!.Address = folder + "ft_ruvezez_body";
            leftWing!.Address = rightWing!.Address = folder + "ft_ruvezez_wing";
        }
        if (CGroup.Alpha < 1) CGroup.FadeTo(1, AppearTime);
    }

    /// <summary>Lets the player see that his chest has become a better one.</summary>
    public void Upgrade(ChestSkins chestSkin)
    {
        CGroup.Alpha = 1;
        upgradeButton!.SceneObject.SetActive(false);
        upgraded!.SceneObject.SetActive(true);
        upgraded.FadeTo(1, UpgradeTime).From(0);
        GlowFx?.Play();
        this.DelayAction(() => SetSkin(chestSkin), UpgradeAfter);
    }

    public void UpdateIndicators()
    {
        foreach (var (lit, isDone) in indicators.Zip(Feature.Instance.Chest.CompletedTasksOrdered)) lit.SetActive(isDone);
    }

    public void UpdateChest()
    {
        if (Feature.Instance is not { } feature) return;
        var chest = feature.Chest;
        SetHint(chest.CompletedTasksCount);
        bool isLocked = chest.CanBeOpenedIn > TimeSpan.Zero;
        hintGroup!.SetActive(!chest.Completed);
        freeOpen!.SetActive(chest.Completed && !isLocked);
        countdownGroup!.SetActive(chest.Completed && isLocked);
        jokerOpen!.SetActive(chest.Completed && isLocked);
        if (!chest.Completed || !isLocked) return;
        jokerOpenText!.Value = $"{feature.JokerPriceClaim}{TextIcons.JokerBig} {App.Instance.Localization.GetTranslatedText("joker.open_now")}";
        if (_countdown is not { IsRunning: true }) _countdown = StartRoutine(CountDown());
    }

    /// <summary>A hidden chest does not count.</summary>
    protected override void OnEnable()
    {
        if (_isInitialized) UpdateChest();
    }

    private IEnumerator<Wait> CountDown()
    {
        while (Feature.Instance.Chest.CanBeOpenedIn is var left && left > TimeSpan.Zero)
        {
            countdown!.Value = left.Formatted(true, true);
            yield return Wait.Seconds(1);
        }
        _countdown = null;
        OnColdDown?.Invoke(Feature.Instance);
    }

    public void SetHint(int completedTasksCount)
    {
        if (completedTasksCount is >= 0 and <= 2) hint!.TranslationSlug = $"ruvezez.hint{completedTasksCount}";
    }

    public void FadeOptionalData(float opacity, float duration) => optionalParts!.FadeTo(opacity, duration);

    /// <summary>The joker is on its way into the chest.</summary>
    public void JokerIncrease()
    {
        increasedGlow!.SceneObject.SetActive(true);
        jokerIncreaseImage!.Address = JokerIncreaseActive;
        jokerIncreaseButton!.Interactable = false;
    }
}
