namespace Engine;

/// <summary>All tweens there are, stepped once a frame.</summary>
internal static class TweenList
{
    private static readonly List<Tween> All = [];

    static TweenList() => Loop.StepTweens += Step;

    internal static T Add<T>(T tween) where T : Tween
    {
        All.Add(tween);
        return tween;
    }

    private static void Step()
    {
        int count = All.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var tween = All[i];
            if (tween.IsKilled || tween.IsDriven) continue;
            if (IsGone(tween.Target))
            {
                tween.Drop();
                continue;
            }
            if (tween.IsPlaying && (tween.Decorates == null || !Sight.IsHidden(tween.Decorates)))
            {
                try
                {
                    tween.Advance(tween.IsUnscaled ? Time.UnscaledDelta : Time.Delta);
                }
                catch (Exception e)
                {
                    LogConsole.Error(e, tween.Target);
                    tween.Drop();
                }
            }
            if (!tween.IsKilled) All[kept++] = tween;
        }
        if (kept < count) All.RemoveRange(kept, count - kept);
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

    public static void KillAll()
    {
        foreach (var tween in All.ToArray()) tween.Kill();
    }
}
