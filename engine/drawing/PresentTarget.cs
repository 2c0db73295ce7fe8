namespace Engine;

/// <summary>Where finished pictures go. The window room implements it; the drawing room fills it.</summary>
public abstract class PresentTarget
{
    /// <summary>Size in real pixels, asked before every frame.</summary>
    public abstract int Width { get; }
    public abstract int Height { get; }

    /// <summary>While nobody sees the window nothing is drawn.</summary>
    public virtual bool IsSeen => true;

    /// <summary>Finds the functions of the current OpenGL context (3.3 core, stencil 8); nothing when pictures are drawn in memory.</summary>
    public virtual Func<string, nint>? GlFunctions => null;

    /// <summary>Gives the memory of the window's picture: rows of BGRA, the top row first. False while there is none.</summary>
    public abstract bool TryGetPixels(out nint pixels, out int bytesPerRow);

    /// <summary>Brings the finished picture to the screen.</summary>
    public abstract void Show();
}
