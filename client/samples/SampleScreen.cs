/*
 * Runs a demonstration that needs no input once it has started. OnStart copies a tile for each
 * ease and a row for each picture, then starts endless tweens, effects and two routines. The rows
 * are collected in _rows, which the tour of the list reads, so they are added before the tour
 * starts.
 */
using System.Numerics;

namespace Source.Samples;

/// <summary>Sets the sample screen in motion: dots on all curves, a list that scrolls from row to row, four image effects, flying chips.</summary>
public sealed class SampleScreen : Component
{
    public Box? curves;
    public SceneObject? curveTemplate;
    public ScrollView? list;
    public SceneObject? rowTemplate;
    public Image? glow, softGlow, shine, grey;
    public ChipsStream? chips;

    /// <summary>The pictures of the rows, by address.</summary>
    public Sprite[] pictures = [];
    public string[] names = [];

    private readonly List<SceneObject> _rows = [];

    protected override void OnStart()
    {
        // Linear and InQuad come first because they sort as -2 and -1; the others follow by their
        // enum value.
        foreach (var ease in Enum.GetValues<Ease>().OrderBy(e => e is Ease.Linear ? -2 : e is Ease.InQuad ? -1 : (int)e)) AddCurve(ease);
        TextAssets.SetGradient("money", TextGradient.Vertical(new Color(1, 0.97f, 0.86f), new Color(0.95f, 0.6f, 0.18f)));
        // Names belong to pictures by index, so there must be at least as many names as pictures.
        for (int i = 0; i < pictures.Length; i++) AddRow(pictures[i], names[i]);
        StartRoutine(TourOfTheList());

        glow.Glow(2, 0.8f, loops: -1);
        softGlow.GlowSoftMask(2, 0.8f, loops: -1);
        shine.Shine(2, 1, 20, Ease.InOutQuad, loops: -1);
        StartRoutine(GreyAndBack());
        this.DelayAction(chips!.MakeItRain, 5, loops: -1);
    }

    protected override void OnDestroy()
    {
        // Both glows were started with endless loops, so they do not end by themselves.
        glow.StopFX();
        softGlow.StopFX();
    }

    private void AddCurve(Ease ease)
    {
        var tile = curveTemplate!.Copy(curves!.SceneObject);
        tile.Find("name")!.GetComponent<Text>()!.Value = ease.ToString();
        var line = tile.Find("line")!.GetComponent<CurveLine>()!;
        // CurveLine reads the ease in its OnStart, so it is set right after the tile is copied.
        line.ease = ease;
        var dot = tile.Find("line/dot")!.Box;
        var size = line.Box.Size;
        Vector2 Place(float t) => new(size.X * t, size.Y * ease.At(t));
        // Time runs linearly because Place already applies the ease to the height; a second ease
        // would also make the dot speed up and slow down sideways. Each way takes two seconds.
        Tween.Count(0f, 1f, 2, t => dot.AnchoredPosition = Place(t)).SetTarget(dot).SetEase(Ease.Linear).SetLoops(-1, LoopKind.Yoyo);
    }

    private void AddRow(Sprite picture, string name)
    {
        var row = rowTemplate!.Copy(list!.Content!.SceneObject);
        row.Find("picture")!.GetComponent<Image>()!.Sprite = picture;
        row.Find("name")!.GetComponent<Text>()!.Value = name;
        _rows.Add(row);
    }

    private IEnumerator<Wait> TourOfTheList()
    {
        yield return Wait.Frame;
        // Goes on by five rows and wraps round: 12 rows give 0, 5, 10, 3, 8, 1 and so on. If the
        // number of rows is a multiple of five, the tour visits just every fifth row.
        for (int at = 0; ; at = (at + 5) % _rows.Count)
        {
            foreach (var row in _rows) row.Find("lit")!.SetActive(row == _rows[at]);
            list!.ScrollToChild(_rows[at].Box, 0.8);
            yield return Wait.Seconds(2);
        }
    }

    private IEnumerator<Wait> GreyAndBack()
    {
        while (true)
        {
            grey.FadeToGrey();
            // The wait includes the fade that has just begun, and a whole round takes five
            // seconds.
            yield return Wait.Seconds(3.5);
            grey.FadeFromGrey();
            yield return Wait.Seconds(1.5);
        }
    }
}
