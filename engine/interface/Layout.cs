namespace Engine;

/// <summary>What something wants to measure along one axis; a negative part means "no opinion".</summary>
/// <param name="Most">No component of the object gets more than this, however much it prefers.</param>
public readonly record struct LayoutSize(float Min, float Preferred, float Flexible = -1, float Most = float.PositiveInfinity)
{
    public static readonly LayoutSize None = new(-1, -1);
}

/// <summary>A component that has a say in how large its object should be (axis 0 is x, 1 is y).</summary>
public interface ILayoutElement
{
    /// <summary>Called children first, before anything is placed; heights are asked for when the widths are final.</summary>
    void CalculateLayoutInputHorizontal() { }
    void CalculateLayoutInputVertical() { }

    LayoutSize GetLayoutSize(int axis);

    /// <summary>The highest one on an object wins; equals give the larger size.</summary>
    int LayoutPriority => 0;
}

/// <summary>A component that places or sizes boxes: its own, or with <see cref="ILayoutGroup"/> its children's.</summary>
public interface ILayoutController
{
    void SetLayoutHorizontal();
    void SetLayoutVertical();
}

/// <summary>A controller of its children: when one of them changes, the group is arranged anew.</summary>
public interface ILayoutGroup : ILayoutController;

public enum LayoutStage { BeforeLayout, Layout, AfterLayout }

/// <summary>Something that follows one layout step after it was registered with <see cref="Layout.Register"/>.</summary>
public interface ILayoutFollower
{
    void Rebuild(LayoutStage stage);
    void LayoutComplete();
}

/// <summary>Arranges boxes that are placed by groups and fitters: first all widths, then all heights, and only what was marked.</summary>
public static class Layout
{
    /// <summary>Things that keep resizing each other settle over the next frames instead of hanging this one.</summary>
    private const int MaxRounds = 8;

    private static readonly List<Box> Marked = [], Roots = [];
    private static List<ILayoutFollower?> _registered = [], _following = [];
    private static bool _isNeeded, _arranging;

    static Layout() => Loop.RunLayout += Run;

    /// <summary>How often something was arranged since the start of the program, for the developer's overlay.</summary>
    public static long RebuildCount { get; private set; }

    /// <summary>The object's group, and what depends on its size, is arranged anew in this frame's layout step.</summary>
    public static void MarkForRebuild(SceneObject? thing)
    {
        _isNeeded = true;
        if (_arranging || thing?.Transform is not Box { IsMarkedForLayout: false } box) return;
        if (!Has<ILayoutController>(thing) && !Has<ILayoutGroup>(thing.Parent)) return;
        box.IsMarkedForLayout = true;
        Marked.Add(box);
    }

    /// <summary>The follower takes part in the next layout step.</summary>
    public static void Register(ILayoutFollower follower)
    {
        _isNeeded = true;
        if (!_registered.Contains(follower)) _registered.Add(follower);
    }

    public static void Unregister(ILayoutFollower follower)
    {
        _registered.Remove(follower);
        int at = _following.IndexOf(follower);
        if (at >= 0) _following[at] = null;
    }

    /// <summary>Arranges the box and everything below it at once, for code that needs the result in this very frame.</summary>
    public static void RebuildNow(Box box)
    {
        bool outer = _arranging;
        _arranging = true;
        try
        {
            RebuildCount++;
            for (int axis = 0; axis < 2; axis++)
            {
                Measure(box.SceneObject, axis);
                Arrange(box.SceneObject, axis);
            }
        }
        finally
        {
            _arranging = outer;
        }
    }

    /// <summary>The size that the components of a box ask for.</summary>
    public static LayoutSize SizeOf(Box box, int axis)
    {
        float min = 0, preferred = 0, flexible = 0, most = float.PositiveInfinity;
        int minBy = int.MinValue, preferredBy = int.MinValue, flexibleBy = int.MinValue;
        var components = box.SceneObject.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (!components[i].IsActiveAndEnabled) continue;
            var size = LayoutSize.None;
            int priority = 0;
            if (components[i] is ILayoutElement element) (size, priority) = (element.GetLayoutSize(axis), element.LayoutPriority);
            else if (components[i] is Graphic graphic) size = new LayoutSize(0, axis == 0 ? graphic.PreferredWidth : graphic.PreferredHeight(box.Size.X));
            most = Math.Min(most, size.Most);
            Take(size.Min, priority, ref min, ref minBy);
            Take(size.Preferred, priority, ref preferred, ref preferredBy);
            Take(size.Flexible, priority, ref flexible, ref flexibleBy);
        }
        return new LayoutSize(min, Math.Max(min, Math.Min(most, preferred)), flexible);
    }

    private static void Take(float value, int priority, ref float best, ref int bestBy)
    {
        if (value < 0 || priority < bestBy) return;
        best = priority == bestBy ? Math.Max(best, value) : value;
        bestBy = priority;
    }

    /// <summary>A box got another size by hand or by its anchors.</summary>
    internal static void BoxResized(Box box)
    {
        _isNeeded = true;
        if (!_arranging && Has<ILayoutGroup>(box.SceneObject.Parent)) MarkForRebuild(box.SceneObject.Parent);
    }

    private static void Run()
    {
        for (int round = 0; _isNeeded && round < MaxRounds; round++)
        {
            (_registered, _following) = (_following, _registered);
            Tell(static follower => follower.Rebuild(LayoutStage.BeforeLayout));
            RebuildMarked();
            Tell(static follower => follower.Rebuild(LayoutStage.Layout));
            Tell(static follower => follower.Rebuild(LayoutStage.AfterLayout));
            Tell(static follower => follower.LayoutComplete());
            _following.Clear();
            _isNeeded = Marked.Count > 0 || _registered.Count > 0;
            TellResized();
        }
    }

    private static void Tell(Action<ILayoutFollower> step)
    {
        for (int i = 0; i < _following.Count; i++)
        {
            try
            {
                if (_following[i] is { } follower) step(follower);
            }
            catch (Exception e)
            {
                LogConsole.Error(e, _following[i]);
            }
        }
    }

    private static void RebuildMarked()
    {
        if (Marked.Count == 0) return;
        foreach (var box in Marked)
        {
            box.IsMarkedForLayout = false;
            if (!box.SceneObject.ActiveInHierarchy) continue;
            var root = box;
            while (root.Parent is Box parent && Has<ILayoutGroup>(parent.SceneObject)) root = parent;
            if (!Roots.Contains(root)) Roots.Add(root);
        }
        Marked.Clear();
        // Outer ones first: they may resize the inner ones.
        if (Roots.Count > 1) Roots.Sort(static (a, b) => Depth(a).CompareTo(Depth(b)));
        foreach (var root in Roots)
        {
            try
            {
                RebuildNow(root);
            }
            catch (Exception e)
            {
                LogConsole.Error(e, root.SceneObject);
            }
        }
        Roots.Clear();
    }

    private static int Depth(Transform at)
    {
        int depth = 0;
        for (var above = at.Parent; above != null; above = above.Parent) depth++;
        return depth;
    }

    private static void Measure(SceneObject thing, int axis)
    {
        if (!Has<ILayoutElement>(thing) && !Has<ILayoutController>(thing)) return;
        var children = thing.ChildList;
        for (int i = 0; i < children.Count; i++)
            if (children[i].ActiveInHierarchy) Measure(children[i], axis);
        var components = thing.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutElement element || !components[i].IsActiveAndEnabled) continue;
            if (axis == 0) element.CalculateLayoutInputHorizontal();
            else element.CalculateLayoutInputVertical();
        }
    }

    private static void Arrange(SceneObject thing, int axis)
    {
        if (!Has<ILayoutController>(thing)) return;
        // The box's own size must stand before its children are placed in it.
        SetLayout(thing, axis, groups: false);
        SetLayout(thing, axis, groups: true);
        var children = thing.ChildList;
        for (int i = 0; i < children.Count; i++)
            if (children[i].ActiveInHierarchy) Arrange(children[i], axis);
    }

    private static void SetLayout(SceneObject thing, int axis, bool groups)
    {
        var components = thing.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutController controller || controller is ILayoutGroup != groups || !components[i].IsActiveAndEnabled) continue;
            if (axis == 0) controller.SetLayoutHorizontal();
            else controller.SetLayoutVertical();
        }
    }

    private static void TellResized()
    {
        var resizables = Loop.Resizables;
        for (int i = 0; i < resizables.Entries.Length; i++)
        {
            if (resizables.Entries[i] is not { Transform: Box box } component || component.KnownSize == box.Size) continue;
            component.KnownSize = box.Size;
            Lifecycle.Guard(component, Component.BoxResized);
        }
        resizables.CloseHoles();
    }

    private static bool Has<T>(SceneObject? thing) where T : class
    {
        if (thing == null) return false;
        var components = thing.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is T && components[i].IsActiveAndEnabled) return true;
        return false;
    }

    internal static void Reset()
    {
        foreach (var box in Marked) box.IsMarkedForLayout = false;
        Marked.Clear();
        _registered.Clear();
    }
}
