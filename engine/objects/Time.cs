using System.Diagnostics;

namespace Engine;

/// <summary>The clocks of the game loop, in seconds.</summary>
public static class Time
{
    private static readonly long Start = Stopwatch.GetTimestamp();

    /// <summary>Length of a fixed step.</summary>
    public const double FixedStep = 0.02;

    /// <summary>Speed of game time; 0 freezes it while frames go on.</summary>
    public static double Scale { get; set; } = 1;

    /// <summary>Game time at the beginning of this frame.</summary>
    public static double Now { get; private set; }

    /// <summary>Game time since the last frame.</summary>
    public static double Delta { get; private set; }
    public static double UnscaledNow { get; private set; }
    public static double UnscaledDelta { get; private set; }
    public static long FrameCount { get; private set; }

    /// <summary>Real time since the program began; it goes on inside a frame and never runs backwards.</summary>
    public static double SinceStart => Stopwatch.GetElapsedTime(Start).TotalSeconds;

    /// <summary>How far the frame is on its way from the last fixed step to the next, from 0 to 1.</summary>
    internal static double StepPart { get; set; }

    internal static void Advance(double elapsed)
    {
        FrameCount++;
        UnscaledDelta = elapsed;
        UnscaledNow += elapsed;
        Delta = elapsed * Scale;
        Now += Delta;
    }

    internal static void Reset() => (Scale, Now, Delta, UnscaledNow, UnscaledDelta) = (1, 0, 0, 0, 0);
}
