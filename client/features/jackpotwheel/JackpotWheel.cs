/*
 * Turns a wheel of 30-degree fields until the winning one is in focus, by a full Spin or at once
 * by StopAtOnce. Both end in Complete.
 */
namespace Source.Features.JackpotWheel;

/// <summary>Twelve parts of a jackpot. The first field is all of it.</summary>
public sealed class JackpotWheel : PrizeWheel
{
    private const int Flashes = 5, LargestMiss = 14;
    private const double FlashPause = 0.2, SnapTime = 0.4;

    protected override float DegreesToNextField => 30;

    public WheelField? JackpotField => Fields.FirstOrDefault();

    public bool HasStopped { get; private set; }

    public void Spin()
    {
        // Stops off centre by up to 14 degrees, one less than half a field: 0.75 gives 7 degrees,
        // and the winning field stays in focus.
        float miss = (Random.Shared.NextSingle() * 2 - 1) * LargestMiss;
        Jukebox?.PlayTrack("Spin");
        Turn(miss - AngleOf(WinningField), Complete);
    }

    /// <summary>For who can't wait.</summary>
    public void StopAtOnce() => Snap(SnapTime, Complete);

    private void Complete()
    {
        HasStopped = true;
        onSpinComplete.Invoke();
        Jukebox?.FadeOut("Spin");
        Jukebox?.PlayTrack("Win Bell");
        this.DelayAction(() => Fields[FieldInFocus].Highlight(), FlashPause, Flashes, instant: true);
    }
}
