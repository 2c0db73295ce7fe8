/*
 * Turns a draft's attributes into a Placement: anchors, pivot, size difference, position, scale
 * and rotation. Read works on the two axes separately: Sides tells where an axis is tied, and from
 * that come anchors and pivot unless they are written out. An axis whose anchors differ stretches
 * with the parent and takes its size difference from the margins; one whose anchors meet has a
 * length of its own. Numbers reads the number attributes, notes a mistake for unreadable text and
 * gives null, so the defaults take over and reading goes on.
 */
using System.Numerics;

namespace Engine;

/// <summary>Works out where a box lies from "at", "size", "margin" and so on. An axis without place and length is filled.</summary>
internal sealed class PlacementReader(Draft draft, MistakeList mistakes)
{
    private static readonly string[] Words = ["left", "right", "top", "bottom", "center", "fill"];

    public Placement Read()
    {
        var scale = Numbers("scale", 3) ?? [1, 1, 1];
        // A single number turns about z alone: "90" becomes 0 0 90.
        var turn = draft.Attributes.TryGetValue("turn", out var text) && !text.Text.Trim().Contains(' ')
            ? Numbers("turn", 1) is { } z ? [0, 0, z[0]] : null
            : Numbers("turn", 3);
        var position = Numbers("pos", 3) ?? [0, 0, 0];
        // One number stands for both axes, which depth is none of.
        if (draft.Attributes.TryGetValue("pos", out var pos) && !pos.Text.Trim().Contains(' ')) position[2] = 0;
        var rotation = turn == null ? Vector3.Zero : new Vector3(turn[0], turn[1], turn[2]);
        var place = new Vector3(position[0], position[1], position[2]);
        var size = new Vector3(scale[0], scale[1], scale.Length > 2 && scale[2] != 0 ? scale[2] : 1);
        if (draft.IsPlain)
        {
            foreach (var name in new[] { "at", "anchors", "pivot", "size", "width", "height", "margin" })
                if (draft.Attributes.TryGetValue(name, out var extra)) mistakes.Add(extra.At, $"A <node> has no box and no '{name}'.");
            return new Placement(true, default, default, default, place, default, size, rotation);
        }

        var lengths = Numbers("size", 2) ?? [float.NaN, float.NaN];
        // Width and height win over size, axis by axis: size "100 50" with width "80" gives 80 by
        // 50.
        lengths[0] = Numbers("width", 1)?[0] ?? lengths[0];
        lengths[1] = Numbers("height", 1)?[0] ?? lengths[1];
        var sides = Sides();
        var margin = Numbers("margin", 4, edges: true);
        var anchors = Numbers("anchors", 4);
        var pivots = Numbers("pivot", 2);
        Vector2 low = default, high = default, pivot = default, delta = default, anchored = default;
        for (int axis = 0; axis < 2; axis++)
        {
            bool hasLength = !float.IsNaN(lengths[axis]);
            // NaN: the whole length of the parent.
            float side = sides[axis] ?? (hasLength ? 0.5f : float.NaN);
            low[axis] = anchors?[axis] ?? (float.IsNaN(side) ? 0 : side);
            high[axis] = anchors?[axis + 2] ?? (float.IsNaN(side) ? 1 : side);
            // With written anchors the side no longer tells where the box is tied, so the pivot
            // falls to the middle.
            pivot[axis] = pivots?[axis] ?? (float.IsNaN(side) || anchors != null ? 0.5f : side);
            // Margins are left top right bottom.
            float before = margin?[axis == 0 ? 0 : 3] ?? 0, after = margin?[axis == 0 ? 2 : 1] ?? 0;
            if (low[axis] != high[axis])
            {
                // Margins 10 and 30 with pivot 0.5 give a delta of -40 and a place of 10 - 20 =
                // -10. A written length has no effect here.
                delta[axis] = -before - after;
                anchored[axis] = before + delta[axis] * pivot[axis];
            }
            else
            {
                delta[axis] = hasLength ? lengths[axis] : 100;
                if (margin != null && side is 0) anchored[axis] = before + delta[axis] * pivot[axis];
                // At the right with length 100, pivot 1 and margin 10 the place is -10 - 100 * 0 =
                // -10.
                if (margin != null && side is 1) anchored[axis] = -after - delta[axis] * (1 - pivot[axis]);
            }
        }
        place += new Vector3(anchored, 0);
        return new Placement(false, low, high, pivot, place, delta, size, rotation);
    }

    /// <summary>For each axis 0, 0.5, 1, NaN to fill it, or nothing when "at" does not speak of it.</summary>
    private float?[] Sides()
    {
        var sides = new float?[2];
        if (!draft.Attributes.TryGetValue("at", out var at)) return sides;
        var words = at.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var either = new List<float>();
        foreach (var word in words)
        {
            if (word == "left") sides[0] = 0;
            else if (word == "right") sides[0] = 1;
            else if (word == "bottom") sides[1] = 0;
            else if (word == "top") sides[1] = 1;
            else if (word == "center") either.Add(0.5f);
            else if (word == "fill") either.Add(float.NaN);
            else mistakes.Add(at.At, $"'{word}' is no place; use {string.Join(", ", Words)}.{Nearest.Hint(word, Words)}");
        }
        // "center" or "fill" alone speaks for both axes.
        if (words.Length == 1 && either.Count == 1) return [either[0], either[0]];
        // Otherwise they go to the first axis that no side word has taken, x before y: "left
        // center" gives 0 and 0.5, "center top" gives 0.5 and 1.
        foreach (float side in either)
            if (sides[0] == null) sides[0] = side;
            else sides[1] ??= side;
        return sides;
    }

    private float[]? Numbers(string name, int count, bool edges = false)
    {
        if (!draft.Attributes.TryGetValue(name, out var text)) return null;
        if (TextValue.Numbers(text.Text, count, edges) is { } numbers) return numbers;
        mistakes.Add(text.At, $"'{text.Text}' should be {(count == 1 ? "a number" : $"{count} numbers with blanks between them")}.");
        return null;
    }
}
