namespace Source.Core.Teasers;

/// <summary>Shows how long the event still runs.</summary>
public class CountDownTeaser : DefaultTeaser
{
    private const string Timer = "countdown";

    public SceneObject? countDownContent;
    public SkinableText? countDownLabel;

    /// <summary>The text round the time; badges with a clock leave it out.</summary>
    public string countDownSlug = "";

    /// <summary>Stands for the end of what goes on for ever.</summary>
    private static readonly DateTime Never = UnixTime.ToDateTime(int.MaxValue);

    protected TimeSpan TimeLeft => AssociatedTeaserable is IEvent running && running.EventEndTime < Never ? running.EventEndTime - App.Instance.Data.ServerTime : TimeSpan.Zero;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        StartCountdown();
    }

    // Hidden tiles lose their timers, and the lobby hides all of its own while a game runs.
    protected override void OnEnable() => StartCountdown();

    private void StartCountdown()
    {
        if (countDownContent == null || AssociatedTeaserable == null) return;
        if (AssociatedTeaserable is not IEvent) countDownContent.SetActive(false);
        else if (IsActiveAndEnabled) this.DelayActionWithId(Timer, Tick, 1, loops: -1, instant: true);
        else Tick();
    }

    private void Tick()
    {
        countDownContent!.SetActive(TimeLeft > TimeSpan.Zero);
        if (countDownLabel != null) countDownLabel.Value = Describe(TimeLeft);
    }

    protected string Describe(TimeSpan left)
    {
        var time = (left > TimeSpan.Zero ? left : TimeSpan.Zero).Formatted(true, true);
        return countDownSlug == "" ? time : App.Instance.Localization.GetTranslatedText(countDownSlug, new L10n.TextReplacement("time", time));
    }

    public void SetCountdownPosition(int configCountDownPosition)
    {
        if (countDownContent != null) countDownContent.Transform.LocalPosition = new System.Numerics.Vector3(0, configCountDownPosition, 0);
    }
}
