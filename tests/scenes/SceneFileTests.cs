/*
 * Loads small scene files written inside the tests and checks the objects that come out.
 * TextSource serves the texts by address, Make instantiates the first of them as a template, and
 * Probe is the component whose fields, events and life-cycle calls the tests look at. Probes
 * report creation and start to one static list, which is emptied before each test. The source is
 * static too, and is cleared after each test. Later tests cover scene loading, box placement, the
 * mistakes reported by ContentCheck, and the choice between classes of the same name.
 */
using System.Numerics;
using Engine;
using Tests.Engine;

namespace Tests.Scenes;

/// <summary>Scene files that stand in the test itself.</summary>
internal sealed class TextSource(params (string Address, string Text)[] files) : IContentSource
{
    public IEnumerable<string> Addresses => files.Select(f => f.Address);
    /// <summary>
    /// For an unknown address FirstOrDefault returns an empty tuple, whose Text is null. The
    /// comparison is case-sensitive, so a request for "test/Hall" must arrive here in lower case to
    /// find its text.
    /// </summary>
    public string? ReadText(string address) => files.FirstOrDefault(f => f.Address == address).Text;
    public object? LoadAsset(string address, Type type) => null;
}

public enum Mood { Calm, VeryLoud }

/// <summary>
/// Filled from one attribute with two numbers: "0.5 2" sets From to 0.5 and To to 2.
/// </summary>
public struct Delay
{
    public float From, To;
}

public sealed class Prize
{
    public string Name = "";
    /// <summary>
    /// Stays 1 when an item gives no amount, as with Joker below.
    /// </summary>
    public int Amount = 1;
    public SceneObject? Icon;
}

public sealed class ThemeSettings : SettingsAsset
{
    public string Skin = "";
    /// <summary>
    /// Counts the OnEnable calls, so a test can see that settings loaded for a field were enabled
    /// exactly once.
    /// </summary>
    public int Enabled;
    protected override void OnEnable() => Enabled++;
}

/// <summary>
/// Has no members; it lets a field ask for an interface, which a reference fills with a component
/// that implements it.
/// </summary>
public interface IPlate;

/// <summary>
/// Carries a field for each kind of value the loader has to set. Defaults such as "plain" and 7
/// differ from the values in the files, which tells a field that was set from one left alone.
/// </summary>
public sealed class Probe : Component, IPlate
{
    public string Title = "plain";
    public int Amount = 7;
    public Mood Mood;
    public Color Tint;
    public Vector2 Offset;
    public Edges Padding;
    public Curve? Path;
    public Delay Delay;
    public int[] Numbers = [];
    public List<Vector2> Points = [];
    public List<Probe> Others = [];
    public Prize[] Prizes = [];
    public SceneObject? Target;
    public Box? Area;
    public IPlate? Plate;
    public Probe? Row;
    public Image? Picture;
    public ThemeSettings? Theme;
    public Listeners OnPress = new();
    public Listeners<int> OnCount = new();
    /// <summary>
    /// Private, yet set by the attribute speed="2.5"; the name in the file has no underscore. Tests
    /// read it through Speed.
    /// </summary>
    [Authored] private float _speed = 1;
    /// <summary>
    /// Holds plain text to the compiler; the attribute lets ContentCheck compare it with the known
    /// asset names, as TextKey does below with the known text keys.
    /// </summary>
    [AssetAddress] public string Address = "";
    [TextKey] public string Slug = "";

    /// <summary>
    /// The log belongs to one probe, so after a copy the tests can tell which of the two was
    /// called.
    /// </summary>
    public readonly List<string> Heard = [];
    public float Speed => _speed;
    public void Hear() => Heard.Add("heard");
    public void HearNumber(int number) => Heard.Add("number " + number);

    protected override void OnCreate() => SceneFileTests.Calls.Add("create " + SceneObject.Name);
    protected override void OnStart() => SceneFileTests.Calls.Add("start " + SceneObject.Name);
}

public class SceneFileTests : WorldTest
{
    /// <summary>
    /// Static because the loader creates the probes and no test can hand them a list. xUnit makes a
    /// new instance of the class for each test, so the constructor clears what the previous test
    /// left.
    /// </summary>
    internal static readonly List<string> Calls = [];

    public SceneFileTests() => Calls.Clear();

    public override void Dispose()
    {
        // Runs after a failed test too, so its source doesn't reach the next one.
        SceneFiles.Source = null;
        base.Dispose();
    }

    /// <summary>
    /// The template under test has the address "test/it", which is why its root is called
    /// "it(Clone)". The others can be reached from it by their own addresses.
    /// </summary>
    private static SceneObject Make(string template, params (string, string)[] others)
    {
        SceneFiles.Source = new TextSource([("test/it", template), .. others]);
        return SceneFiles.Instantiate("test/it");
    }

    [Fact]
    public void FieldsOfEveryKindAreSet()
    {
        // The first Probe refers to #a and #b, which stand further down in the file, so references
        // can be resolved only once those objects exist.
        var probe = Make("""
            <template>
              <box name="root">
                <Probe title="Hello" amount="12" mood="veryLoud" tint="#FF000080" offset="3 -4" padding="5 6" path="0 0, 1 10" delay="0.5 2"
                       numbers="1, 2, 3" points="0 1, 2 3" others="#a, #b" target="#a" area="#a" plate="#b" row="test/row" theme="test/theme"
                       speed="2.5">
                  <prizes>
                    <item name="Chips" amount="500" icon="#b" />
                    <item name="Joker" />
                  </prizes>
                </Probe>
                <probe name="a" />
                <probe name="b" title="B" />
              </box>
            </template>
            """,
            ("test/row", "<template><probe title=\"row\" /></template>"),
            ("test/theme", "<settings><ThemeSettings skin=\"velvet\" /></settings>")).GetComponent<Probe>()!;

        Assert.Equal(("Hello", 12, Mood.VeryLoud, 2.5f), (probe.Title, probe.Amount, probe.Mood, probe.Speed));
        // The last two digits of #FF000080 are the alpha: hexadecimal 80 is 128, so 128 / 255.
        Assert.Equal(new Color(1, 0, 0, 128 / 255f), probe.Tint);
        // Two numbers for Edges are repeated for the opposite sides: "5 6" becomes 5, 6, 5, 6.
        Assert.Equal((new Vector2(3, -4), new Edges(5, 6, 5, 6)), (probe.Offset, probe.Padding));
        // The path runs from 0 at time 0 to 10 at time 1, so it stands at 5 halfway.
        Assert.Equal((5f, 0.5f, 2f), (probe.Path!.At(0.5f), probe.Delay.From, probe.Delay.To));
        Assert.Equal([1, 2, 3], probe.Numbers);
        Assert.Equal([new Vector2(0, 1), new Vector2(2, 3)], probe.Points);
        var (a, b) = (probe.SceneObject.Find("a")!, probe.SceneObject.Find("b")!);
        Assert.Equal([a.GetComponent<Probe>()!, b.GetComponent<Probe>()!], probe.Others);
        // One kind of reference fills three kinds of field: #a gives the object or its Box, and #b
        // gives the component that is an IPlate.
        Assert.Equal((a, a.Box, b.GetComponent<Probe>()), (probe.Target, probe.Area, probe.Plate));
        Assert.Equal([("Chips", 500, b), ("Joker", 1, null)], probe.Prizes.Select(p => (p.Name, p.Amount, p.Icon)));
        // A component field that names a template gets an instance of it which is not active in
        // the scene, ready to be copied.
        Assert.Equal(("row", false), (probe.Row!.Title, probe.Row.SceneObject.ActiveInHierarchy));
        Assert.Equal(("velvet", 1), (probe.Theme!.Skin, probe.Theme.Enabled));
        // Asking again, even with a capital letter in the address, gives the same settings object
        // and not a second one.
        Assert.Same(probe.Theme, SceneFiles.LoadSettings<ThemeSettings>("test/Theme"));
    }

    [Fact]
    public void BoundListenersAreCalled()
    {
        // A target may name an object's method, give a fixed argument, or name the component in
        // between. On the int event, #ear.Hear ignores the number, while #ear.Probe.HearNumber
        // receives it.
        var root = Make("""
            <template>
              <probe name="root" onPress="#ear.Hear, #ear.HearNumber(5), #panel.SetActive(false)" onCount="#ear.Hear, #ear.Probe.HearNumber">
                <probe name="ear" />
                <box name="panel" />
              </probe>
            </template>
            """);
        root.GetComponent<Probe>()!.OnPress.Invoke();
        root.GetComponent<Probe>()!.OnCount.Invoke(9);
        Assert.Equal(["heard", "number 5", "heard", "number 9"], root.Find("ear")!.GetComponent<Probe>()!.Heard);
        Assert.False(root.Find("panel")!.ActiveSelf);
        root.Find("ear")!.Destroy();
        // A listener whose object has been destroyed must be passed over without an exception; the
        // test fails if one is thrown.
        root.GetComponent<Probe>()!.OnCount.Invoke(9);
    }

    [Fact]
    public void ATemplateIsUsedInsideAnotherWithAFewValuesChanged()
    {
        // The templates nest three deep: this file uses test/button, which uses test/face. Values
        // given further out win, and children given to a template go into the box marked as its
        // slot.
        var root = Make("""
            <template>
              <box>
                <use name="buy" template="test/button" label="Buy" press="#root.Hear" at="top" size="300 50">
                  <box name="extra" />
                  <change name="caption" amount="3" active="false" />
                </use>
                <use name="plain" template="test/button" />
                <text.note name="note" size="50">Read me</text.note>
                <probe name="root" target="#buy/caption" />
              </box>
            </template>
            """,
            ("test/button", """
            <template label="Press" press="" picture="">
              <use template="test/face" size="200 40">
                <Probe title="{label}!" onPress="{press}" />
                <probe name="caption" title="{label}" />
                <box name="picture" if="{picture}" />
              </use>
            </template>
            """),
            ("common/text/note", "<template text=\"\"><probe title=\"{text}\" /></template>"),
            ("test/face", "<template><box size=\"10 10\"><Probe amount=\"1\" /><box name=\"shade\" /><box name=\"inside\" slot=\"true\" /></box></template>"));

        var buy = root.Find("buy")!;
        var probe = buy.GetComponent<Probe>()!;
        // The button's Probe doesn't join the face's Probe but changes it: the title comes from
        // "{label}!" with the label Buy, and the amount 1 stays as the face set it.
        Assert.Equal(("Buy!", 1), (probe.Title, probe.Amount));
        // The size was given three times, as 10 10, 200 40 and 300 50, and the outermost counts.
        // Placing the box at the top also moves its pivot to Y 1.
        Assert.Equal((new Vector2(300, 50), 1f), (buy.Box.Size, buy.Box.Pivot.Y));
        // The button's own child comes before the one added by its user. The picture box is left
        // out by its if attribute.
        Assert.Equal(["caption", "extra"], buy.Find("inside")!.Children.Select(c => c.Name));
        var caption = buy.Find("inside/caption")!;
        // The change element reaches into the finished template: amount and active are replaced,
        // while the title keeps the label it was given.
        Assert.Equal(("Buy", 3, false), (caption.GetComponent<Probe>()!.Title, caption.GetComponent<Probe>()!.Amount, caption.ActiveSelf));
        // The file writes #buy/caption although the caption lies in buy/inside, so a reference may
        // skip the levels between.
        Assert.Same(caption, root.Find("root")!.GetComponent<Probe>()!.Target);
        // The tag text.note leads to the template common/text/note, and the words between the tags
        // become its text value.
        Assert.Equal("Read me", root.Find("note")!.GetComponent<Probe>()!.Title);
        Assert.Equal("Press!", root.Find("plain")!.GetComponent<Probe>()!.Title);

        // The button gets "#root.Hear" as a value, but the name root exists only in the outer
        // file, so it must be looked up there.
        probe.OnPress.Invoke();
        Assert.Single(root.Find("root")!.GetComponent<Probe>()!.Heard);
    }

    [Fact]
    public void ADerivedComponentTakesThePlaceOfTheTemplatesOwnAndNewOnesJoinIt()
    {
        var root = Make("<template><use template=\"test/list\"><PageView startPage=\"2\" /><Probe title=\"a\" /><Probe title=\"b\" /></use></template>",
            ("test/list", "<template wheel=\"\"><box><ScrollView horizontal=\"false\" /><Scrollbar if=\"{wheel}\" /></box></template>"));
        var view = Assert.IsType<PageView>(root.Components[0]);
        // PageView takes over horizontal="false" from the ScrollView it replaces, so it must
        // derive from that class, and it keeps the same place in the list.
        Assert.Equal((2, false), (view.StartPage, view.Horizontal));
        // The template has no Probe to change, so both are added, in file order; the Scrollbar is
        // left out by its if attribute.
        Assert.Equal(["a", "b"], root.Components.Skip(1).Select(probe => ((Probe)probe).Title));
    }

    [Fact]
    public void AnInstanceIsNamedAfterItsTemplateAndCreatedFromTheTopDown()
    {
        SceneFiles.Source = new TextSource(("test/row", "<template><probe><probe name=\"in\" /><probe name=\"off\" active=\"false\" /></probe></template>"));
        Assert.Equal("row(Clone)", SceneFiles.Instantiate("test/row").Name);
        Frames(1);
        // Parents come before children, and both creations come before the first start. The
        // inactive object "off" gets neither call.
        Assert.Equal(["create row(Clone)", "create in", "start row(Clone)", "start in"], Calls);
    }

    [Fact]
    public void ACopyOfALivingObjectKeepsItsInnerReferences()
    {
        var root = Make("""
            <template>
              <probe title="old" others="#in" onPress="#in.Hear" row="test/row" size="30 40">
                <Probe title="second"><prizes><item icon="#in" /></prizes></Probe>
                <probe name="in" />
              </probe>
            </template>
            """,
            ("test/row", "<template><probe title=\"row\" /></template>"));
        var original = root.GetComponent<Probe>()!;
        // These changes are made after loading, so a copy built from the file again instead of
        // from the living object would show the old values.
        original.Title = "new";
        original.Target = new SceneObject("outside");
        root.Box.AnchoredPosition = new Vector2(5, 6);

        var copy = original.Copy();
        var inside = copy.SceneObject.Find("in")!;
        // References that lead out of the copied object, such as Target and Row, are shared by
        // original and copy. The name gains one more (Clone).
        Assert.Equal(("it(Clone)(Clone)", "new", original.Target, original.Row), (copy.SceneObject.Name, copy.Title, copy.Target, copy.Row));
        Assert.Equal((new Vector2(5, 6), new Vector2(30, 40)), (copy.Box.AnchoredPosition, copy.Box.Size));
        Assert.Equal([inside.GetComponent<Probe>()!], copy.Others);
        // Inner references are turned to the copied object even inside the items of a list, here
        // on the second Probe.
        Assert.Same(inside, copy.SceneObject.GetComponents<Probe>()[1].Prizes[0].Icon);
        copy.OnPress.Invoke();
        // The bound listener was turned as well: pressing the copy reaches the copy's inner probe
        // once and the original's not at all.
        Assert.Equal((1, 0), (inside.GetComponent<Probe>()!.Heard.Count, root.Find("in")!.GetComponent<Probe>()!.Heard.Count));

        // One (Clone) and not two: the row kept in the field bears the plain template name.
        Assert.Equal("row(Clone)", original.Row!.Copy(root).SceneObject.Name);
    }

    [Fact]
    public void ASceneLoadTellsEverybodyWhenItIsThere()
    {
        SceneFiles.Source = new TextSource(("test/hall", "<scene><probe name=\"a\" /><box name=\"b\"><Roll /></box></scene>"), ("test/torn", "<scene>"));
        var told = new List<string>();
        var hall = SceneLoad.Start("test/Hall");
        var torn = SceneLoad.Start("test/torn");
        var dropped = SceneLoad.Start("test/hall");
        // Unloaded while still loading; the empty Scene.Loaded at the end shows that it leaves no
        // scene behind.
        dropped.Unload();
        hall.Completed += load => told.Add($"early {load.Scene}");
        Assert.Equal(LoadStatus.Loading, hall.Status);
        // Frames must run while waiting, as loads finish over several of them. If patience ends
        // first, the assertions below fail instead of the test hanging.
        for (var patience = new Patience(); !(hall.IsDone && torn.IsDone) && patience.Wait();) Frames(1);
        hall.Completed += load => told.Add($"late {load.Status}");
        // A handler added after the load is done isn't called at once but during the next frame,
        // so "late" is still missing here.
        Assert.Equal(["early Hall"], told);
        Frames(1);
        Assert.Equal(["early Hall", "late Succeeded"], told);
        // Roll sits on the second root and already sees both when it is created, so the roots are
        // listed before that.
        Assert.Equal(["a", "b"], Roll.Seen);
        Assert.StartsWith("test/torn.xml(1,", torn.Exception!.Message);

        hall.Unload();
        Frames(3);
        Assert.Empty(Scene.Loaded);
    }

    private sealed class Roll : Component
    {
        public static string[] Seen = [];
        protected override void OnCreate() => Seen = [.. SceneObject.Scene!.Roots.Select(r => r.Name)];
    }

    /// <summary>
    /// Y grows upwards, and four margins read left, top, right, bottom. For "1 2 3 4" the box
    /// starts at (1, 4) and measures 400 - 1 - 3 = 396 by 200 - 2 - 4 = 194. At the right bottom
    /// with margin 8, a width of 100 starts at 400 - 100 - 8 = 292, whatever the pivot. With fill
    /// in both directions, a given size has no effect.
    /// </summary>
    [Theory]
    [InlineData("", 0, 0, 400, 200)]
    [InlineData("margin=\"10 20\"", 10, 20, 380, 160)]
    [InlineData("margin=\"1 2 3 4\"", 1, 4, 396, 194)]
    [InlineData("size=\"100 50\"", 150, 75, 100, 50)]
    [InlineData("size=\"100 50\" pos=\"10 -5\"", 160, 70, 100, 50)]
    [InlineData("at=\"top\" height=\"40\"", 0, 160, 400, 40)]
    [InlineData("at=\"top\" height=\"40\" margin=\"5\"", 5, 155, 390, 40)]
    [InlineData("at=\"right bottom\" size=\"100 50\" margin=\"8\"", 292, 8, 100, 50)]
    [InlineData("at=\"right bottom\" size=\"100 50\" margin=\"8\" pivot=\"0.5\"", 292, 8, 100, 50)]
    [InlineData("at=\"left top\" size=\"100 50\" pos=\"7 -7\"", 7, 143, 100, 50)]
    [InlineData("at=\"fill\" size=\"100 50\"", 0, 0, 400, 200)]
    [InlineData("at=\"center fill\" width=\"60\"", 170, 0, 60, 200)]
    [InlineData("anchors=\"0.5 0 1 1\" margin=\"10\"", 210, 10, 180, 180)]
    public void ShortFormsPlaceABox(string place, float x, float y, float width, float height)
    {
        var root = Make($"<template><box size=\"400 200\" at=\"left bottom\"><box name=\"it\" {place} /></box></template>");
        Span<Vector2> corners = stackalloc Vector2[4];
        root.Find("it")!.Box.GetWorldCorners(corners);
        // corners[0] is the lower left and corners[2] the corner across from it, so their
        // difference is the size.
        Assert.Equal((new Vector2(x, y), new Vector2(width, height)), (corners[0], corners[2] - corners[0]));
    }

    [Fact]
    public void AllMistakesAreReportedWithPlaceAndNearestName()
    {
        var source = new TextSource(
            ("a/broken", "<template>\n  <box>\n</template>"),
            ("a/loop", "<template><use template=\"a/loop\" /></template>"),
            ("a/pictures", "<pictures />"),
            ("a/row", "<template label=\"\"><probe title=\"{label}\" /></template>"),
            ("a/slip", "<templat />"),
            ("a/screen", """
            <scene>
              <bix />
              <box name="title" sise="10 10" at="tpo">
                <Prob />
                <Probe titel="x" amount="many" mood="calmm" offset="1,2" target="#titel" plate="#empty" row="a/rwo" />
                <Probe picture="a/row" />
                <Probe onPress="#title.Heer" onCount="#title.Hear(4)" address="icons/gft" slug="shop.titel" />
              </box>
              <box name="empty" />
              <use template="a/row" lable="x"><change name="nothing" /></use>
              <box name="twin" /><box name="twin"><Probe target="#twin" /></box>
              <sample name="full"><change name="titl" /></sample>
            </scene>
            """));
        // The assets and texts that count as known; the misspelt "icons/gft" and "shop.titel" are
        // measured against them.
        var names = new ContentNames(new HashSet<string> { "icons/gift" }, new HashSet<string> { "shop.title" });
        var found = ContentCheck.Run(source, names).Select(m => m.ToString()).ToList();

        // The order is by address, then line and column, not the order of the source. Columns
        // count from 1 and point at the name itself: in "  <bix />" the bracket is column 3 and
        // the name column 4. A suggestion is added only when a known name is close, so "nothing"
        // gets none.
        string[] expected =
        [
            "a/broken.xml(3,3): The 'box' start tag",
            "a/loop.xml(1,16): 'a/loop' would contain itself.",
            "a/screen.xml(2,4): 'bix' is no object. Did you mean 'box'?",
            "a/screen.xml(3,21): An object has no 'sise'. Did you mean 'size'?",
            "a/screen.xml(3,34): 'tpo' is no place; use left, right, top, bottom, center, fill. Did you mean 'top'?",
            "a/screen.xml(4,6): There is no component 'Prob'. Did you mean 'Probe'?",
            "a/screen.xml(5,12): A Probe has no 'titel'. Did you mean 'title'?",
            "a/screen.xml(5,22): 'many' is no whole number.",
            "a/screen.xml(5,36): 'calmm' is no Mood. Did you mean 'calm'?",
            "a/screen.xml(5,49): '1,2' is no Vector2; write '10 20'.",
            "a/screen.xml(5,62): No object is named 'titel'. Did you mean 'title'?",
            "a/screen.xml(5,78): '#empty' has no IPlate, only an empty box.",
            "a/screen.xml(5,93): There is no template 'a/rwo'; an object of this file would be '#a/rwo'. Did you mean 'a/row'?",
            "a/screen.xml(6,12): The template 'a/row' has no Image on its first object.",
            "a/screen.xml(7,12): '#title.Heer': there is no such method for this event. Did you mean 'Hear'?",
            "a/screen.xml(7,34): '#title.Hear(4)': there is no such method for this event.",
            "a/screen.xml(7,59): There is no asset 'icons/gft'. Did you mean 'icons/gift'?",
            "a/screen.xml(7,79): There is no text 'shop.titel'. Did you mean 'shop.title'?",
            "a/screen.xml(10,25): The template has no 'lable'. Did you mean 'label'?",
            "a/screen.xml(10,43): No object is named 'nothing'.",
            "a/screen.xml(11,46): 2 objects are named 'twin'.",
            "a/screen.xml(12,31): No object is named 'titl'. Did you mean 'title'?",
            "a/slip.xml(1,2): 'templat' is no kind of file. Did you mean 'template'?",
        ];
        // Beginnings are compared because the XML reader words the rest of the first message. The
        // lengths must be compared too, as Zip stops at the shorter list.
        bool isAlike = expected.Length == found.Count && expected.Zip(found).All(pair => pair.Second.StartsWith(pair.First));
        Assert.True(isAlike, string.Join('\n', found));
    }

    /// <summary>
    /// The longest feature name that begins the folder name wins: "pondsfrozen" begins with both
    /// and gets PondsFrozen, while "pondslane" matches only Ponds.
    /// </summary>
    [Theory]
    [InlineData("ponds", "Ponds")]
    [InlineData("ponds-winter", "Ponds")]
    [InlineData("pondsfrozen", "PondsFrozen")]
    [InlineData("pondslane", "Ponds")]
    public void AVariantOfAFeatureFindsTheFeaturesClasses(string folder, string expected)
    {
        SceneFiles.Source = new TextSource((folder + "/it", "<template><box><Swan /></box></template>"));
        var swan = SceneFiles.Instantiate(folder + "/it").Components.Single();
        // The leading dot makes the last part of the namespace match as a whole.
        Assert.EndsWith($".{expected}.Swan", swan.GetType().FullName);
    }
}
