namespace Engine;

/// <summary>
/// Frames are due at fixed times: one that came late does not delay those after it, and many that came early, while something
/// loaded, do not leave a pause behind.
/// </summary>
internal struct FramePace(double start)
{
    private const double LongestDebt = 0.1;

    private double _due = start;

    /// <summary>When the next frame is due, after one that began at this time.</summary>
    public double Next(double began, double frameTime) => _due = Math.Clamp(_due + frameTime, began - LongestDebt, began + frameTime);
}
