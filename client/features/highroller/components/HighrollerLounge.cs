using Source.Components.GameIcons;
using Source.Components.SwitchView;
using Source.Components.Touch;

namespace Source.Features.Highroller.Components;

/// <summary>The games of the lounge, and how long it is still the player's.</summary>
[Requires(typeof(SwitchViewController))]
public sealed class HighrollerLounge : Component
{
    private const string EnterTimer = "enter", TimeTimer = "time";
    private const double EnterDelay = 0.25;

    public GameIcon? highrollerGame, highrollerJackpot;
    public ScrollView? gamesScrollRect;
    public SkinableText? highrollerTimeRemaining;

    /// <summary>How the icons come in: each after the one before it.</summary>
    public float duration = 0.5f, delay = 0.08f;
    public Curve ease = Ease.OutCubic;

    private readonly List<EnterAnimation> _items = [];
    private SwitchViewController _viewController = null!;

    protected override void OnCreate()
    {
        _viewController = GetComponent<SwitchViewController>()!;
        _viewController.Activated += OnActivated;
        _viewController.Deactivated += OnDeactivated;
        foreach (var game in Feature.Instance.HighrollerSlots)
        {
            var icon = (game.HasJackpot ? highrollerJackpot : highrollerGame)!.Copy(gamesScrollRect!.Content!.SceneObject);
            icon.Game = game;
            _items.Add(icon.GetComponent<EnterAnimation>()!);
        }
    }

    /// <summary>Also when he comes back from a game: what is hidden loses its timers.</summary>
    protected override void OnEnable() =>
        this.DelayActionWithId(TimeTimer, () => highrollerTimeRemaining!.Value = Feature.Instance.HighrollerTimeLeft.ToTimeLeftText(), 1, loops: -1, instant: true);

    private void OnActivated(SwitchViewController view, bool instant) =>
        this.DelayActionWithId(EnterTimer, () => _items.ForEach(item => item.Animate(duration, ease, delay)), EnterDelay);

    private void OnDeactivated(SwitchViewController view, bool instant) => _items.ForEach(item => item.Reset());

    protected override void OnDestroy()
    {
        _viewController.Activated -= OnActivated;
        _viewController.Deactivated -= OnDeactivated;
    }
}

/// <summary>Slides in from the side.</summary>
public sealed class EnterAnimation : Component
{
    /// <summary>What slides; its object keeps its place in the row.</summary>
    public CanvasGroup? canvasGroup;
    public bool autoInit = true;
    public float startX;

    protected override void OnCreate()
    {
        if (autoInit) Reset();
    }

    public void Reset()
    {
        var box = canvasGroup!.Box;
        Tween.KillAll(box);
        Tween.KillAll(canvasGroup);
        canvasGroup.Alpha = 0;
        box.AnchoredPosition = box.AnchoredPosition with { X = startX };
    }

    /// <param name="delay">Between this one and the one before it.</param>
    public void Animate(float duration, Curve ease, float delay)
    {
        Reset();
        float wait = SceneObject.SiblingIndex * Math.Max(0, delay);
        canvasGroup!.Box.MoveXTo(0, duration).SetEase(ease).SetDelay(wait);
        canvasGroup.FadeTo(1, duration / 2).SetDelay(wait);
    }
}

/// <summary>A game in its mirror.</summary>
public sealed class GameIcon : DefaultButton
{
    public RemoteImage? slotIcon;
    public JackpotLabel? label;

    /// <summary>Set once.</summary>
    public Game? Game
    {
        get;
        set
        {
            field = value;
            _ = slotIcon!.LoadUrl(value!.RoundThumbnailUrl);
            if (value.HasJackpot) label?.Init(value.Jackpots[0]);
        }
    }

    protected override void ActualClick() => Game?.Play();
}

/// <summary>The gift of the house: to be opened, or how long it takes until the next one.</summary>
public sealed class GiftSubFeature : AskButton
{
    private const string Timer = "countdown";

    public SkinableText? textField;

    protected override void OnCreate()
    {
        base.OnCreate();
        Feature.Instance.KeepInformed(this, Refresh);
    }

    // A hidden button loses its countdown.
    protected override void OnEnable() => Refresh(Feature.Instance);

    private void Refresh(Feature feature)
    {
        if (IsActiveAndEnabled) this.DelayActionWithId(Timer, Tick, 1, loops: -1, instant: true);
    }

    private void Tick()
    {
        if (Feature.Instance is not { IsPlayerHighroller: true, Gift: { } gift })
        {
            Disabled = true;
            this.ClearDelayedActionWithId(Timer);
            return;
        }
        Disabled = !gift.IsCollectable;
        if (gift.IsCollectable)
        {
            this.ClearDelayedActionWithId(Timer);
            textField!.SetSlug("highroller.gift_collect");
        }
        else textField!.Value =
            $"{App.Instance.Localization.GetTranslatedText("highroller.available_in")} {(gift.CollectableAt - App.Instance.Data.ServerTime).Formatted(true, true)}";
    }
}
