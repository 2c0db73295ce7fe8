/*
 * Checks which object hears of pointer presses, clicks, hovering, drags and the wheel. Nested
 * components write what they are told into the static list Told; a test feeds pointer input, and
 * Take lets a frame handle it, hands the entries over and empties the list. The order of the
 * entries is part of what is checked. Told outlives a single test, so the constructor clears it.
 */
using System.Numerics;
using Engine;

namespace Tests.Controls;

public class PointerTests : ScreenTest
{
    /// <summary>
    /// Shared by the components of a test and by the tests themselves. Entries left from one step
    /// would spoil the next comparison, so Take empties it after reading.
    /// </summary>
    private static readonly List<string> Told = [];

    private sealed class Button : Component, IPressHandler, IClickHandler, IHoverHandler
    {
        private void Tell(string what, PointerEvent pointer) => Told.Add($"{SceneObject.Name} {what}{(pointer.Dragging ? " dragging" : "")}");
        public void OnPointerDown(PointerEvent pointer) => Tell("down", pointer);
        public void OnPointerUp(PointerEvent pointer) => Tell("up", pointer);
        public void OnPointerClick(PointerEvent pointer) => Tell("click", pointer);
        /// <summary>
        /// Entering is counted but not told, so the expected lists hold no entry for it.
        /// </summary>
        public void OnPointerEnter(PointerEvent pointer) => Over++;
        public void OnPointerExit(PointerEvent pointer)
        {
            Over--;
            Tell("exit", pointer);
        }

        /// <summary>
        /// Goes up on entering and down on leaving: 1 while a pointer rests on the button, 0 when
        /// none does.
        /// </summary>
        public int Over;
    }

    private sealed class List : Component, IDragHandler, IScrollHandler
    {
        public Vector2 Moved;
        public void OnBeginDrag(PointerEvent pointer) => Told.Add("list begin");
        /// <summary>
        /// Measured from the place of the press, not from the last step, so it holds the whole way
        /// of the drag.
        /// </summary>
        public void OnDrag(PointerEvent pointer) => Moved = pointer.Position - pointer.PressPosition;
        public void OnEndDrag(PointerEvent pointer) => Told.Add("list end");
        public void OnScroll(PointerEvent pointer) => Told.Add($"list wheel {pointer.Scroll.Y}");
    }

    public PointerTests() => Told.Clear();

    private static string[] Take()
    {
        // The frame comes before the copy because pointer input given by a test is handled there.
        Frames(1);
        var told = Told.ToArray();
        Told.Clear();
        return told;
    }

    [Fact]
    public void AClickGoesToTheObjectThatTookThePressWhenThePointerIsStillOverIt()
    {
        var button = Area(Screen.SceneObject, "button", 0, 0, 200, 100);
        button.SceneObject.AddComponent<Button>();
        // The icon takes hits but has no handlers, so the press on it goes up to the button that
        // holds it.
        var icon = Area(button.SceneObject, "icon", 50, 0, 40, 40);
        ScriptedInput.Click(icon);
        Assert.Equal(["button down", "button up", "button click"], Take());

        Input.PressPointer(new Vector2(640, 360));
        // The button reaches from 310 to 410 in height, so 600 lies outside: the press ends with
        // an exit and an up, but no click.
        Input.MovePointer(new Vector2(640, 600));
        Input.ReleasePointer(new Vector2(640, 600));
        Assert.Equal(["button down", "button exit", "button up"], Take());
    }

    /// <summary>In slow frames a window's cross may jump to its place while the player taps on it.</summary>
    [Theory]
    [InlineData("moves on", true)]
    [InlineData("moves on below another screen", false)]
    [InlineData("is covered", false)]
    [InlineData("is hidden", false)]
    public void AButtonThatMovesUnderARestingPointerIsClicked(string what, bool isClicked)
    {
        var button = Area(Screen.SceneObject, "button", 0, 0, 40, 40);
        button.SceneObject.AddComponent<Button>();
        var place = ScriptedInput.PlaceOf(button);
        Input.PressPointer(place);
        Frames(1);
        // Moved by 60, a button of 40 no longer lies under the pointer. It is still clicked when
        // the frame that now covers the resting place is on the same screen, but not when that
        // frame belongs to another canvas.
        if (what.StartsWith("moves on", StringComparison.Ordinal)) button.AnchoredPosition = new Vector2(60, 0);
        if (what == "is hidden") button.SceneObject.SetActive(false);
        else Area(what.EndsWith("screen", StringComparison.Ordinal) ? new SceneObject("popup").AddComponent<Canvas>().SceneObject : Screen.SceneObject, "frame", 0, 0, 50, 50);
        Frames(1);
        Input.ReleasePointer(place);
        Assert.Equal(isClicked, Take().Contains("button click"));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 2)] // a finger that comes back is a new one
    public void ADoubleClickStaysOnItsScreen(int first, int second)
    {
        Area(Screen.SceneObject, "button", 0, 0, 200, 100).SceneObject.AddComponent<Button>();
        var place = new Vector2(640, 360);
        Click(first, false);
        Click(second, true);
        Assert.Equal(2, Take().Count(told => told == "button click"));

        // The new canvas lies over the old one, with a button at the same place. A press marked as
        // the second of a double click must not reach it, or a quick double tap would also press
        // something on the screen that has just opened.
        var next = Area(new SceneObject("next screen").AddComponent<Canvas>().SceneObject, "next", 0, 0, 200, 100).SceneObject.AddComponent<Button>();
        Click(second, true);
        Assert.DoesNotContain("next click", Take());
        // Pointer 0 goes on hovering after its release, while a finger that is lifted has left the
        // button.
        Assert.Equal(second == 0 ? 1 : 0, next.Over);
        Click(first, false);
        Assert.Contains("next click", Take());

        void Click(int pointer, bool isSecond)
        {
            // The move by one unit between press and release is too short to become a drag, so the
            // click survives it.
            Input.PressPointer(place, pointer, isSecond);
            Input.MovePointer(place + Vector2.One, pointer);
            Input.ReleasePointer(place, pointer);
        }
    }

    [Fact]
    public void ADragThatBeginsOnAButtonMovesTheListBehindIt()
    {
        var list = Area(Screen.SceneObject, "list", 0, 0, 600, 300).SceneObject.AddComponent<List>();
        var button = Area(list.SceneObject, "button", 0, 0, 200, 100);
        button.SceneObject.AddComponent<Button>();
        var start = ScriptedInput.PlaceOf(button);

        Input.PressPointer(start);
        // A way of 5 is still a press. At 30 the drag begins: the list takes over, and the button
        // gets its up without a click, already marked as dragging.
        Input.MovePointer(start + new Vector2(5, 0));
        Assert.Equal(["button down"], Take());
        Input.MovePointer(start + new Vector2(30, 0));
        Assert.Equal(["list begin", "button up dragging"], Take());
        Input.ReleasePointer(start + new Vector2(40, 0));
        Assert.Equal(["list end"], Take());
        // The release lies 10 further than the last move, and the list has followed to there.
        Assert.Equal(new Vector2(40, 0), list.Moved);

        // The button under the pointer does not handle the wheel, so the list around it does.
        Input.TurnWheel(start, new Vector2(0, -1));
        Assert.Equal(["list wheel -1"], Take());
    }

    [Theory]
    [InlineData("in front", "front")]
    [InlineData("front passes input", "back")]
    [InlineData("front is hidden", "back")]
    [InlineData("front takes no hits", "back")]
    [InlineData("front does not react", "")]
    [InlineData("front is cut off by a mask", "back")]
    [InlineData("back has the higher order", "back")]
    [InlineData("the camera of the front is off", "back")]
    public void TheFrontObjectThatTakesInputIsHit(string state, string pressed)
    {
        SceneObject Layer(string name)
        {
            var layer = new SceneObject(name + " layer").AddComponent<Canvas>();
            // The frame must not take hits itself, or it would catch the click beside or instead
            // of the button in it.
            Area(layer.SceneObject, "frame", 0, 0, 400, 400).SceneObject.GetComponent<HitArea>()!.HitTarget = false;
            Area(layer.SceneObject.Children[0], name, 0, 0, 100, 100).SceneObject.AddComponent<Button>();
            return layer.SceneObject;
        }

        // Front is made last and so lies above at equal order. The two Children[0] steps rely on
        // the nesting that Layer builds.
        SceneObject back = Layer("back"), front = Layer("front"), frame = front.Children[0], button = frame.Children[0];
        switch (state)
        {
            case "front passes input": front.AddComponent<CanvasGroup>().BlocksInput = false; break;
            // Unlike a group that passes input, one that does not react still takes the hit:
            // neither button is told anything.
            case "front does not react": front.AddComponent<CanvasGroup>().Interactable = false; break;
            case "front is hidden": button.SetActive(false); break;
            case "front takes no hits": button.GetComponent<HitArea>()!.HitTarget = false; break;
            case "front is cut off by a mask":
                frame.AddComponent<Mask>();
                // The mask is shrunk to 20 and moved right by 100, and the button moves back by
                // the same way. The button thus stays under the pointer, but outside the mask,
                // which spans 90 to 110.
                frame.Box.Size = new Vector2(20, 20);
                frame.Box.AnchoredPosition = new Vector2(100, 0);
                button.Box.AnchoredPosition = new Vector2(-100, 0);
                break;
            case "back has the higher order": back.GetComponent<Canvas>()!.SortingOrder = 5; break;
            case "the camera of the front is off":
                front.GetComponent<Canvas>()!.Camera = new SceneObject("camera", plain: true).AddComponent<Camera>();
                front.GetComponent<Canvas>()!.Camera!.SceneObject.SetActive(false);
                break;
        }
        ScriptedInput.Click(new Vector2(640, 360));
        Assert.Equal(pressed == "" ? [] : [$"{pressed} down", $"{pressed} up", $"{pressed} click"], Take());
    }

    [Fact]
    public void LosingTheWindowEndsPressesWithoutAClick()
    {
        var button = Area(Screen.SceneObject, "button", 0, 0, 200, 100);
        button.SceneObject.AddComponent<Button>();
        Input.PressPointer(ScriptedInput.PlaceOf(button));
        Input.PressKey(Key.Shift);
        // This ends the press with an up and an exit and lets go of Shift. The release that
        // follows finds no press any more and adds nothing.
        Input.LetGoOfAll();
        Input.ReleasePointer(ScriptedInput.PlaceOf(button));
        Assert.Equal(["button down", "button up", "button exit"], Take());
        Assert.False(Keyboard.IsDown(Key.Shift));
    }

    [Fact]
    public void EveryFingerIsAPointerOfItsOwn()
    {
        for (int finger = 1; finger <= 4; finger++) Input.PressPointer(new Vector2(100 * finger, 100), finger);
        // Take serves here just to pass a frame.
        Take();
        Input.MovePointer(new Vector2(200, 150), 2);
        Input.ReleasePointer(new Vector2(200, 160), 2);
        Take();
        // The lifted finger stays listed with its last position for the frame in which it ended,
        // so that others can see the end; one frame later three are left.
        Assert.Equal([100, 160, 100, 100], Pointers.Touches.Select(touch => touch.Position.Y));
        Assert.Equal([true, false, true, true], Pointers.Touches.Select(touch => touch.IsDown));
        Take();
        Assert.Equal(3, Pointers.Touches.Count);
    }
}
