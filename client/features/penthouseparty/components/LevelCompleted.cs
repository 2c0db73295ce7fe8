using Source.Core.L10n;

namespace Source.Events.PenthouseParty.Components;

/// <summary>The target is reached: on up, or out with the reward. The first tap counts.</summary>
public sealed class LevelCompleted : Component
{
    private const float InPositionX = 0, OutPositionX = 290;
    private const double InTweenDuration = 0.5, OutTweenDuration = 0.5;

    public Box? proceedButton, collectButton;

    /// <summary>The chosen one stands in its button's place until the doors have closed.</summary>
    public SceneObject? proceedBusy, collectBusy;
    public SkinableText? collectLabel;

    /// <summary>Says why a choice was not taken.</summary>
    public Popup? trouble;
    public SkinableText? reason;

    private bool _isDeciding;

    public void Show(bool instant)
    {
        Rest();
        SceneObject.SetActive(true);
        collectLabel?.Value = App.Instance.Localization.GetTranslatedText("penthouseparty.collect", new TextReplacement("amount", Event.Instance.Data.TargetReward.ToChipString()));
        if (instant) Place(InPositionX);
        else
        {
            Place(OutPositionX);
            Slide(InPositionX, InTweenDuration);
        }
    }

    public Sequence GetOutTween()
    {
        var sequence = Slide(OutPositionX, OutTweenDuration).OnStart(Rest);
        sequence.Pause();
        return sequence;
    }

    private void Rest()
    {
        proceedBusy?.SetActive(false);
        collectBusy?.SetActive(false);
    }

    private void Place(float x)
    {
        proceedButton?.SetAnchorPosX(-x);
        collectButton?.SetAnchorPosX(x);
    }

    private Sequence Slide(float x, double seconds) => new Sequence().Append(proceedButton!.MoveXTo(-x, seconds)).Join(collectButton!.MoveXTo(x, seconds));

    public void OnNextLevelClicked() => Decide(Event.Instance.SendProceedRequest, proceedBusy);
    public void OnCollectClicked() => Decide(Event.Instance.SendCollectRequest, collectBusy);

    private async void Decide(Func<Task<string?>> send, SceneObject? busy)
    {
        if (_isDeciding || !Event.Instance.Data.IsLevelReached) return;
        _isDeciding = true;
        busy?.SetActive(true);
        var problem = await send();
        _isDeciding = false;
        if (!this.IsAlive()) return;
        if (problem == null) return;
        Rest();
        reason?.Value = App.Instance.Localization.GetTranslatedText(problem);
        trouble?.PopUp();
        // Perhaps the choice was made elsewhere: the panel shows what is true now.
        if (problem == Event.Refused) _ = Event.Instance.SendInitRequest();
    }
}
