using System.Globalization;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Where the player left the window, in the units of his desktop.</summary>
public readonly record struct WindowPlace(int X, int Y, int Width, int Height, bool IsMaximised)
{
    /// <summary>So much of the title bar must be seen that the player can take hold of it.</summary>
    private const int Grip = 100;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{X} {Y} {Width} {Height} {(IsMaximised ? 1 : 0)}");

    /// <summary>Nothing for a text that no place was written as.</summary>
    public static WindowPlace? Read(string? text)
    {
        var numbers = (text ?? "").Split(' ').Select(static word => int.TryParse(word, CultureInfo.InvariantCulture, out int number) ? number : int.MinValue).ToArray();
        return numbers is [var x, var y, > 0 and var width, > 0 and var height, 0 or 1] && x > int.MinValue && y > int.MinValue
            ? new WindowPlace(x, y, width, height, numbers[4] == 1)
            : null;
    }

    /// <summary>The same place, no larger than its screen; nothing if that screen is not there any more.</summary>
    internal WindowPlace? On(IEnumerable<SDL_Rect> screens)
    {
        foreach (var screen in screens)
        {
            int seen = Math.Min(X + Width, screen.x + screen.w) - Math.Max(X, screen.x);
            if (seen < Grip || Y < screen.y || Y > screen.y + screen.h - Grip) continue;
            return this with { Width = Math.Min(Width, screen.w), Height = Math.Min(Height, screen.h) };
        }
        return null;
    }

    /// <summary>What the desktop leaves free on each screen.</summary>
    internal static unsafe List<SDL_Rect> Screens()
    {
        var screens = new List<SDL_Rect>();
        using var displays = SDL_GetDisplays();
        for (int i = 0; i < displays?.Count; i++)
        {
            SDL_Rect room;
            if (SDL_GetDisplayUsableBounds(displays[i], &room)) screens.Add(room);
        }
        return screens;
    }
}
