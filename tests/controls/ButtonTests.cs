/*
 * Drives buttons, switches, setting lines and hints with a scripted pointer and checks what they
 * tell and how they look afterwards. Their events add words to _told in the order in which they
 * fire. Take joins and empties that list, so an expected string covers what happened since the
 * last Take. Press plays a whole touch, and its fixed pauses count towards hold times and the
 * distance between clicks.
 */
using System.Numerics;
using Engine;
using Source.Components.Common;
using Source.Components.Touch;
using Source.Utils;

namespace Tests.Controls;

public class ButtonTests : ScreenTest
{
    private readonly List<string> _told = [];

    private DefaultButton Button(SceneObject? parent = null, string name = "button")
    {
        var button = Area(parent ?? Screen.SceneObject, name, 0, 0, 200, 100).SceneObject.AddComponent<DefaultButton>();
        Listen(button);
        return button;
    }

    private void Listen(DefaultButton button)
    {
        button.clickSound = false;
        button.Pressed += () => _told.Add("pressed");
        button.Released += () => _told.Add("released");
        button.HoldDown += () => _told.Add("held");
        button.Clicked += () => _told.Add("clicked");
    }

    private string Take()
    {
        var told = string.Join(' ', _told);
        _told.Clear();
        return told;
    }

    /// <summary>
    /// Sixty frames make a second: 0.3 becomes 18 frames, and 0 runs none.
    /// </summary>
    private static void Wait(double seconds) => Frames((int)Math.Round(seconds * 60));

    /// <summary>Presses, waits, moves the pointer away if asked to, and lets go.</summary>
    private static void Press(DefaultButton button, double seconds, Vector2 way = default)
    {
        // The two waits between the moves keep the finger down 0.2 seconds longer than asked. The
        // way is gone in two steps, so 300 passes 75 first. The last wait gives the button time to
        // return to its size.
        var start = ScriptedInput.PlaceOf(button.Box);
        Input.PressPointer(start);
        Wait(seconds);
        Input.MovePointer(start + way / 4);
        Wait(0.1);
        Input.MovePointer(start + way);
        Wait(0.1);
        Input.ReleasePointer(start + way);
        Wait(0.3);
    }

    /// <summary>
    /// With the pauses in Press the finger is down for 0.5 or 0.8 seconds, and the hold begins
    /// somewhere between the two. It is told before the finger lifts, and no click follows it. A
    /// short press that ends outside gives no click either.
    /// </summary>
    [Theory]
    [InlineData(0.3, 0, "pressed released clicked")]
    [InlineData(0.6, 0, "pressed held released")]
    [InlineData(0.3, 300, "pressed released")]
    [InlineData(0.6, 300, "pressed held released")]
    public void APressEndsInAClickAHoldOrOutside(double seconds, float way, string expected)
    {
        var button = Button();
        Press(button, seconds, new Vector2(way, 0));
        Assert.Equal((expected, Vector3.One), (Take(), button.Transform.LocalScale));
        // A hold swallows the click that ends it, never the next tap.
        Press(button, 0.1);
        Assert.Equal("pressed released clicked", Take());
    }

    /// <summary>
    /// The list takes the touch over: the button has told pressed, then tells neither released nor
    /// clicked, and still has to return to its size.
    /// </summary>
    [Fact]
    public void ADragThatBeginsOnAButtonScrollsTheList()
    {
        var list = Area(Screen.SceneObject, "list", 0, 0, 300, 200).SceneObject.AddComponent<ScrollView>();
        list.Content = Area(list.SceneObject, "content", 0, -400, 300, 1000);
        var button = Button(list.Content.SceneObject);
        button.Box.AnchoredPosition = new Vector2(0, 400);
        Wait(0.1);
        var before = list.Content.AnchoredPosition;
        Press(button, 0.1, new Vector2(0, 60));
        Assert.Equal(("pressed", Vector3.One), (Take(), button.Transform.LocalScale));
        Assert.InRange(list.Content.AnchoredPosition.Y - before.Y, 40, 400);
    }

    [Fact]
    public void ClicksKeepTheirDistanceAndMayCountOnce()
    {
        var button = Button();
        button.minTimeBetweenClicks = 1;
        // One Press lasts 0.6 seconds, so the releases come at about 0.3, 0.9, 1.5 and 2.1. With a
        // second of distance the first and the third count, 1.2 apart. The other two come 0.6
        // after a click that counted.
        for (int i = 0; i < 4; i++) Press(button, 0.1);
        Assert.Equal(2, Take().Split("clicked").Length - 1);

        (button.minTimeBetweenClicks, button.TriggerOnce) = (0, true);
        Press(button, 0.1);
        // After its one click the button does not even tell pressed, until Interactable is set
        // again.
        Press(button, 0.1);
        Assert.Equal("pressed released clicked", Take());
        button.Interactable = true;
        Press(button, 0.1);
        Assert.Equal("pressed released clicked", Take());
    }

    [Fact]
    public void ADisabledButtonIsGreyAndDeaf()
    {
        var button = Button();
        var image = button.SceneObject.AddComponent<Image>();
        button.Disabled = true;
        Press(button, 0.6);
        Assert.Equal(("", 1f), (Take(), image.Material!.GetFloat(ImgFX.GreyscaleAmount)));
        button.Interactable = true;
        Press(button, 0.1);
        Assert.Equal(("pressed released clicked", (Material?)null, false), (Take(), image.Material, button.Disabled));

        // Here the field is set while the object is still off. Switching the object on has to
        // apply it at once, since no frame runs before the check.
        var greyFromTheStart = new SceneObject("grey", Screen.SceneObject);
        greyFromTheStart.SetActive(false);
        var face = greyFromTheStart.AddComponent<Image>();
        var deaf = greyFromTheStart.AddComponent<DefaultButton>();
        deaf.disabled = true;
        greyFromTheStart.SetActive(true);
        Assert.Equal((1, false), (face.Material!.GetFloat(ImgFX.GreyscaleAmount), deaf.Interactable));
    }

    /// <summary>
    /// The resting size is 0.5, so a button that simply went back to 1 would be found out.
    /// </summary>
    [Fact]
    public void AButtonShownWhileItHidesStaysAtItsRestingSize()
    {
        var button = Button();
        button.Transform.LocalScale = new Vector3(0.5f);
        button.hideOnClick = true;
        // The listener hides it as well.
        button.Clicked += () => button.Hidden = true;
        Press(button, 0);
        Assert.False(button.SceneObject.ActiveSelf);
        button.Hidden = false;
        Wait(0.3);
        // Both assignments call the setter, and the next line undoes them before a frame has
        // passed. None of this may change the size the button returns to.
        button.Hidden = button.Hidden = true;
        button.Hidden = false;
        Wait(0.5);
        Assert.Equal((true, new Vector3(0.5f)), (button.SceneObject.ActiveSelf, button.Transform.LocalScale));
    }

    /// <summary>
    /// Both animations work on the scale that a press changes too. entry has time to finish within
    /// the 0.6 seconds of Press, while the paused exit must stay unfinished and leave the scale at
    /// 1.
    /// </summary>
    [Fact]
    public void APressLeavesAnimationsThatWaitAlone()
    {
        var button = Button();
        var entry = button.Transform.ScaleTo(1, 0.2).From(Vector3.Zero);
        var exit = button.Transform.ScaleTo(0, 0.2).Keep();
        exit.Pause();
        Press(button, 0.1);
        Assert.Equal((true, false, Vector3.One), (entry.IsComplete, exit.IsComplete, button.Transform.LocalScale));

        // Nor does a button that vanishes under the finger come back swollen or lit.
        var light = new SceneObject("light", button.SceneObject).AddComponent<CanvasGroup>();
        button.SceneObject.AddComponent<ButtonLook>().light = light;
        Input.MovePointer(Vector2.Zero);
        Wait(0.2);
        Input.PressPointer(ScriptedInput.PlaceOf(button.Box));
        Wait(0.1);
        // The object goes off with the finger still down, so no release comes first to undo the
        // pressed look. It must be undone by the time SetActive(true) returns, as no frame runs
        // before the check.
        button.SceneObject.SetActive(false);
        Wait(0.3);
        button.SceneObject.SetActive(true);
        Assert.Equal((Vector3.One, 0), (button.Transform.LocalScale, light.Alpha));
    }

    [Fact]
    public void OneOfAGroupIsActive()
    {
        var group = new SceneObject("group", Screen.SceneObject);
        var buttons = Enumerable.Range(0, 3).Select(i =>
        {
            var button = Area(group, "button" + i, 220 * (i - 1), 0, 200, 100).SceneObject.AddComponent<SwapButton>();
            (button.defaultSwap, button.activeSwap) = (new SceneObject("rest", button.SceneObject), new SceneObject("lit", button.SceneObject));
            button.clickSound = false;
            button.Activated += () => _told.Add("+" + i);
            button.Deactivated += () => _told.Add("-" + i);
            return button;
        }).ToArray();
        // Without a group, a second press turns the button off again.
        Press(buttons[2], 0);
        Press(buttons[2], 0);
        Assert.Equal("+2 -2", Take());

        // The group activates button 1 by itself. On a change the new button tells before the old
        // one, +0 before -1. The second press on button 0 tells nothing, because in a group the
        // active button stays on.
        group.AddComponent<SwapButtonGroup>().ButtonToActivate = buttons[1];
        Wait(0.1);
        Press(buttons[0], 0);
        Press(buttons[0], 0);
        Assert.Equal("+1 +0 -1", Take());
        Assert.Equal([(false, true), (true, false), (true, false)], buttons.Select(b => (b.defaultSwap!.ActiveSelf, b.activeSwap!.ActiveSelf)));
    }

    /// <summary>
    /// The switch starts on. The click turns it off, and setting IsOn to false afterwards changes
    /// nothing, so off is told once. The knob rests a quarter of the width from the middle, 70 / 4
    /// = 17.5, at the negative side for on and the positive side for off.
    /// </summary>
    [Theory]
    [InlineData(ToggleSlider.ToggleAnimation.Slide)]
    [InlineData(ToggleSlider.ToggleAnimation.Scale)]
    public void ASwitchSlidesAndTellsOnce(ToggleSlider.ToggleAnimation animation)
    {
        var toggle = Area(Screen.SceneObject, "switch", 0, 0, 70, 34).SceneObject;
        Box background = new SceneObject("background", toggle).Box, knob = new SceneObject("knob", toggle).Box;
        var slider = toggle.AddComponent<ToggleSlider>();
        slider.anim = animation;
        slider.OnValidate();
        slider.onValueChanged.Add(on => _told.Add(on ? "on" : "off"));
        Assert.Equal(-17.5f, knob.AnchoredPosition.X);
        ScriptedInput.Click(slider.Box);
        Wait(0.3);
        slider.IsOn = false;
        Assert.Equal(("off", 17.5f), (Take(), knob.AnchoredPosition.X));
        Assert.Equal(animation == ToggleSlider.ToggleAnimation.Slide ? (90, 1) : (0, 0), (background.AnchoredPosition.X, background.LocalScale.X));
        slider.Interactable = false;
        ScriptedInput.Click(slider.Box);
        Wait(0.3);
        Assert.Equal("", Take());
    }

    /// <summary>
    /// An undecided line starts on, so its presses tell off and then on. One set to false
    /// beforehand starts there, and setting it tells nothing.
    /// </summary>
    [Theory]
    [InlineData(null, "off on")]
    [InlineData(false, "on off")]
    public void ALineOfTheSettingsTurnsItsSwitchOver(bool? decided, string expected)
    {
        var line = Area(Screen.SceneObject, "line", 0, 0, 300, 50).SceneObject;
        line.SetActive(false);
        var toggle = new SceneObject("switch", line);
        _ = (new SceneObject("background", toggle), new SceneObject("knob", toggle));
        var setting = line.AddComponent<Setting>();
        (setting.button, setting.toggle) = (line.AddComponent<DefaultButton>(), toggle.AddComponent<ToggleSlider>());
        setting.button.clickSound = false;
        setting.onToggle.Add(on => _told.Add(on ? "on" : "off"));
        // What a screen decides before it shows the line outlasts the line's default.
        if (decided is { } state) setting.IsOn = state;
        line.SetActive(true);
        Press(setting.button, 0);
        setting.IsOn = setting.IsOn;
        Press(setting.button, 0);
        Assert.Equal(expected, Take());
        // With the switch hidden, a press tells the standing state again instead of turning it
        // over: after "off on" comes another on.
        toggle.SetActive(false);
        Press(setting.button, 0);
        Assert.Equal(expected.Split(' ')[1], Take());
    }

    /// <summary>
    /// Counted from its last showing, the hint is still fading after 5.5 seconds and gone after
    /// 6.1. Had the first 3 seconds counted as well, it would be gone at the first check. Its alpha
    /// is back at 1 once it is hidden.
    /// </summary>
    [Fact]
    public void AHintFadesByItselfOrGoesWithATap()
    {
        var hint = Area(Screen.SceneObject, "hint", 0, 0, 200, 100).SceneObject;
        hint.SetActive(false);
        var popup = hint.AddComponent<Popup>();
        popup.PopUp();
        Wait(3);
        // Shown anew, it has its whole time again.
        popup.Close();
        popup.PopUp();
        Wait(5.5);
        var group = hint.GetComponent<CanvasGroup>()!;
        Assert.InRange(group.Alpha, 0.01f, 0.99f);
        Wait(0.6);
        Assert.Equal((false, 1f), (hint.ActiveSelf, group.Alpha));

        popup.OnTap += () => _told.Add("tap");
        popup.hideOnClick = false;
        popup.Toggle();
        ScriptedInput.Click(popup.Box);
        Wait(0.1);
        Assert.Equal(("tap", true), (Take(), hint.ActiveSelf));
        // The hint is still showing here, so these two lines must also put it away.
        popup.SetShowAble = false;
        popup.PopUp();
        Assert.False(hint.ActiveSelf);
    }
}
