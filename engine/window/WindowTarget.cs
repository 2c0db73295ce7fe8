/*
 * Holds the SDL window that the ways of presenting share, and asks SDL anew each time how many
 * pixels it has and whether it can be seen.
 */
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>What the ways to show pictures in the window have in common.</summary>
internal abstract unsafe class WindowTarget(SDL_Window* window) : PresentTarget, IDisposable
{
    protected const SDL_WindowFlags Flags =
        SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;

    private const SDL_WindowFlags Unseen = SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OCCLUDED;

    protected readonly SDL_Window* Window = window;

    public override int Width => Size.Width;
    public override int Height => Size.Height;

    /// <summary>
    /// One of the flags is enough to count as unseen; IsCovered stays false where XWindow does not
    /// watch.
    /// </summary>
    public override bool IsSeen => (SDL_GetWindowFlags(Window) & Unseen) == 0 && !XWindow.IsCovered;

    /// <summary>
    /// (0, 0) when SDL cannot tell.
    /// </summary>
    protected (int Width, int Height) Size
    {
        get
        {
            int width, height;
            return SDL_GetWindowSizeInPixels(Window, &width, &height) ? (width, height) : (0, 0);
        }
    }

    public abstract void Dispose();
}
