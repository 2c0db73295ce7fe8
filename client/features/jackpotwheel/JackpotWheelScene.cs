using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.JackpotWheel;

/// <summary>
/// The jackpot counts up, the wheel turns, and what it says is the player's. It waits until he takes it. A tap leads to the
/// prize at once, and only the whole jackpot is celebrated as one.
/// </summary>
public sealed class JackpotWheelScene : SceneController
{
    private const int Flashes = 3;
    /// <summary>From this part of the jackpot on the player has won a share of it, below it what a plain field pays.</summary>
    private const double LeastShare = 0.1;

    private const double IntroTime = 1, FlashPause = 0.2, FillTime = 2.5, ShineTime = 7, TimeToSpin = 3, TimeToPrize = 1, CountTime = 3;

    public JackpotWheel? wheel;
    public SkinableImage? jackpotAmountFrame;
    public LocalizedText? jackpotName, title, others;
    public SkinableText? jackpotAmountTeaser, winAmount;
    public Jukebox? jukebox;
    public SceneObject? winPopup, collect;

    /// <summary>What shines only for the whole jackpot, and what also does for a share.</summary>
    public SceneObject[] crown = [], gold = [];
    public ChipsStream? chips;

    private JackpotWheelResponseData _data = null!;
    private Tween? _counting;
    private bool _isHurried;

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
        Dress();
        jackpotAmountTeaser?.Value = "0";
        StartRoutine(Present());
    }

    /// <summary>Games with several jackpots have a name for each.</summary>
    private void ShowName()
    {
        var slug = "play." + _data.JackpotSlug?.Split('-')[^1];
        if (App.Instance.Localization.KeyExists(slug)) jackpotName?.TranslationSlug = slug;
    }

    private void Dress()
    {
        bool isAll = _data.Amount >= _data.JackpotAmount, isShare = _data.Amount >= LeastShare * _data.JackpotAmount;
        foreach (var thing in crown) thing.SetActive(isAll);
        foreach (var thing in gold) thing.SetActive(isShare);
        title?.TranslationSlug = isAll ? "jackpotwheel.jackpot" : isShare ? "jackpotwheel.share" : "jackpotwheel.field";
        others?.SceneObject.SetActive(_data.OthersAmount > 0);
        others?.AddReplacement("amount", _data.OthersAmount.ToChipString());
    }

    /// <summary>News and offers lie above it when the player comes back. He must not miss his wheel for them.</summary>
    private static bool IsCovered => App.Instance.Scenes.IsPopUpVisible();

    private IEnumerator<Wait> Present()
    {
        while (IsCovered) yield return Wait.Frame;
        jukebox?.PlayTrack("Intro");
        yield return Wait.Seconds(IntroTime);
        for (int i = 0; i < Flashes && !_isHurried; i++)
        {
            jukebox?.PlayTrack("Kling");
            wheel!.JackpotField?.Highlight();
            yield return Wait.Seconds(FlashPause);
        }
        if (_isHurried) yield break;
        jukebox?.PlayTrack("Jackpot Fill");
        jackpotAmountFrame?.Shine(ShineTime, 1.1f);
        Count(_data.JackpotAmount, FillTime, jackpotAmountTeaser);
        yield return Wait.Seconds(TimeToSpin);
        while (IsCovered) yield return Wait.Frame;
        if (!_isHurried) wheel!.Spin();
    }

    /// <summary>Who can't wait taps, and the wheel stands.</summary>
    public void Hurry()
    {
        if (_isHurried || wheel!.HasStopped || IsCovered) return;
        _isHurried = true;
        _counting?.Complete();
        jackpotAmountTeaser?.Value = _data.JackpotAmount.ToChipString();
        wheel.StopAtOnce();
    }

    private void Count(long target, double seconds, SkinableText? text) =>
        _counting = TavoUtils.NumberStreamEffect(0, target, seconds, value => text?.Value = value.ToChipString());

    /// <summary>The wheel stands.</summary>
    public void ShowReward()
    {
        if (_data.Amount >= LeastShare * _data.JackpotAmount) jukebox?.PlayTrack("Big Win");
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
