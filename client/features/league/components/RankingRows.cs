using Source.Features.League.Network;

namespace Source.Features.League.Components;

/// <summary>
/// The lines of a ranking, and the marks between them where rising and falling begin. Only those that can be seen are made,
/// so a division with hundreds of players opens as fast as a small one.
/// </summary>
public sealed class RankingRows : Component
{
    private const float Spacing = 6, Ahead = 120;

    public ScrollView? view;

    private readonly List<Line> _lines = [];
    private float _shownAt = float.NaN;

    /// <param name="Y">Its upper edge, counted downwards.</param>
    private sealed record Line(float Y, float Height, Func<SceneObject> Make)
    {
        public bool IsMade { get; set; }
    }

    /// <summary>Adds a line below the others.</summary>
    public void Add(float height, Func<SceneObject> make)
    {
        float y = _lines.Count == 0 ? 0 : _lines[^1].Y + _lines[^1].Height + Spacing;
        _lines.Add(new Line(y, height, make));
        Box.Size = Box.Size with { Y = y + height };
        _shownAt = float.NaN;
    }

    /// <summary>Makes the last line even though nobody sees it yet.</summary>
    public SceneObject MakeLast() => Make(_lines[^1]);

    public void Clear()
    {
        SceneObject.DestroyChildren();
        _lines.Clear();
        _shownAt = float.NaN;
    }

    protected override void OnFrame()
    {
        float top = Box.AnchoredPosition.Y;
        if (top == _shownAt) return;
        _shownAt = top;
        float bottom = top + (view?.Viewport ?? view?.Box ?? Box).Size.Y;
        foreach (var line in _lines)
            if (!line.IsMade && line.Y < bottom + Ahead && line.Y + line.Height > top - Ahead) Make(line);
    }

    private static SceneObject Make(Line line)
    {
        line.IsMade = true;
        var made = line.Make();
        made.Box!.AnchoredPosition = made.Box.AnchoredPosition with { Y = -line.Y };
        return made;
    }
}
