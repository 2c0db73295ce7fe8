using System.Runtime;
using Engine;

namespace Benchmarks;

/// <summary>How long frames keep the main thread busy, and with what.</summary>
/// <param name="Steps">Milliseconds of hooks, routines and tweens.</param>
/// <param name="Posted">Of answers and new screens, and of bringing all to its place.</param>
/// <param name="Compiling">The part of all that which the next time will not take.</param>
/// <param name="Collecting">How long the program stood still for its garbage.</param>
internal readonly record struct FrameWatch(double Steps, double Posted, double Drawing, double Compiling, double Collecting)
{
    private const int Times = 10;

    public double All => Steps + Posted + Drawing;

    /// <summary>Milliseconds of the slowest frame while something is done several times.</summary>
    public static async Task<double> SlowestAsync(Func<Task> work)
    {
        var slowest = default(FrameWatch);
        for (int i = 0; i < Times; i++) slowest = Slower(slowest, await SlowestOnceAsync(work));
        Console.Error.WriteLine($"  {slowest}");
        return slowest.All;
    }

    /// <summary>The slowest frame from now until half a second after it is done.</summary>
    public static async Task<FrameWatch> SlowestOnceAsync(Func<Task> work)
    {
        var slowest = default(FrameWatch);
        double began = WorkTime.Now, stepped = began, arranged = began, compiled = Compiled(), collected = Collected();
        Loop.StepTweens += NoteSteps;
        Loop.RunLayout += NoteLayout;
        Loop.Draw += NoteFrame;
        await work();
        await Task.Delay(500);
        Loop.StepTweens -= NoteSteps;
        Loop.RunLayout -= NoteLayout;
        Loop.Draw -= NoteFrame;
        return slowest;

        void NoteSteps() => stepped = WorkTime.Now;
        void NoteLayout() => arranged = WorkTime.Now;
        void NoteFrame()
        {
            double now = WorkTime.Now, compiledNow = Compiled(), collectedNow = Collected();
            slowest = Slower(slowest, new FrameWatch(stepped - began, arranged - stepped, now - arranged, compiledNow - compiled, collectedNow - collected));
            (began, compiled, collected) = (now, compiledNow, collectedNow);
        }

        static double Collected() => GC.GetTotalPauseDuration().TotalMilliseconds;
        static double Compiled() => JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds;
    }

    private static FrameWatch Slower(FrameWatch one, FrameWatch other) => other.All > one.All ? other : one;

    public override string ToString() => $"{All:0} ms (steps {Steps:0}, posted work and layout {Posted:0}, drawing {Drawing:0}; compiling {Compiling:0}, collecting {Collecting:0} of it)";
}
