using Source.Features.Orvanta.Network;

namespace Source.Features.Orvanta.Scenes;

/// <summary>There is nothing to draw yet: waits for the first lucky number and then goes on to the wheel.</summary>
public sealed class NotEnoughNumbersScene : SceneController
{
    /// <summary>Seconds between two questions for a number that is due.</summary>
    private const double AskAgainAfter = 3;

    public SkinableText? time;

    public override void Initialize(SceneParameter parameter) => this.DelayActionWithId("wait", Tick, 1, loops: -1, instant: true);

    private void Tick()
    {
        var jackpot = Feature.Instance;
        if (jackpot.NumbersCollected is { Length: > 0 })
        {
            this.ClearDelayedActionWithId("wait");
            CloseScene();
            jackpot.OpenWheel();
            return;
        }
        var left = jackpot.NextNumberIn;
        time?.Value = (left > TimeSpan.Zero ? left : TimeSpan.Zero).Formatted(true, true);
        // It should be there; perhaps the news of it got lost.
        if (left <= TimeSpan.Zero && -left.TotalSeconds % AskAgainAfter < 1) new GetRequest().Request();
    }
}
