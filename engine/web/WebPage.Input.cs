/*
 * Turns mouse, wheel, touch and key input into DevTools Input commands for the page's main
 * session. Each public method builds a command and hands it to Post, which returns at once and
 * sends nothing while no browser runs. A mouse command carries its whole state, but touch commands
 * are built from a table of the fingers that are down, so the table has to change before the
 * command goes out. Keys and text take separate ways: PressKey reports the key itself, Type writes
 * the characters.
 */
using System.Numerics;

namespace Engine;

/// <content>The player's hands. Places are the page's pixels, counted from its upper left corner.</content>
public sealed partial class WebPage
{
    /// <summary>
    /// Prepare binds this name in each session. A call to it from a page comes back to Hear as
    /// Runtime.bindingCalled and raises EscapeLeft.
    /// </summary>
    private const string LeaveFunction = "leaveToClient";
    /// <summary>
    /// One wheel step becomes 100 in the command. TurnWheel flips the vertical sign, because a
    /// positive deltaY scrolls down: steps (0, 1) give deltaY -100, which scrolls up.
    /// </summary>
    private const int WheelStep = 100;

    /// <summary>
    /// The fingers that are down, by number, each with its latest place.
    /// </summary>
    private readonly Dictionary<int, Vector2> _fingers = [];
    private bool _knowsTouch;

    /// <summary>Escape was pressed, and the page had no use for it.</summary>
    public event Action? EscapeLeft;

    /// <summary>
    /// A held left button shows only in the mask, as 1. With a click count of 0 the event itself
    /// names no button.
    /// </summary>
    public void MoveMouse(Vector2 place, bool isPressed) => Mouse("mouseMoved", place, isPressed ? 1 : 0, 0);

    public void PressMouse(Vector2 place, int clickCount)
    {
        Mouse("mousePressed", place, 1, clickCount);
        _pictures?.Hurry();
    }

    /// <summary>
    /// The click count matters here too: with 0, the release would not name the left button.
    /// </summary>
    public void ReleaseMouse(Vector2 place, int clickCount)
    {
        Mouse("mouseReleased", place, 0, clickCount);
        _pictures?.Hurry();
    }

    private void Mouse(string type, Vector2 place, int buttons, int clickCount) =>
        Post("Input.dispatchMouseEvent", new { type, x = place.X, y = place.Y, button = clickCount > 0 ? "left" : "none", buttons, clickCount });

    /// <param name="steps">Up and right are positive.</param>
    public void TurnWheel(Vector2 place, Vector2 steps) =>
        Post("Input.dispatchMouseEvent", new { type = "mouseWheel", x = place.X, y = place.Y, deltaX = steps.X * WheelStep, deltaY = -steps.Y * WheelStep });

    public void PressFinger(int finger, Vector2 place)
    {
        // Only now: a page that finds a touch screen may lay itself out for a phone.
        if (!_knowsTouch) Post("Emulation.setTouchEmulationEnabled", new { enabled = true, maxTouchPoints = 5 });
        _knowsTouch = true;
        // Entered before sending, because Touch reads the table: when finger 2 lands while finger
        // 1 is down, touchStart lists both.
        _fingers[finger] = place;
        Touch("touchStart");
        _pictures?.Hurry();
    }

    public void MoveFinger(int finger, Vector2 place)
    {
        _fingers[finger] = place;
        Touch("touchMove");
    }

    public void LiftFinger(int finger)
    {
        // A finger that is not in the table sends nothing, so a second lift is ignored. Otherwise
        // it is taken out before Touch reads the table: lifting the only finger sends touchEnd
        // with an empty list.
        if (!_fingers.Remove(finger)) return;
        Touch("touchEnd");
        _pictures?.Hurry();
    }

    /// <summary>
    /// Sends the whole table each time; the finger's number goes along as id, so that the browser
    /// can tell which point moved.
    /// </summary>
    private void Touch(string type) =>
        Post("Input.dispatchTouchEvent", new { type, touchPoints = _fingers.Select(finger => new { x = finger.Value.X, y = finger.Value.Y, id = finger.Key }).ToArray() });

    public void PressKey(KeyPress press)
    {
        // Letters and digits are computed from their distance to the first one, so those keys must
        // stay consecutive in the enum. Key.C with Shift gives "C", "KeyC" and 67; without Shift
        // only the name changes, to "c".
        var (key, code, number) = Describe(press.Key, press.Shift);
        // Return only confirms something when it also writes.
        string text = press.Key is Key.Return or Key.KeypadEnter ? "\r" : "";
        // One bit for each modifier, as the protocol counts them: Control with Shift gives 2 + 8 =
        // 10.
        int held = (press.Alt ? 1 : 0) | (press.Control ? 2 : 0) | (press.Shift ? 8 : 0);
        // Control+C sends the command "copy" along with the key. Control with Alt is left out,
        // since Windows reports AltGr that way, and AltGr writes characters.
        string[] commands = press is { Control: true, Alt: false } ? EditingCommand(press.Key) : [];
        Post("Input.dispatchKeyEvent", new
        {
            type = text.Length > 0 ? "keyDown" : "rawKeyDown", key, code, windowsVirtualKeyCode = number, nativeVirtualKeyCode = number, text, modifiers = held,
            autoRepeat = press.IsRepeat, commands,
        });
        _pictures?.Hurry();
    }

    public void ReleaseKey(Key released)
    {
        // Shift changes only the name of a letter; code and number are the same as at the press.
        var (key, code, number) = Describe(released, false);
        Post("Input.dispatchKeyEvent", new { type = "keyUp", key, code, windowsVirtualKeyCode = number, nativeVirtualKeyCode = number });
    }

    /// <summary>Writes into the field that has the page's focus.</summary>
    public void Type(string text) => Post("Input.insertText", new { text });

    private static string[] EditingCommand(Key key) => key switch
    {
        Key.A => ["selectAll"],
        Key.C => ["copy"],
        Key.X => ["cut"],
        Key.V => ["paste"],
        Key.Z => ["undo"],
        _ => [],
    };

    /// <summary>A key's name, its place on the keyboard and its number, as web pages know them.</summary>
    private static (string Key, string Code, int Number) Describe(Key key, bool shift) => key switch
    {
        >= Key.A and <= Key.Z => (shift ? key.ToString() : key.ToString().ToLowerInvariant(), "Key" + key, 'A' + (key - Key.A)),
        >= Key.D0 and <= Key.D9 => ($"{key - Key.D0}", $"Digit{key - Key.D0}", '0' + (key - Key.D0)),
        >= Key.F1 and <= Key.F12 => (key.ToString(), key.ToString(), 112 + (key - Key.F1)),
        Key.Left => ("ArrowLeft", "ArrowLeft", 37),
        Key.Up => ("ArrowUp", "ArrowUp", 38),
        Key.Right => ("ArrowRight", "ArrowRight", 39),
        Key.Down => ("ArrowDown", "ArrowDown", 40),
        Key.PageUp => ("PageUp", "PageUp", 33),
        Key.PageDown => ("PageDown", "PageDown", 34),
        Key.End => ("End", "End", 35),
        Key.Home => ("Home", "Home", 36),
        Key.Insert => ("Insert", "Insert", 45),
        Key.Delete => ("Delete", "Delete", 46),
        Key.Return => ("Enter", "Enter", 13),
        Key.KeypadEnter => ("Enter", "NumpadEnter", 13),
        Key.Tab => ("Tab", "Tab", 9),
        Key.Escape => ("Escape", "Escape", 27),
        Key.Space => (" ", "Space", 32),
        Key.Backspace => ("Backspace", "Backspace", 8),
        Key.Shift => ("Shift", "ShiftLeft", 16),
        Key.Control => ("Control", "ControlLeft", 17),
        Key.Alt => ("Alt", "AltLeft", 18),
        _ => ("Unidentified", "", 0),
    };
}
