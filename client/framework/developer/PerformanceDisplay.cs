/*
 * Averages the frame time in every frame, but writes the labels only every quarter of a second.
 * Layouts and allocated bytes come from running totals: Remember stores them, and the next writing
 * divides the growth by the frames in between.
 */
using System.Globalization;

namespace Source.Components.Testing;

/// <summary>Shows what a frame costs. It writes only a few times a second, or it would measure mostly itself.</summary>
public class PerformanceDisplay : Component
{
    private const double Megabyte = 1_000_000, SecondsBetweenLines = 0.25;

    public Text? timeLabel, memoryLabel, workLabel;

    private double _deltaTime, _nextLines;
    private long _frames, _layouts, _bytes;

    protected override void OnEnable()
    {
        _deltaTime = Time.UnscaledDelta;
        Remember();
    }

    protected override void OnFrame()
    {
        // Each frame moves the average a tenth of the way: from 16 ms, a single frame of 66 ms
        // lifts it to 21 ms.
        _deltaTime += (Time.UnscaledDelta - _deltaTime) * 0.1;
        if (Time.UnscaledNow < _nextLines) return;
        Write(timeLabel, $"{_deltaTime * 1000:0.0} ms ({1 / _deltaTime:0} fps)");
        Write(memoryLabel, $"Mem: {GC.GetTotalMemory(false) / Megabyte:0}/{Environment.WorkingSet / Megabyte:0} MB");
        double frames = Math.Max(1, Time.FrameCount - _frames);
        double layouts = (Engine.Layout.RebuildCount - _layouts) / frames, kilobytes = (GC.GetAllocatedBytesForCurrentThread() - _bytes) / frames / 1000;
        Write(workLabel, $"{Display.DrawnThings} drawn, {layouts:0.0} layouts, {kilobytes:0.0} KB");
        // Runs after the labels are written, so that what the writing allocates is not counted.
        Remember();
    }

    /// <summary>
    /// Takes the line unformatted, so that numbers get a decimal point whatever the system's
    /// language.
    /// </summary>
    private static void Write(Text? label, FormattableString line)
    {
        if (label != null) label.Value = line.ToString(CultureInfo.InvariantCulture);
    }

    private void Remember()
    {
        (_frames, _layouts, _bytes) = (Time.FrameCount, Engine.Layout.RebuildCount, GC.GetAllocatedBytesForCurrentThread());
        _nextLines = Time.UnscaledNow + SecondsBetweenLines;
    }
}
