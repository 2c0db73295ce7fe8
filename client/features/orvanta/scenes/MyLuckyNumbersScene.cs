/*
 * Shows the feature's numbers and jackpot and counts down to the next number. Show runs at the
 * start and when the feature reports a change, and it starts or stops the countdown. Tick runs
 * once a second; when the time is up it ends the countdown and sends a GetRequest, whose answer
 * changes the feature and so leads back to Show.
 */
using Source.Features.Orvanta.Components;
using Source.Features.Orvanta.Network;

namespace Source.Features.Orvanta.Scenes;

/// <summary>The player's lucky numbers, how large his jackpot is, and when the next number comes.</summary>
public sealed class MyLuckyNumbersScene : SceneController
{
    private const int FullSet = 6;

    public BallSlot[] balls = [];
    public SkinableImage? loyaltyIcon;
    public LocalizedText? loyalty;
    public SkinableText? time, jackpot;

    private Feature _feature = null!;

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        loyaltyIcon?.Address = Loyalty.Feature.GetLoyaltyLevelIconAddress(Loyalty.Feature.Instance?.Level ?? 0);
        loyalty?.Suffix = $" +{_feature.LoyaltyBonus.ToPercentText()}";
        // Nobody needs to read about a bonus of nothing.
        loyalty?.SceneObject.Parent!.SetActive(_feature.LoyaltyBonus > 0);
        _feature.KeepInformed(this, Show);
        Show(_feature);
        // Pushes bring numbers, but not the time of the next one.
        if (_feature.NextNumberIn <= TimeSpan.Zero) new GetRequest().Request();
    }

    private void Show(Feature feature)
    {
        jackpot?.Value = feature.JackpotSizeText;
        var numbers = feature.NumbersCollected ?? [];
        // Zip ends with the shorter side: with 4 numbers and 6 slots the last two slots stay as
        // they are.
        foreach (var (slot, number) in balls.Zip(numbers)) slot.Show(number, BallSlot.BallTypeEnum.Regular);
        // A time that is over must not start the countdown: Tick would run at once and send a
        // GetRequest, and its answer would lead back here, round and round for as long as the
        // number is due.
        if (numbers.Length < FullSet && feature.NextNumberIn > TimeSpan.Zero) this.DelayActionWithId("next", Tick, 1, loops: -1, instant: true);
        else StopCountdown();
    }

    private void Tick()
    {
        time?.SceneObject.Parent!.SetActive(true);
        time?.Value = _feature.NextNumberIn.Formatted(true, true);
        if (_feature.NextNumberIn > TimeSpan.Zero) return;
        // Stopped before asking, so that a due number brings one request and not one every second.
        StopCountdown();
        new GetRequest().Request();
    }

    private void StopCountdown()
    {
        this.ClearDelayedActionWithId("next");
        time?.SceneObject.Parent!.SetActive(false);
    }

    public void Play()
    {
        CloseScene();
        // OpenWheel chooses what follows: the wheel with at least one number, another popup with
        // none.
        _feature.OpenWheel();
    }

    public void ShowInfo()
    {
        CloseScene();
        App.Instance.Scenes.ShowPopupScene("orvanta/scenes/Info");
    }
}
