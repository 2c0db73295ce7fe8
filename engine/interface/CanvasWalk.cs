using System.Numerics;

namespace Engine;

/// <summary>Goes through the objects of a canvas in drawing order, to draw them or to find what the pointer hits.</summary>
internal static class CanvasWalk
{
    /// <summary>Lists from this length on are worth a look at what of them is in the window at all.</summary>
    private const int Long = 16;

    /// <summary>So far, in units, something may stand out of its box by more than the box's own size.</summary>
    private const float Reach = 200;

    public static void Draw(Canvas canvas, Painter painter)
    {
        float opacity = 1;
        for (var at = canvas.SceneObject.Parent; at != null; at = at.Parent)
            if (at.GetComponent<CanvasGroup>() is { Enabled: true } group) opacity *= group.Alpha;
        Draw(canvas.SceneObject, canvas, painter, opacity, null);
    }

    /// <param name="window">The box of the mask around it: a long list costs no more than what is seen of it.</param>
    private static void Draw(SceneObject thing, Canvas top, Painter painter, float opacity, Box? window)
    {
        Mask? mask = null;
        SceneObject? away = null;
        var components = thing.ComponentList;
        // Groups and nested canvases count for the graphics beside them, wherever they stand in the list.
        foreach (var component in components)
        {
            if (component is CanvasGroup { Enabled: true } group) opacity *= group.Alpha;
            else if (component is Canvas canvas && canvas != top && (!canvas.Enabled || canvas.OwnOrder)) return;
            else if (component is Mask { Enabled: true } found) mask = found;
            else if (component is Card card) away = card.HiddenSide;
        }
        if (opacity <= 0) return;
        foreach (var component in components)
        {
            if (component is not Graphic { Enabled: true } graphic || mask is { ShowGraphic: false }) continue;
            painter.Opacity = opacity;
            painter.Place(thing.Transform.WorldMatrix);
            try
            {
                graphic.Draw(painter);
            }
            catch (Exception e)
            {
                // The rest of the picture is still worth seeing.
                LogConsole.Error(e, graphic);
            }
        }
        if (thing.ChildList.Count == 0) return;
        if (mask != null)
        {
            painter.Place(thing.Transform.WorldMatrix);
            mask.Begin(painter);
            window = thing.Transform as Box;
        }
        var seen = window != null && thing.ChildList.Count >= Long ? Sight.From(thing.Transform, Sight.Around(window)) : default((Vector2 Min, Vector2 Max)?);
        foreach (var child in thing.ChildList)
            if (child.ActiveSelf && child != away && (seen is not { } area || !Sight.IsFarFrom(area, child.Transform, Reach))) Draw(child, top, painter, opacity, window);
        if (mask != null) painter.EndMask();
    }

    /// <summary>Adds what the pointer hits, the front one last.</summary>
    public static void HitTest(Canvas canvas, Vector2 world, List<Graphic> into)
    {
        for (var at = canvas.SceneObject.Parent; at != null; at = at.Parent)
            if (at.GetComponent<CanvasGroup>() is { Enabled: true, BlocksInput: false }) return;
        HitTest(canvas.SceneObject, canvas, world, into, isMasked: false);
    }

    private static void HitTest(SceneObject thing, Canvas top, Vector2 world, List<Graphic> into, bool isMasked)
    {
        bool inside = true;
        SceneObject? away = null;
        foreach (var component in thing.ComponentList)
        {
            if (component is CanvasGroup { Enabled: true, BlocksInput: false }) return;
            if (component is Canvas canvas && canvas != top && (!canvas.Enabled || canvas.OwnOrder)) return;
            if (component is Mask { Enabled: true } mask)
            {
                isMasked = true;
                inside &= mask.Contains(world);
            }
            if (component is Card card) away = card.HiddenSide;
        }
        foreach (var component in thing.ComponentList)
            if (component is Graphic { Enabled: true, HitTarget: true } graphic && graphic.Contains(world)) into.Add(graphic);
        if (!inside) return;
        bool isLong = isMasked && thing.ChildList.Count >= Long;
        var touched = isLong ? Sight.From(thing.Transform, (world, world)) : default;
        foreach (var child in thing.ChildList)
            if (child.ActiveSelf && child != away && !(isLong && Sight.IsFarFrom(touched, child.Transform, Reach))) HitTest(child, top, world, into, isMasked);
    }
}
