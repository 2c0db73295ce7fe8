using System.Numerics;
using Source.Components.GameIcons;

namespace Source.Features.Lobby.Components;

/// <content>
/// Lays everything out in one row and keeps only what is near the view below the list. The rest costs nothing:
/// it is made when it first comes near, and parked with its loaded pictures when it leaves.
/// </content>
public partial class GameList
{
    /// <summary>How far outside the view things are shown: titles reach that far to the right, and pictures get time to load.</summary>
    private const float Margin = 300;

    /// <summary>Between a title and the next category, which pushes it out; with the indent of its text.</summary>
    private const float TitleMargin = 60;

    /// <summary>The way on which a title fades before a sign.</summary>
    private const float FadeWay = 6;

    /// <summary>Hangs over the right end of the titles. One that could be read only in part is not seen there.</summary>
    public Box? Sign { get; set; }

    /// <summary>From left to right.</summary>
    private readonly List<Index> _index = [];
    private readonly List<Index> _shown = [];

    private Box Content => SceneObject.Parent!.Box;

    /// <summary>Where the view's left edge stands on the list.</summary>
    private float ScrollPosition => -(Content.AnchoredPosition.X + Box.AnchoredPosition.X);

    protected override void OnEnable()
    {
        offscreenContainer!.SetActive(false);
        scrollRect!.ValueChanged.Add(OnScrolled);
        foreach (var entry in _shown) entry.Wake();
    }

    protected override void OnDisable() => scrollRect!.ValueChanged.Remove(OnScrolled);

    private void OnScrolled(Vector2 position)
    {
        UpdateOcclusion();
        homeButton?.SetActive(Content.AnchoredPosition.X < -Margin);
    }

    public void UpdateLayout()
    {
        // What the player looks at stays in place when something before it grows, shrinks or folds up. At the beginning he sees what is new there.
        var seen = Content.AnchoredPosition.X < -1 ? _shown.Where(entry => entry.IsUnfolded && entry.Right > ScrollPosition).MinBy(entry => entry.Left) : null;
        float before = seen?.Left ?? 0, x = 0;
        _index.Clear();
        foreach (var element in _categoryElements)
        {
            foreach (var entry in element.Elements)
            {
                if (!entry.IsUnfolded)
                {
                    Park(entry);
                    continue;
                }
                entry.Left = x;
                x += entry.Width;
                _index.Add(entry);
                if (!entry.IsShown) continue;
                entry.Place();
                entry.Object!.SiblingIndex = int.MaxValue;
            }
            element.Elements[0].Reach = x;
        }
        Box.SetSize(0, x);
        scrollRect!.UpdateLayout();
        Layout.RebuildNow(Content);
        if (seen != null && _index.Contains(seen)) Content.AnchoredPosition -= new Vector2(seen.Left - before, 0);
        UpdateOcclusion();
    }

    /// <summary>Shows what came near the view and parks what left it.</summary>
    public void UpdateOcclusion()
    {
        float left = ScrollPosition - Margin, right = ScrollPosition + scrollRect!.Box.Size.X + Margin;
        for (int i = _shown.Count - 1; i >= 0; i--)
            if (_shown[i].Reach < left || _shown[i].Left > right) Park(_shown[i]);
        for (int i = FindFirst(left); i < _index.Count && _index[i].Left < right; i++) Show(_index[i]);
        KeepTitlesInView(left, right);
    }

    /// <summary>A title stays where the row begins until the next one pushes it out.</summary>
    private void KeepTitlesInView(float left, float right)
    {
        float edge = ScrollPosition + (scrollRect!.horizontalLayout?.Padding.Left ?? 0);
        foreach (var title in _categoryElements.Select(element => element.Elements[0]))
        {
            if (title.Reach < left || title.Left > right) continue;
            Show(title);
            var label = title.Object!.GetComponentInChildren<Text>();
            float width = label != null ? label.PreferredWidth + TitleMargin : title.Width;
            title.Place(Math.Max(title.Left, Math.Min(edge, title.Reach - width)));
            if (label == null || Sign is not { } sign) continue;
            float end = label.Box.ToWorld(label.Box.Rect.Min + new Vector2(label.PreferredWidth, 0)).X;
            label.SetAlpha(sign.SceneObject.ActiveInHierarchy ? Math.Clamp((sign.ToWorld(sign.Rect.Min).X - end) / FadeWay, 0, 1) : 1);
        }
    }

    private int FindFirst(float left)
    {
        int low = 0, high = _index.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (_index[middle].Right < left) low = middle + 1;
            else high = middle;
        }
        return low;
    }

    private SceneObject Show(Index entry)
    {
        if (entry.IsShown) return entry.Object!;
        _shown.Add(entry);
        entry.IsShown = true;
        if (entry.Object == null)
        {
            entry.Object = entry.Create();
            entry.Object.Box.AnchorMin = entry.Object.Box.AnchorMax = new Vector2(0, 0.5f);
        }
        else entry.Object.SetParent(SceneObject, keepWorldPlace: false);
        entry.Place();
        // From left to right: that is the keyboard's way.
        entry.Object.SiblingIndex = _shown.Count(other => other.Left < entry.Left);
        entry.Wake();
        return entry.Object;
    }

    private void Park(Index entry)
    {
        if (!entry.IsShown) return;
        _shown.Remove(entry);
        entry.IsShown = false;
        entry.Object!.SetParent(offscreenContainer, keepWorldPlace: false);
    }

    /// <summary>The place of one thing in the row.</summary>
    private sealed class Index(CategoryElement element, float width, Func<SceneObject> create)
    {
        public CategoryElement CategoryElement => element;
        public Func<SceneObject> Create => create;
        public float Width => width;
        public float Left { get; set; }
        public float Right => Left + width;

        /// <summary>Up to here it may be seen: a title as far as its category goes.</summary>
        public float Reach { get => Math.Max(field, Right); set; }
        public List<Game> Games { get; init; } = [];

        /// <summary>Only there while its category is unfolded.</summary>
        public bool IsFoldable { get; init; }
        public bool IsUnfolded => !IsFoldable || element.IsExpanded;

        /// <summary>None until it first came near the view.</summary>
        public SceneObject? Object { get; set; }
        public bool IsShown { get; set; }

        public void Place() => Place(Left);

        public void Place(float left) => Object!.Box.AnchoredPosition = new Vector2(left + width / 2, 0);

        /// <summary>Lets the icons load their pictures. They refuse as long as the lobby is hidden.</summary>
        public void Wake()
        {
            if (Games.Count == 0) return;
            foreach (var icon in Object!.Children) icon.GetComponent<GameIcon>()!.Visible = true;
        }
    }
}
