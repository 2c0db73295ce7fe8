/*
 * Lends out memory for a picture and then brings it to the window. TryGetPixels gives the window's
 * own surface if its pixel format fits, otherwise one in between, which Show converts and copies
 * over. A pointer from before a change of size must not be used again.
 */
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Shows pictures that are drawn in memory.</summary>
internal sealed unsafe class PixelTarget : WindowTarget
{
    /// <summary>Between us and a screen that stores its pixels in another form.</summary>
    private SDL_Surface* _between;

    private PixelTarget(SDL_Window* window) : base(window) { }

    public static PixelTarget Open(string title, int width, int height, out SDL_Window* window)
    {
        window = SDL_CreateWindow(title, width, height, Flags);
        if (window == null) throw new WindowException($"{title} cannot open a window ({SDL_GetError()}).");
        return new PixelTarget(window);
    }

    public override bool TryGetPixels(out nint pixels, out int bytesPerRow)
    {
        (pixels, bytesPerRow) = (0, 0);
        var surface = SDL_GetWindowSurface(Window);
        // It is gone for a moment while the window changes its size.
        if (surface == null || (surface->w, surface->h) != Size) return false;
        if (surface->format is not (SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888))
        {
            // Made at first need, and again when the size differs; destroying null does nothing.
            if (_between == null || (_between->w, _between->h) != (surface->w, surface->h))
            {
                SDL_DestroySurface(_between);
                _between = SDL_CreateSurface(surface->w, surface->h, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            }
            surface = _between;
        }
        // Null here means that the surface in between could not be created; the next call tries
        // again.
        if (surface == null) return false;
        (pixels, bytesPerRow) = (surface->pixels, surface->pitch);
        return true;
    }

    public override void Show()
    {
        if (_between != null) SDL_BlitSurface(_between, null, SDL_GetWindowSurface(Window), null);
        SDL_UpdateWindowSurface(Window);
    }

    /// <summary>
    /// The window's own surface belongs to the window, so it is not freed here.
    /// </summary>
    public override void Dispose() => SDL_DestroySurface(_between);
}
