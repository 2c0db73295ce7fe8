using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Shows pictures that a graphics card draws.</summary>
internal sealed unsafe class GlTarget : WindowTarget
{
    private static readonly string[] SoftwareRenderers = ["llvmpipe", "softpipe", "SwiftShader", "GDI Generic", "Basic Render", "Software"];

    private readonly SDL_GLContextState* _context;

    /// <summary>Asking OpenGL on a Linux without a card loads a compiler of 50 MB that is never used.</summary>
    public static bool HasCard =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") || File.Exists("/dev/nvidiactl") || File.Exists("/dev/dxg");

    private GlTarget(SDL_Window* window, SDL_GLContextState* context) : base(window) => _context = context;

    /// <summary>Nothing when there is no real card: OpenGL in software is several times slower than drawing in memory.</summary>
    public static GlTarget? TryOpen(string title, int width, int height, out SDL_Window* window)
    {
        window = null;
        if (!HasCard) return null;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        window = SDL_CreateWindow(title, width, height, Flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        if (window == null) return null;
        var context = SDL_GL_CreateContext(window);
        if (context != null)
        {
            SDL_GL_MakeCurrent(window, context);
            // The frame loop keeps the time; waiting for the screen as well would halve the rate on some of them.
            SDL_GL_SetSwapInterval(0);
            string renderer = RendererName();
            if (!Array.Exists(SoftwareRenderers, name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase)))
                return new GlTarget(window, context);
            SDL_GL_DestroyContext(context);
        }
        SDL_DestroyWindow(window);
        window = null;
        return null;
    }

    private static string RendererName()
    {
        const uint glRenderer = 0x1F01;
        var getString = (delegate* unmanaged<uint, byte*>)SDL_GL_GetProcAddress("glGetString");
        return getString == null ? "Software" : Marshal.PtrToStringUTF8((nint)getString(glRenderer)) ?? "";
    }

    // Some drivers answer names of the EGL kind with a function that crashes when it is called.
    public override Func<string, nint> GlFunctions => static name => name.StartsWith("egl") ? 0 : SDL_GL_GetProcAddress(name);

    public override bool TryGetPixels(out nint pixels, out int bytesPerRow)
    {
        (pixels, bytesPerRow) = (0, 0);
        return false;
    }

    public override void Show() => SDL_GL_SwapWindow(Window);

    public override void Dispose() => SDL_GL_DestroyContext(_context);
}
