/*
 * Shows how a duel ended and sees to what must happen when the player leaves. ResultScene supplies
 * the opponent's looks and the sinking animation; WinScene and LoseScene decide when it runs and
 * when the scene closes. A win is collected on the way out even without a tap on the button. A
 * loss is reported to its listeners when the scene is destroyed.
 */
namespace Source.Events.HighrollerDuel.Scenes;

/// <summary>The end of a duel. What it shows sinks away at last.</summary>
public abstract class ResultScene : SceneController
{
    private const float SunkenY = -650, SunkenWidth = 0.3f, SunkenAlpha = 0.15f;
    private const double SinkTime = 0.65;

    public CanvasGroup? popup;
    public Avatar? opponentAvatar;

    protected void ShowOpponent()
    {
        // If no opponent or no looks are known, the avatar stays as it is.
        if (Event.Instance.Service?.Players.Values.FirstOrDefault(player => !player.IsUser)?.Avatar is { } look) opponentAvatar?.SetFromAvatarData(look);
    }

    protected void Sink(double delay, double fadeDelay, Action? onComplete = null)
    {
        popup!.Box.MoveYTo(SunkenY, SinkTime).SetEase(Ease.InBack).SetDelay(delay);
        popup.Transform.ScaleTo(popup.Transform.LocalScale with { X = SunkenWidth }, SinkTime).SetEase(Ease.InBack).SetDelay(delay);
        // The callback hangs on the fade, not on the movement, so it comes fadeDelay plus 0.65
        // seconds after the call.
        popup.FadeTo(SunkenAlpha, SinkTime).SetDelay(fadeDelay).OnComplete(onComplete ?? (() => { }));
    }
}

/// <summary>The duel is won.</summary>
public sealed class WinScene : ResultScene
{
    /// <summary>
    /// The popup moves from 0.6 to 1.25 seconds and fades from 0.65 to 1.3, so closing at 1.5
    /// leaves both time to finish.
    /// </summary>
    private const double SinkDelay = 0.6, FadeDelay = 0.65, CloseDelay = 1.5;

    public SkinableText? chipsAmount, loyaltyPoints;
    public DefaultButton? collectBtn;
    public ChipsStream? fallingAnimation;

    private RewardHelper.Reward[] _won = [];

    public override void Initialize(SceneParameter parameter)
    {
        ShowOpponent();
        var (chips, loyalty) = (parameter.GetValueOrDefault("chips").GetValue<string>(), parameter.GetValueOrDefault("loyalty").GetValue<string>());
        chipsAmount!.Value = Service.Service.ReadNumber(chips).ToChipString();
        loyaltyPoints!.Value = loyalty ?? "";
        _won = [new SerializedReward { Type = "chips", Amount = chips }.ToReward(), new SerializedReward { Type = "loyaltypoints", Amount = loyalty }.ToReward()];
        Event.PlaySound("win");
    }

    public void OnTapCollect()
    {
        if (collectBtn!.Disabled) return;
        fallingAnimation!.MakeItRain();
        Collect();
        Event.PlaySound("big_chip_fall");
        Sink(SinkDelay, FadeDelay);
        this.DelayAction(CloseScene, CloseDelay);
    }

    private void Collect()
    {
        // The disabled button is also the mark that the win was collected: OnTapCollect and
        // OnRequestCloseScene both check it, so neither collects a second time.
        collectBtn!.Disabled = true;
        if (Event.Instance.IsActive) Event.Instance.Service?.SendCollectCommand();
        // The end of the duels may have paid it, also when no heartbeat has told of that yet.
        Features.BookedRewards.Feature.Instance?.NoteSeen(_won);
    }

    protected override void OnRequestCloseScene()
    {
        if (!collectBtn!.Disabled) Collect();
        base.OnRequestCloseScene();
    }
}

/// <summary>The duel is lost.</summary>
public sealed class LoseScene : ResultScene
{
    /// <summary>The player has seen it, whichever way he left. All listeners are forgotten then.</summary>
    public static event Action? UserTapOk;

    private bool _isLeaving;

    public override void Initialize(SceneParameter parameter)
    {
        ShowOpponent();
        Event.PlaySound("lose");
    }

    public void OnTapOk()
    {
        // The scene stays open while the popup sinks, so a second tap must not start that again.
        if (_isLeaving) return;
        _isLeaving = true;
        Sink(0, 0, CloseScene);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The list is emptied before the calls, so a listener that subscribes again while being
        // called is kept for the next lost duel.
        var listeners = UserTapOk;
        UserTapOk = null;
        listeners.InvokeEach();
    }
}
