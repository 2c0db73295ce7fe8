/*
 * Keeps tweens in one list and advances them whenever Loop raises StepTweens. Factories such as
 * ValueTween pass a new tween to Add, and Step moves it on until it is killed or driven, or its
 * target is gone. Step compacts the list as it goes, so a killed tween stays in it until the next
 * step; Find and IsAtRest therefore filter out such tweens themselves.
 */
namespace Engine;

/// <summary>All tweens there are, stepped once a frame.</summary>
internal static class TweenList
{
    private static readonly List<Tween> All = [];

    /// <summary>Endless decorations move in every other frame: nobody sees the difference, and each step draws their whole area anew.</summary>
    private static bool _decorationsRest;
    private static double _owed, _owedUnscaled;

    static TweenList() => Loop.StepTweens += Step;

    internal static T Add<T>(T tween) where T : Tween
    {
        All.Add(tween);
        return tween;
    }

    private static void Step()
    {
        // Tweens that callbacks add during the loop land beyond count and get their first step in
        // the next frame.
        int count = All.Count, kept = 0;
        _decorationsRest = !_decorationsRest && Loop.TargetFrameRate > 30;
        for (int i = 0; i < count; i++)
        {
            var tween = All[i];
            if (tween.IsKilled || tween.IsDriven) continue;
            if (IsGone(tween.Target))
            {
                tween.Drop();
                continue;
            }
            bool decorates = tween.Decorates != null;
            if (tween.IsPlaying && (!decorates || !_decorationsRest && !Sight.IsHidden(tween.Decorates!)))
            {
                try
                {
                    // A decoration makes up for the frame it rested: at a steady 60 frames a
                    // second it advances 1/60 + 1/60 every other frame.
                    tween.Advance(tween.IsUnscaled ? Time.UnscaledDelta + (decorates ? _owedUnscaled : 0) : Time.Delta + (decorates ? _owed : 0));
                }
                catch (Exception e)
                {
                    LogConsole.Error(e, tween.Target);
                    tween.Drop();
                }
            }
            if (!tween.IsKilled) All[kept++] = tween;
        }
        // Cuts only the gap: with count 5, kept 3 and a new tween at index 5, indexes 3 and 4 go
        // and the new one moves to 3.
        if (kept < count) All.RemoveRange(kept, count - kept);
        (_owed, _owedUnscaled) = _decorationsRest ? (Time.Delta, Time.UnscaledDelta) : (0, 0);
    }

    internal static bool IsGone(object? target) => target switch
    {
        EngineObject thing => thing.IsDestroyed,
        Transform transform => transform.SceneObject.IsDestroyed,
        _ => false,
    };

    internal static void Reset() => All.Clear();

    public static List<Tween> Find(object targetOrId) => All.FindAll(t => !t.IsKilled && !t.IsDriven && (targetOrId switch
    {
        string id => t.Id == id,
        SceneObject thing => ((t.Target as Transform)?.SceneObject ?? (t.Target as Component)?.SceneObject ?? t.Target) == thing,
        _ => ReferenceEquals(t.Target, targetOrId),
    }));

    /// <summary>Endless movements do not count.</summary>
    public static bool IsAtRest => !All.Exists(static t => t is { IsPlaying: true, IsKilled: false, IsDriven: false } && double.IsFinite(t.Length) && !IsGone(t.Target));

    public static void KillAll()
    {
        // Walks a copy, because a Killed callback may add a tween and so change the list.
        foreach (var tween in All.ToArray()) tween.Kill();
    }
}
