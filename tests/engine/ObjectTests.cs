/*
 * Checks the life of scene objects: the order of their hooks, routines, posted work, boxes, and
 * what is left after unloading, besides two tests of the log. Teller writes each hook it gets into
 * Calls, which the tests compare as a whole. Starts, routine steps and posted work move on when a
 * test runs frames, so the counts between two calls of Frames are exact.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Engine;

namespace Tests.Engine;

public class ObjectTests : WorldTest
{
    /// <summary>
    /// Shared by all Tellers. xUnit makes a new instance of the class for each test, and the
    /// constructor empties the list after the base class has reset the world, so hooks from that
    /// reset don't count.
    /// </summary>
    private static readonly List<string> Calls = [];

    private sealed class Teller : Component
    {
        protected override void OnCreate() => Calls.Add("create " + SceneObject.Name);
        protected override void OnEnable() => Calls.Add("enable " + SceneObject.Name);
        protected override void OnStart() => Calls.Add("start " + SceneObject.Name);
        protected override void OnDisable() => Calls.Add("disable " + SceneObject.Name);
        protected override void OnDestroy() => Calls.Add("destroy " + SceneObject.Name);
    }

    private sealed class ClosedTerminal : StringWriter
    {
        public override void WriteLine(string? text) => throw new IOException("Input/output error");
    }

    public ObjectTests() => Calls.Clear();

    [Fact]
    public void AFailureThatNobodyWaitsForIsTold()
    {
        // The line can come from the finalizer thread, hence a queue that takes several threads.
        var lines = new System.Collections.Concurrent.ConcurrentQueue<string>();
        void Listen(LogLevel level, string line, object? about) => lines.Enqueue(line);
        LogConsole.LineWritten += Listen;
        Fail();
        // A task reports an exception that nobody looked at when it is finalized, so it has to be
        // collected and its finalizer run before the listener goes.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        LogConsole.LineWritten -= Listen;
        Assert.Contains(lines, line => line.Contains("lost"));

        // Inlined, the local variable could keep the task alive in the frame of the test, and it
        // would not be collected.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static void Fail()
        {
            // The loop below only polls. Wait or await would observe the exception, and then
            // nothing would be reported.
            var work = Task.Run(static () => throw new InvalidOperationException("lost"));
            while (!work.IsCompleted) Thread.Sleep(1);
        }
    }

    [Fact]
    public void TheLogGoesOnWhenItsTerminalIsClosed()
    {
        var (terminal, heard) = (Console.Out, "");
        void Listen(LogLevel level, string line, object? about) => heard += line;
        Console.SetOut(new ClosedTerminal());
        LogConsole.LineWritten += Listen;
        try
        {
            LogConsole.Information("told");
            // The listener gets the line although the terminal throws, and gets no second line
            // about that failure.
            Assert.Equal("told", heard);
        }
        finally
        {
            LogConsole.LineWritten -= Listen;
            // The switch belongs to the whole process, so it is put back for later tests in case
            // the failed write turned it off.
            LogConsole.WriteToTerminal = true;
            Console.SetOut(terminal);
        }
    }

    [Fact]
    public void HooksOfATreeRunParentFirstAndStartsComeLast()
    {
        var parent = SceneObject.Unborn("parent", false);
        parent.AddComponent<Teller>();
        var child = SceneObject.Unborn("child", false, parent);
        child.AddComponent<Teller>();
        // Unborn objects run no hooks, not even for components added to them, until GoLive.
        Assert.Empty(Calls);

        // Create and enable run together for each object, parent before child, and the starts
        // follow for the whole tree. Switching off and on again brings disable and enable but no
        // second start, and Destroy disables the whole tree before it destroys any of it.
        parent.GoLive(null, null);
        Frames(2);
        parent.SetActive(false);
        parent.SetActive(true);
        Frames(1);
        parent.Destroy();

        Assert.Equal(
            ["create parent", "enable parent", "create child", "enable child", "start parent", "start child",
                "disable parent", "disable child", "enable parent", "enable child", "disable parent", "disable child",
                "destroy parent", "destroy child"], Calls);
        Assert.False(child.IsAlive());
    }

    /// <summary>Otherwise it would be seen for a moment without what it fetches at its start: a text without its letters.</summary>
    [Fact]
    public void WhatAppearsDuringAFrameHasStartedWhenItIsDrawn()
    {
        static void Draw() => Calls.Add("draw");
        // Posted work runs inside the frame, so the object is born in the middle of it and must
        // still start before Draw.
        MainThread.Post(static () => new SceneObject("late").AddComponent<Teller>());
        Loop.Draw += Draw;
        Frames(1);
        Loop.Draw -= Draw;
        Assert.Equal(["create late", "enable late", "start late", "draw"], Calls);
    }

    [Fact]
    public void AComponentThatWasNeverActiveTellsThatItIsGone()
    {
        var hidden = new SceneObject("hidden");
        hidden.SetActive(false);
        int told = 0;
        hidden.AddComponent<Teller>().Gone += () => told++;
        hidden.Destroy();
        // Gone is raised once, while none of the hooks ran, not even destroy.
        Assert.Equal((1, 0), (told, Calls.Count));
    }

    [Fact]
    public void RoutineTakesItsFirstStepAtOnceAndEndsWithItsObject()
    {
        var owner = new SceneObject("owner").AddComponent<Teller>();
        int steps = 0;
        IEnumerator<Wait> Count()
        {
            while (true)
            {
                steps++;
                yield return Wait.Frame;
            }
        }

        // The routine runs to its first yield inside StartRoutine, which makes one step; three
        // frames then make four.
        var routine = owner.StartRoutine(Count())!;
        Assert.Equal(1, steps);
        Frames(3);
        Assert.Equal(4, steps);

        owner.SceneObject.SetActive(false);
        // An inactive object takes no routine and returns null. The steps stay at four, so the
        // first one was not run either, and switching on again does not revive the old routine.
        Assert.Null(owner.StartRoutine(Count()));
        owner.SceneObject.SetActive(true);
        Frames(3);
        Assert.Equal(4, steps);
        Assert.False(routine.IsRunning);
    }

    [Fact]
    public void TimeScaleZeroFreezesSecondsButNotFrames()
    {
        var owner = new SceneObject("owner").AddComponent<Teller>();
        bool second = false, frame = false;
        IEnumerator<Wait> After(Wait wait, Action then)
        {
            yield return wait;
            then();
        }

        Time.Scale = 0;
        owner.StartRoutine(After(Wait.Seconds(1), () => second = true));
        owner.StartRoutine(After(Wait.Frame, () => frame = true));
        // Ninety frames are 1.5 seconds of real time, more than the wait, but at scale zero none
        // of it counts.
        Frames(90);
        Assert.True(frame);
        Assert.False(second);
        Time.Scale = 1;
        // Sixty frames make just one second; one more allows for rounding.
        Frames(61);
        Assert.True(second);
    }

    [Fact]
    public async Task WorkPostedWhileTheQueueDrainsWaitsForTheNextFrame()
    {
        int runs = 0;
        void Again()
        {
            runs++;
            // Posts itself again each time, so a queue that drained until it was empty would never
            // let RunFrame return.
            MainThread.Post(Again);
        }

        MainThread.Post(Again);
        Loop.RunFrame(0.1);
        Assert.Equal(1, runs);
        Loop.RunFrame(0.1);
        Assert.Equal(2, runs);
        await Task.CompletedTask;
    }

    [Fact]
    public void WhatAFormerWorldWaitedForNeverComesToTheNext()
    {
        // The await in Wait goes on in the context that is current when it starts, so the world's
        // own has to be in place first.
        MainThread.Claim();
        var heard = new List<string>();
        var news = new TaskCompletionSource();
        async Task Wait(string who)
        {
            await news.Task;
            heard.Add(who);
        }

        _ = Wait("former");
        // Comes between the two waits: the first belongs to the old world and the second to the
        // new one, though both wait for the same task.
        Loop.Reset();
        _ = Wait("present");
        news.SetResult();
        Frames(2);
        Assert.Equal(["present"], heard);
    }

    [Fact]
    public void ABoxFollowsItsParentAndKeepsItsPlaceWhenItMovesElsewhere()
    {
        var parent = new SceneObject("parent").Box;
        parent.Size = new Vector2(400, 200);
        parent.AnchoredPosition = new Vector2(100, 50);
        var child = new SceneObject("child", parent.SceneObject).Box;
        child.AnchorMin = Vector2.Zero;
        child.AnchorMax = Vector2.One;
        child.OffsetMin = new Vector2(10, 20);
        child.OffsetMax = new Vector2(-30, -40);
        // The child stretches with its parent, less the offsets: 400 - 10 - 30 = 360 and 200 - 20
        // - 40 = 140.
        Assert.Equal(new Vector2(360, 140), child.Size);

        parent.Size = new Vector2(800, 400);
        Assert.Equal(new Vector2(760, 340), child.Size);
        var place = child.Position;

        child.SceneObject.SetParent(null);
        Assert.Equal(place, child.Position);
    }

    [Fact]
    public void ScenesComeAndGoWithoutLeftovers()
    {
        var references = new List<WeakReference>();
        for (int i = 0; i < 1000; i++) references.Add(LoadAndUnload());
        GC.Collect();
        GC.WaitForPendingFinalizers();
        // The second collection takes what was only kept until its finalizer had run.
        GC.Collect();
        // A few may linger for reasons of the runtime, but a real leak would keep nearly all 1000.
        Assert.True(references.Count(r => r.IsAlive) < 5, "Unloaded scenes are still held.");
        Assert.Empty(Scene.Loaded);
    }

    /// <summary>
    /// Kept out of line so that no local variable of the caller's frame holds the root during the
    /// collection.
    /// </summary>
    [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
    private static WeakReference LoadAndUnload()
    {
        var scene = Scene.Open("visit");
        var root = new SceneObject("root", null, scene);
        for (int i = 0; i < 10; i++) new SceneObject("child", root).AddComponent<Teller>();
        Frames(1);
        scene.Unload();
        return new WeakReference(root);
    }
}
