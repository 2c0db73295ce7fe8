/*
 * Plays four-finger gestures through the scripted input and checks when the developer bar's scene
 * is loaded. Swipe performs one whole gesture and then runs thirty frames, so a bar that came late
 * would still break the refusals asserted after it. DebugBuild.IsThis is static, so the test keeps
 * its old value and puts it back at the end.
 */
using System.Numerics;
using Engine;
using Source.Components.Testing;
using Tests.Core;

namespace Tests.Framework;

public class DeveloperToolTests
{
    private static bool IsBarOpen => Scene.Loaded.Any(scene => scene.Name == DevBarSummon.SceneName);

    [Fact]
    public void FourFingersOpenAndCloseTheDeveloperBarUnlessOneMovesDown()
    {
        using var world = new ScreenWorld(more: ("devbar/scenes/devbar", """<scene><box name="root"><Canvas /></box></scene>"""));
        bool before = DebugBuild.IsThis;
        DebugBuild.IsThis = false;
        Swipe(0, 50, 0, 50);
        Assert.False(IsBarOpen);
        DebugBuild.IsThis = true;
        // The last finger moves a single unit the other way, and that alone must spoil the
        // gesture.
        Swipe(0, 50, 50, -1);
        Assert.False(IsBarOpen);
        Swipe(0, 50, 0, 50);
        ClientWorld.RunUntil(() => IsBarOpen);
        Swipe(0, 0, 0, 0);
        Assert.False(IsBarOpen);

        foreach (var key in new[] { Key.Alt, Key.F, Key.D4 }) Input.PressKey(key);
        ClientWorld.RunUntil(() => IsBarOpen);
        DebugBuild.IsThis = before;
    }

    private static void Swipe(params int[] ways)
    {
        for (int i = 0; i < ways.Length; i++) Input.PressPointer(new Vector2(100 * i, 200), i + 1);
        ClientWorld.RunFrame();
        for (int i = 0; i < ways.Length; i++) Input.MovePointer(new Vector2(100 * i, 200 + ways[i]), i + 1);
        // The first finger lifts one frame before the rest, as real fingers do not leave together.
        Input.ReleasePointer(new Vector2(0, 200 + ways[0]), 1);
        ClientWorld.RunFrame();
        for (int i = 1; i < ways.Length; i++) Input.ReleasePointer(new Vector2(100 * i, 200 + ways[i]), i + 1);
        Wait();
    }

    private static void Wait()
    {
        for (int i = 0; i < 30; i++, Thread.Sleep(1)) ClientWorld.RunFrame();
    }
}
