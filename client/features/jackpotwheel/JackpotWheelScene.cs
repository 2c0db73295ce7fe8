using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.JackpotWheel;

/// <summary>The jackpot counts up, the wheel turns, and what it says is the player's. It waits until he takes it.</summary>
public sealed class JackpotWheelScene : SceneController
{
    private const int Flashes = 3;
    private const double IntroTime = 1, FlashPause = 0.2, FillTime = 2.5, ShineTime = 7, TimeToSpin = 3, TimeToPrize = 1, CountTime = 3;

    public JackpotWheel? wheel;
    public SkinableImage? jackpotAmountFrame;
    public LocalizedText? jackpotName;
    public SkinableText? jackpotAmountTeaser, winAmount;
    public Jukebox? jukebox;
    public SceneObject? winPopup, collect;
    public ChipsStream? chips;

    private JackpotWheelResponseData _data = null!;
    private Tween? _counting;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs(Feature.ParameterName, out JackpotWheelResponseData? data) || data.WheelValues is not { Length: > 0 } values)
        {
            CloseScene();
            return;
        }
        _data = data;
        int[] fields = [.. Enumerable.Range(0, values.Length).Where(i => values[i] == data.Amount)];
        // What is won must be seen, whatever else stands there.
        if (fields.Length == 0) (values, fields) = ([data.Amount, .. values[1..]], [0]);
        wheel!.Setup(fields[Random.Shared.Next(fields.Length)], values);
        ShowName();
        jackpotAmountTeaser?.Value = "0";
        StartRoutine(Present());
    }

    /// <summary>Games with several jackpots have a name for each.</summary>
    private void ShowName()
    {
        var slug = "play." + _data.JackpotSlug?.Split('-')[^1];
        if (App.Instance.Localization.KeyExists(slug)) jackpotName?.TranslationSlug = slug;
    }

    /// <summary>News and offers lie above it when the player comes back. He must not miss his wheel for them.</summary>
    private static bool IsCovered => App.Instance.Scenes.IsPopUpVisible();

    private IEnumerator<Wait> Present()
    {
        while (IsCovered) yield return Wait.Frame;
        jukebox?.PlayTrack("Intro");
        yield return Wait.Seconds(IntroTime);
        for (int i = 0; i < Flashes; i++)
        {
            jukebox?.PlayTrack("Kling");
            wheel!.JackpotField?.Highlight();
            yield return Wait.Seconds(FlashPause);
        }
        jukebox?.PlayTrack("Jackpot Fill");
        jackpotAmountFrame?.Shine(ShineTime, 1.1f);
        Count(_data.JackpotAmount, FillTime, jackpotAmountTeaser);
        yield return Wait.Seconds(TimeToSpin);
        while (IsCovered) yield return Wait.Frame;
        wheel!.Spin();
    }

    private void Count(long target, double seconds, SkinableText? text) =>
        _counting = TavoUtils.NumberStreamEffect(0, target, seconds, value => text?.Value = value.ToChipString());

    /// <summary>The wheel stands.</summary>
    public void ShowReward()
    {
        jukebox?.PlayTrack("Big Win");
        this.DelayAction(() =>
        {
            jukebox?.PlayTrack("Chips Fall");
            winPopup?.SetActive(true);
            Count(_data.Amount, CountTime, winAmount);
        }, TimeToPrize);
    }

    public Task<bool> CollectWin()
    {
        _counting?.Complete();
        return Feature.Instance.CollectAsync(_data);
    }

    /// <summary>Chips fly only when they were booked.</summary>
    public void Celebrate()
    {
        collect?.SetActive(false);
        chips?.MakeItRain();
        CloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _counting?.Kill();
    }
}
