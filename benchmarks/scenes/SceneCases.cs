/*
 * Builds the same icon 300 times from a template and 300 times by direct calls, and hands both to
 * BenchCase.Ratio. It needs no lobby and no backend: a content source that knows a single address
 * supplies the template's text. No frame is run between the icons, so the comparison is about
 * making and destroying objects, not about drawing them.
 */
using System.Numerics;
using Engine;

namespace Benchmarks;

/// <summary>What it costs to make things from files instead of by hand-written code.</summary>
internal static class SceneCases
{
    public static readonly BenchCase[] All =
    [
        new("scenes: 300 icons from a template against the same made by code", 1.5, TemplateAgainstCode),
    ];

    /// <summary>
    /// MakeByHand builds the same tree. Whoever changes a part here must change it there too, or
    /// the two sides no longer do equal work.
    /// </summary>
    private const string Icon = """
        <template>
          <box size="136 224">
            <image name="ground" color="#4C7CF2" />
            <image name="motif" size="108 108" pos="0 34" keepAspect="true" />
            <text name="title" size="120 40" pos="0 -42" fontSize="20">Clover Lane</text>
            <box name="plate" size="120 28" pos="0 -86">
              <image name="face" color="#130C2B" />
              <text name="jackpot" fontSize="15">184,220</text>
            </box>
          </box>
        </template>
        """;

    /// <summary>
    /// Answers for the one address and gives null for other texts and for assets, so no picture is
    /// loaded.
    /// </summary>
    private sealed class OneFile : IContentSource
    {
        public string? ReadText(string address) => address == "icon" ? Icon : null;
        public object? LoadAsset(string address, Type type) => null;
    }

    private static double TemplateAgainstCode()
    {
        Loop.Reset();
        SceneFiles.Source = new OneFile();
        // Fetched once, after the source is set and before the clock runs, so the comparison
        // covers the instances alone.
        var icon = SceneFiles.Get("icon");
        double ratio = BenchCase.Ratio(() => Fill(parent => icon.Instantiate(parent)), () => Fill(MakeByHand));
        SceneFiles.Source = null;
        return ratio;
    }

    /// <summary>
    /// Both sides share the parent, the loop and the clean-up, so they differ only in how an icon
    /// is made. Destroying the list keeps icons of one round from piling up in the next.
    /// </summary>
    private static void Fill(Func<SceneObject, SceneObject> make)
    {
        var list = new SceneObject("list");
        for (int i = 0; i < 300; i++) make(list);
        list.Destroy();
    }

    private static SceneObject MakeByHand(SceneObject parent)
    {
        var root = Box("icon", parent, new Vector2(136, 224), Vector2.Zero);
        var ground = Fit("ground", root).AddComponent<Image>();
        // The template's #4C7CF2 in parts of one: 76 / 255 is 0.3, 124 / 255 is 0.49 and 242 / 255
        // is 0.95.
        ground.Color = new Color(0.3f, 0.49f, 0.95f);
        Box("motif", root, new Vector2(108, 108), new Vector2(0, 34)).AddComponent<Image>().KeepAspect = true;
        var title = Box("title", root, new Vector2(120, 40), new Vector2(0, -42)).AddComponent<Text>();
        (title.FontSize, title.Value) = (20, "Clover Lane");
        var plate = Box("plate", root, new Vector2(120, 28), new Vector2(0, -86));
        Fit("face", plate).AddComponent<Image>().Color = new Color(0.07f, 0.05f, 0.17f);
        var jackpot = Fit("jackpot", plate).AddComponent<Text>();
        (jackpot.FontSize, jackpot.Value) = (15, "184,220");
        return root;
    }

    private static SceneObject Box(string name, SceneObject parent, Vector2 size, Vector2 place)
    {
        var made = new SceneObject(name, parent);
        (made.Box.SizeDelta, made.Box.AnchoredPosition) = (size, place);
        return made;
    }

    /// <summary>
    /// For the parts that have no size in the template. The anchors reach from corner to corner and
    /// nothing is added, so the face on a plate of 120 by 28 is 120 by 28 as well.
    /// </summary>
    private static SceneObject Fit(string name, SceneObject parent)
    {
        var made = Box(name, parent, Vector2.Zero, Vector2.Zero);
        (made.Box.AnchorMin, made.Box.AnchorMax) = (Vector2.Zero, Vector2.One);
        return made;
    }
}
