namespace Engine;

/// <summary>Keys by what stands on them in the player's own layout.</summary>
public enum Key
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Left, Right, Up, Down, Home, End, PageUp, PageDown,
    Return, KeypadEnter, Tab, Escape, Space, Backspace, Delete, Insert,
    Shift, Control, Alt,
}

/// <summary>A key went down, or repeats while it is held.</summary>
public readonly record struct KeyPress(Key Key, bool IsRepeat, bool Shift, bool Control, bool Alt);

/// <summary>Which keys are held, and which went down in this frame.</summary>
public static class Keyboard
{
    private static readonly int KeyCount = Enum.GetValues<Key>().Length;
    private static readonly bool[] Held = new bool[KeyCount];
    private static readonly long[] PressedIn = new long[KeyCount];

    public static bool IsDown(Key key) => Held[(int)key];

    public static bool WasPressed(Key key) => PressedIn[(int)key] == Time.FrameCount;

    internal static void Press(Key key, bool repeat)
    {
        Held[(int)key] = true;
        if (!repeat) PressedIn[(int)key] = Time.FrameCount;
        Focus.TakeKey(new KeyPress(key, repeat, IsDown(Key.Shift), IsDown(Key.Control), IsDown(Key.Alt)));
    }

    internal static void Release(Key key) => Held[(int)key] = false;

    internal static void ReleaseAll() => Array.Clear(Held);

    internal static void Reset()
    {
        ReleaseAll();
        Array.Clear(PressedIn);
    }
}
