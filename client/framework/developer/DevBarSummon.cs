/*
 * Watches keys and touches in each frame of a developer build and loads or unloads the developer
 * bar's scene. The keys only open it; the gesture also closes it when it is open. A gesture is
 * remembered from the frame in which four fingers are down until one of them lifts.
 */
using System.Numerics;

namespace Source.Components.Testing;

/// <summary>Opens the developer bar: Alt, F and 4 held together, or four fingers that do not move down.</summary>
public class DevBarSummon : Component
{
    public const string SceneName = "DevBar";

    private const int Fingers = 4;

    private readonly Vector2[] _touchStarts = new Vector2[Fingers];
    /// <summary>
    /// The keys call Open in every frame while they are held; an unfinished load in here keeps a
    /// second one from starting.
    /// </summary>
    private SceneLoad? _opening;
    private bool _touchy;

    private static bool IsOpen => Scene.Loaded.Any(scene => scene.Name == SceneName);

    protected override void OnFrame()
    {
        if (!DebugBuild.IsThis) return;
        FollowTouches(Pointers.Touches);
        if (Keyboard.IsDown(Key.Alt) && Keyboard.IsDown(Key.F) && Keyboard.IsDown(Key.D4)) Open();
    }

    private void FollowTouches(IReadOnlyList<PointerEvent> touches)
    {
        if (!_touchy)
        {
            if (touches.Count != Fingers || touches.Any(touch => !touch.IsDown)) return;
            _touchy = true;
            for (int i = 0; i < Fingers; i++) _touchStarts[i] = touches[i].Position;
        }
        else if (touches.Any(touch => !touch.IsDown))
        {
            _touchy = false;
            if (!CheckForSwipeUp(touches)) return;
            if (IsOpen) TavoUtils.UnloadSceneAsyncIfLoaded(SceneName);
            else Open();
        }
    }

    /// <summary>
    /// Pairs starts and ends by their place in the list. Equal heights pass, so a tap with four
    /// resting fingers counts as well.
    /// </summary>
    private bool CheckForSwipeUp(IReadOnlyList<PointerEvent> ends) =>
        ends.Count == Fingers && _touchStarts.Zip(ends).All(way => way.First.Y <= way.Second.Position.Y);

    private void Open()
    {
        if (!IsOpen && _opening is not { IsDone: false }) _opening = SceneLoad.Start("devbar/scenes/" + SceneName);
    }
}
