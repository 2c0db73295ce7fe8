using System.Numerics;

namespace Engine;

/// <summary>The one door for input. The window, tests and scripts bring it here; the next frame deals with it in order.</summary>
public static class Input
{
    private enum Kind { Move, Press, PressAgain, Release, Wheel, KeyDown, KeyRepeat, KeyUp, Text, Cancel, FrameEnd }

    private readonly record struct Entry(Kind Kind, int Pointer = 0, Vector2 Position = default, Vector2 Steps = default, Key Key = Key.None, string Text = "");

    private static readonly List<Entry> Queue = [];

    static Input() => Loop.ReadInput += Read;

    /// <summary>Positions are pixels of the window, origin at the lower left. Pointer 0 is the mouse, fingers count from 1.</summary>
    public static void MovePointer(Vector2 position, int pointer = 0)
    {
        // A fast mouse reports many times a frame; only where it went counts.
        if (Queue.Count > 0 && Queue[^1] is { Kind: Kind.Move } last && last.Pointer == pointer) Queue.RemoveAt(Queue.Count - 1);
        Queue.Add(new Entry(Kind.Move, pointer, position));
    }

    /// <param name="isSecond">Of a double click.</param>
    public static void PressPointer(Vector2 position, int pointer = 0, bool isSecond = false) =>
        Queue.Add(new Entry(isSecond ? Kind.PressAgain : Kind.Press, pointer, position));

    public static void ReleasePointer(Vector2 position, int pointer = 0) => Queue.Add(new Entry(Kind.Release, pointer, position));

    /// <summary>Wheel steps: up and right are positive.</summary>
    public static void TurnWheel(Vector2 position, Vector2 steps) => Queue.Add(new Entry(Kind.Wheel, 0, position, steps));

    public static void PressKey(Key key, bool isRepeat = false) => Queue.Add(new Entry(isRepeat ? Kind.KeyRepeat : Kind.KeyDown, Key: key));
    public static void ReleaseKey(Key key) => Queue.Add(new Entry(Kind.KeyUp, Key: key));
    public static void TypeText(string text) => Queue.Add(new Entry(Kind.Text, Text: text));

    /// <summary>The window lost the player's attention: nothing is held any more.</summary>
    public static void LetGoOfAll() => Queue.Add(new Entry(Kind.Cancel));

    /// <summary>What is queued after this waits for one frame more.</summary>
    public static void WaitAFrame() => Queue.Add(new Entry(Kind.FrameEnd));

    private static void Read()
    {
        Focus.FollowTab();
        Pointers.ForgetWhatIsGone();
        int done = 0;
        while (done < Queue.Count)
        {
            var entry = Queue[done++];
            if (entry.Kind == Kind.FrameEnd) break;
            try
            {
                Handle(entry);
            }
            catch (Exception e)
            {
                // Whoever listens to a key may fail; the player goes on.
                LogConsole.Error(e, Focus.Current);
            }
            // What is typed next belongs where Tab leads.
            if (entry is { Kind: Kind.KeyDown or Kind.KeyRepeat, Key: Key.Tab }) break;
        }
        Queue.RemoveRange(0, done);
    }

    private static void Handle(Entry entry)
    {
        switch (entry.Kind)
        {
            // A finger whose press went nowhere is over nothing.
            case Kind.Move when entry.Pointer != 0 && !Pointers.IsDown(entry.Pointer): break;
            case Kind.Move: Pointers.Move(entry.Pointer, entry.Position); break;
            case Kind.Press or Kind.PressAgain: Pointers.Press(entry.Pointer, entry.Position, entry.Kind == Kind.PressAgain); break;
            case Kind.Release: Pointers.Release(entry.Pointer, entry.Position); break;
            case Kind.Wheel: Pointers.Wheel(entry.Position, entry.Steps); break;
            case Kind.KeyDown or Kind.KeyRepeat: Keyboard.Press(entry.Key, entry.Kind == Kind.KeyRepeat); break;
            case Kind.KeyUp: Keyboard.Release(entry.Key); break;
            case Kind.Text: Focus.TakeText(entry.Text); break;
            case Kind.Cancel:
                Pointers.CancelAll();
                Keyboard.ReleaseAll();
                break;
        }
    }

    internal static void Reset()
    {
        Queue.Clear();
        Pointers.Reset();
        Keyboard.Reset();
        Focus.Reset();
    }
}
