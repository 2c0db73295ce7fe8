/*
 * Lays out the icons of the search list by hand, and makes the content high enough to scroll
 * through all rows. Initialize must come before AddIcon, because it measures the icon size and the
 * first cell that each position is counted from. Only icons handed to AddIcon are placed, so the
 * list can leave out rows that are not seen.
 */
using System.Numerics;

namespace Source.Features.LobbyGameSearch;

/// <summary>Gives each game its place in the catalogue: three columns as wide as the window allows.</summary>
public sealed class SearchGameGrid : Component
{
    public Vector2 spacing = new(10);

    /// <summary>Width over height of an icon.</summary>
    public float goldenRatio = 1.3f;

    private Vector2 _startPosition, _iconSize;
    private float _rowsAmount;
    private SceneObject? _offScreenParent;

    private Box ViewPort => SceneObject.Parent!.Box;

    public void Initialize(float rowsAmount, SceneObject? offScreenParent)
    {
        (_rowsAmount, _offScreenParent) = (rowsAmount, offScreenParent);
        Measure();
    }

    /// <summary>
    /// The order matters: the height needs the icon size, and the start position needs the new
    /// height.
    /// </summary>
    private void Measure()
    {
        _iconSize = CalculateIconSize();
        CalculateContentHeight(_rowsAmount);
        _startPosition = GetStartPosition(_iconSize);
    }

    /// <summary>The window has another size.</summary>
    public void Refresh()
    {
        Measure();
        // Stops at the first child that is not an icon with its info; children behind it are not
        // placed again.
        foreach (var child in SceneObject.Children)
            if (child.GetComponent<RectGameIcon>() is { Info: { } info }) AddIcon(info);
            else break;
    }

    public void Clear()
    {
        // Each child leaves the list when it gets its new parent, so the next one is always at
        // index 0.
        while (SceneObject.Children.Count > 0)
        {
            var child = SceneObject.Children[0];
            child.SetActive(false);
            child.SetParent(_offScreenParent);
        }
    }

    public void AddIcon(GameInfo? info)
    {
        if (info == null)
        {
            Log.Warning("Trying to add a null icon info");
            return;
        }
        if (info.RTransform is not { } icon) return;
        icon.Size = _iconSize;
        icon.AnchoredPosition = CalculateIconPosition(info.Location, _startPosition, _iconSize);
    }

    public Vector2 CalculateIconSize()
    {
        // Three columns have two gaps: a window 320 wide with spacing 10 gives (320 - 20) / 3 =
        // 100, and a height of about 77 at ratio 1.3.
        float width = (ViewPort.Size.X - 2 * spacing.X) / 3;
        return new Vector2(width, width / goldenRatio);
    }

    /// <summary>
    /// At least as high as the window, so that a few rows still start at its top.
    /// </summary>
    public void CalculateContentHeight(float rows) => Box.SetSize(1, Math.Max(ViewPort.Size.Y, rows * (_iconSize.Y + spacing.Y)));

    /// <summary>The middle of the first cell.</summary>
    public Vector2 GetStartPosition(Vector2 iconSize) => new(-Box.Size.X / 2 + iconSize.X / 2, Box.Size.Y / 2 - iconSize.Y / 2);

    /// <summary>
    /// Rows go down, so Y shrinks. With content 320 wide, icons 100 and spacing 10, the columns lie
    /// at -110, 0 and 110.
    /// </summary>
    public Vector2 CalculateIconPosition(Vector2 location, Vector2 startPos, Vector2 iconSize) =>
        new(startPos.X + location.X * (iconSize.X + spacing.X), startPos.Y - location.Y * (iconSize.Y + spacing.Y));
}
