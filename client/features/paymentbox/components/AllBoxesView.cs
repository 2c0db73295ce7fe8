/*
 * Shows all boxes in one scrolling grid. The group starts transparent, AddChildren moves the boxes
 * into the grid, and Reveal sets the height and scroll position before it fades the view in.
 */
using System.Numerics;

namespace Source.Features.PaymentBox.Components;

/// <summary>All boxes below each other, three in a row.</summary>
public sealed class AllBoxesView : Component
{
    private const int Columns = 3;

    public ScrollView? scroll;
    public Box? grid;
    public LocalizedText? boxesAmount;
    public float boxHeight, extraSpacing;

    private CanvasGroup? Group => (scroll?.Viewport ?? scroll?.Box)?.SceneObject.GetComponent<CanvasGroup>();

    protected override void OnCreate() => Group?.Alpha = 0;

    public void AddChildren(IReadOnlyList<SceneObject> boxes)
    {
        boxesAmount?.TranslationSlug = boxes.Count > 1 ? "paymentbox.chests" : "paymentbox.chest";
        boxesAmount?.SetReplacements("amount", boxes.Count.ToString(), "", "");
        foreach (var box in boxes.ToArray())
        {
            box.SetParent(grid!.SceneObject, keepWorldPlace: false);
            // Overrides what BoxItem switched on for the active box.
            box.GetComponent<BoxItem>()?.crucible?.SetActive(false);
        }
        StartRoutine(Reveal(boxes.Count));
    }

    private IEnumerator<Wait> Reveal(int count)
    {
        yield return Wait.EndOfFrame;
        // Rows are rounded up: 7 boxes give (7 + 2) / 3 = 3 rows.
        grid!.Size = grid.Size with { Y = (count + Columns - 1) / Columns * boxHeight + extraSpacing };
        // The new height gets a frame to reach the layout before the scroll position is set.
        yield return Wait.Frame;
        yield return Wait.EndOfFrame;
        scroll!.NormalizedPosition = Vector2.One;
        Group?.FadeTo(1, 0.25);
    }
}
