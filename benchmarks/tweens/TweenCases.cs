/*
 * Builds a large object tree with endless tweens, runs 300 frames over it and gives the median
 * frame's work as a share of the time a frame has at 60 a second. The loop is reset before and
 * after.
 */
using System.Numerics;
using Engine;

namespace Benchmarks;

/// <summary>What the object tree and its tweens take of a frame.</summary>
internal static class TweenCases
{
    public static readonly BenchCase[] All =
    [
        new("tweens: share of a frame at 60 a second for 10,000 objects and 1,000 tweens", 0.1, ShareOfFrame),
    ];

    private static double ShareOfFrame()
    {
        Loop.Reset();
        for (int i = 0; i < 100; i++)
        {
            var group = new SceneObject("group");
            // A group and its 99 children make 100 objects, 10,000 in all. Every tenth child
            // moves, j = 0 to 90, which gives 1,000 tweens. They loop without end, so none
            // finishes during the measurement.
            for (int j = 0; j < 99; j++)
            {
                var thing = new SceneObject("thing", group);
                if (j % 10 == 0) thing.Box.MoveTo(new Vector2(i, j), 1).SetEase(Ease.InOutElastic).SetLoops(-1, LoopKind.Yoyo);
            }
        }
        var times = new double[300];
        for (int i = 0; i < times.Length; i++)
        {
            double start = WorkTime.Now;
            Loop.RunFrame(1 / 60.0);
            times[i] = (WorkTime.Now - start) / 1000;
        }
        Loop.Reset();
        Array.Sort(times);
        // The times are in seconds here: a median of 1 ms gives 0.001 * 60 = 0.06, or 6 percent of
        // a frame.
        return times[times.Length / 2] * 60;
    }
}
