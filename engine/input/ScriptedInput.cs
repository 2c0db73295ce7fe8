using System.Numerics;

namespace Engine;

/// <summary>Plays a player: clicks, drags and types through the same door as the window, for tests and for pictures of screens in use.</summary>
public static class ScriptedInput
{
    /// <summary>Where a box's middle is seen, in pixels of the window.</summary>
    public static Vector2 PlaceOf(Box box) => Pointers.ToPixel(box.ToWorld(box.Rect.Center), box);

    public static void Click(Box box) => Click(PlaceOf(box));

    public static void Click(Vector2 pixel)
    {
        Input.PressPointer(pixel);
        Input.ReleasePointer(pixel);
    }

    /// <summary>Moves by pixels while pressed, in so many frames, and lets go.</summary>
    public static void Drag(Vector2 from, Vector2 by, int frames = 10)
    {
        Input.PressPointer(from);
        for (int i = 1; i <= frames; i++)
        {
            Input.WaitAFrame();
            Input.MovePointer(from + by * i / frames);
        }
        Input.ReleasePointer(from + by);
    }

    public static void Type(string text) => Input.TypeText(text);

    /// <summary>Presses a key while the others are held.</summary>
    public static void Press(Key key, params ReadOnlySpan<Key> held)
    {
        foreach (var other in held) Input.PressKey(other);
        Input.PressKey(key);
        Input.ReleaseKey(key);
        foreach (var other in held) Input.ReleaseKey(other);
    }
}
