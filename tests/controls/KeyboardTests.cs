/*
 * Checks which button the Tab, arrow, Return and Space keys reach and press on a canvas. A test
 * builds boxes with button components on the shared Screen, sends scripted keys through Press, and
 * compares the names that the click handlers put into _pressed. The choice of the keyboard carries
 * over from one Press call to the next, so hiding a piece or destroying a popup between two calls
 * shows how the next key copes with the new state.
 */
using Engine;
using Source.Components.Common;

namespace Tests.Controls;

public class KeyboardTests : ScreenTest
{
    private readonly List<string> _pressed = [];

    private ButtonLook Button(Box screen, string name, float y)
    {
        var box = Area(screen.SceneObject, name, 0, y, 100, 40);
        var button = box.SceneObject.AddComponent<DefaultButton>();
        button.ClickSound = false;
        button.Clicked += () => _pressed.Add(name);
        var look = box.SceneObject.AddComponent<ButtonLook>();
        // The ring starts hidden, so that an active ring later shows that the keyboard has chosen
        // this button.
        look.ring = new SceneObject("ring", box.SceneObject);
        look.ring.SetActive(false);
        return look;
    }

    /// <summary>Without a look of its own, like the pieces of a game.</summary>
    private DefaultButton Plain(string name, float size, float x = 0)
    {
        var button = Area(Screen.SceneObject, name, x, 0, size, size).SceneObject.AddComponent<DefaultButton>();
        button.ClickSound = false;
        button.Clicked += () => _pressed.Add(name);
        return button;
    }

    private static void Press(params Key[] keys)
    {
        foreach (var key in keys)
        {
            ScriptedInput.Press(key);
            // Two frames pass so that the effect of a key is in place before the next one is sent.
            Frames(2);
        }
    }

    [Fact]
    public void ButtonsAreReachedWithTabAndPressedWithReturnButNotBelowAPopup()
    {
        var first = Button(Screen, "first", 100);
        var second = Button(Screen, "second", 0);
        Button(Screen, "scrolled out of the window", -2000);
        Press(Key.Tab, Key.Tab, Key.Return);
        Assert.Equal((false, true), (first.ring!.ActiveSelf, second.ring!.ActiveSelf));

        var popup = new SceneObject("popup").AddComponent<Canvas>();
        popup.SortingOrder = 50;
        popup.SceneObject.AddComponent<HitArea>();
        // The popup has a hit area but no button yet, so this Return must add nothing: "second",
        // chosen below it, is not pressed again.
        Press(Key.Return);
        Button(popup.Box, "close", 0);
        // With one button in the popup the second Tab comes back to it, hence "close" twice.
        Press(Key.Tab, Key.Space, Key.Tab, Key.Space);
        Assert.Equal(["second", "close", "close"], _pressed);

        popup.SceneObject.Destroy();
        ScriptedInput.Click(first.Box);
        Frames(1);
        Assert.Equal(("first", false), (_pressed[^1], first.ring.ActiveSelf));
    }

    [Fact]
    public void ArrowsLeadToTheNearestPlaceAndOutOfAListOnlyAtItsEnd()
    {
        var list = Area(Screen.SceneObject, "list", -100, 0, 200, 300);
        // Content of 500 in a list of 300, centred 100 lower, has its top edge level with the
        // list's. A button at 60 thus lies at -40, and the one at -200 lies at -300, below the
        // list's edge at -150.
        var content = list.SceneObject.AddComponent<ScrollView>().Content = Area(list.SceneObject, "content", 0, -100, 200, 500);
        Button(content, "top", 200);
        Button(content, "middle", 60);
        Button(content, "scrolled away", -200);
        Button(Screen, "below the list", -250).Box.AnchoredPosition += new System.Numerics.Vector2(-100, 0);
        Button(Screen, "aside", -40).Box.AnchoredPosition += new System.Numerics.Vector2(150, 0);
        // Left leads back from "aside" to "middle". The Down after it goes to the scrolled button
        // at -300, although "below the list" is nearer at -250.
        Press(Key.Down, Key.Tab, Key.Return, Key.Down, Key.Return, Key.Right, Key.Return, Key.Left, Key.Down, Key.Return);
        Frames(60);
        Press(Key.Down, Key.Return, Key.Down, Key.Return);
        Assert.Equal(["top", "middle", "aside", "scrolled away", "below the list", "below the list"], _pressed);
    }

    [Fact]
    public void TabReachesWhateverCanBeTappedAndTheGroundBehindOnlyWhenItIsAlone()
    {
        Plain("ground", 3000);
        var chip = Plain("chip", 60);
        Button(Plain("card with a button", 50).Box, "its button", 0).Box.Size = new(20);
        chip.Box.AnchoredPosition += new System.Numerics.Vector2(200, 0);
        Press(Key.Tab, Key.Return, Key.Tab, Key.Return);
        // Once the inner button lets input through, Return presses the card that lies behind it.
        Screen.SceneObject.GetComponentInChildren<ButtonLook>()!.SceneObject.AddComponent<CanvasGroup>().BlocksInput = false;
        Press(Key.Return);
        chip.SceneObject.SetActive(false);
        Screen.SceneObject.GetComponentInChildren<ButtonLook>()!.SceneObject.Parent!.SetActive(false);
        Press(Key.Tab, Key.Return);
        Assert.Equal(["chip", "its button", "card with a button", "ground"], _pressed);
    }

    [Theory]
    [InlineData(Key.Tab)]
    [InlineData(Key.Right)]
    public void TheKeyboardGoesOnBesideAPieceThatWasTaken(Key next)
    {
        var pieces = new[] { -200, -100, 20, 120 }.Select((x, i) => Plain($"{i}", 60, x)).ToArray();
        // Tab takes piece 0 and two steps right lead to piece 2. When that is hidden, the next key
        // goes on to 3 instead of starting again at 0.
        Press(Key.Tab, Key.Right, Key.Right, Key.Return);
        pieces[2].SceneObject.SetActive(false);
        Press(next, Key.Return);
        Assert.Equal(["2", "3"], _pressed);
    }

    [Fact]
    public void OnlyWhatAClickWouldReachTakesTheKeyboard()
    {
        Button(Screen, "behind the veil", 0);
        Button(Screen, "in a closed menu", 1000);
        var list = Area(Screen.SceneObject, "list", 300, 0, 200, 200);
        var content = list.SceneObject.AddComponent<ScrollView>().Content = Area(list.SceneObject, "content", 0, -200, 200, 600);
        var away = Button(content, "scrolled away", -200);
        var veil = Area(Screen.SceneObject, "veil", 0, 0, 200, 200);
        // The veil covers one button and another lies outside the window, so both Tabs end at the
        // button in the list, which is out of sight but can be scrolled to.
        Press(Key.Tab, Key.Return, Key.Tab, Key.Return);
        Assert.Equal(["scrolled away", "scrolled away"], _pressed);
        Frames(60);
        Assert.True(list.Rect.Contains(list.ToLocal(away.Box.ToWorld(away.Box.Rect.Center))));
        veil.SceneObject.Destroy();
        Press(Key.Tab, Key.Return);
        Assert.Equal("behind the veil", _pressed[^1]);
    }
}
