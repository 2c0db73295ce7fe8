using System.Numerics;

namespace Source.Events.RamsesBug.Components;

/// <summary>Sounds and lights up when a bug comes to it.</summary>
public sealed class Bumper : Component
{
    /// <summary>Between its middle and that of a bug which touches it.</summary>
    private const float Reach = 34;

    private readonly HashSet<Box> _touching = [];

    /// <summary>One for all bumpers, unless it has its own.</summary>
    public Jukebox? jukebox;
    public TweenAnimation? anim;

    public void Feel(Box bug)
    {
        if (!bug.SceneObject.ActiveSelf || Vector2.Distance(bug.AnchoredPosition, Box.AnchoredPosition) > Reach) _touching.Remove(bug);
        else if (_touching.Add(bug))
        {
            (jukebox ??= SceneObject.GetComponentInParent<Jukebox>())?.PlayRandomTrack();
            anim?.Tween?.Restart();
        }
    }
}
