/*
 * Draws sample pictures on a small hidden surface of the given context, so that the programs they
 * need are built before the first real frame. Run makes a temporary object, sends effects and then
 * masked sprites through Draw, waits for the card and disposes the object. Each call of Draw
 * records one picture into the shared list, has the brush draw it and flushes, so the calls must
 * follow one another.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws everything that is often seen once, unseen. A graphics card builds a program for each kind of thing at its first use,
/// and a running game would stumble over that.
/// </summary>
internal sealed class WarmUp : IDisposable
{
    private const int Size = 64;
    /// <summary>
    /// Centred on zero, where Draw points the painter, so at scale 1 it covers all 64 by 64 pixels.
    /// </summary>
    private static readonly Rect Area = new(-32, -32, 64, 64);

    private readonly GRContext _context;
    private readonly SKSurface _surface;
    private readonly Texture _texture = Texture.Create(Size, Size);
    private readonly Sprite _sprite;
    private readonly Brush _brush = new();
    private readonly Painter _painter = new();
    private readonly DrawList _list = new();

    private WarmUp(GRContext context)
    {
        _context = context;
        _surface = SKSurface.Create(context, true, new SKImageInfo(Size, Size, SKColorType.Rgba8888), 0, GRSurfaceOrigin.BottomLeft);
        // A created texture has no image before its first Update, and the sprite would have
        // nothing to draw. Four bytes for a pixel make rows of 256 bytes.
        _texture.Update(new byte[4 * Size * Size], 4 * Size);
        _sprite = new Sprite("", _texture);
    }

    public static void Run(GRContext context)
    {
        using var all = new WarmUp(context);
        all.DrawEffects();
        all.DrawMasked(_ => { });
        all.DrawMasked(painter => painter.BeginMask(Area, 9));
        all.DrawMasked(painter => painter.BeginMask(Area, 32));
        all.DrawMasked(painter =>
        {
            // The turn, 1 radian or about 57 degrees, comes before the mask so that the mask
            // itself stands aslant.
            painter.Place(Matrix3x2.CreateRotation(1));
            painter.BeginMask(Area, 9);
        });
        context.Flush(submit: true, synchronous: true);
    }

    private void DrawEffects()
    {
        Draw(painter =>
        {
            painter.DrawRect(Area, Color.White);
            painter.DrawRect(Area, Color.Black);
        });
        Draw(painter => painter.DrawSprite(_sprite, Area, new Color(1, 0.5f, 0.5f)));
        foreach (var (shader, property) in (ReadOnlySpan<(string, string)>)[(Material.Glow, Material.GlowIntensity), (Material.Shine, Material.ShineIntensity)])
        {
            var material = new Material(shader);
            material.SetFloat(property, 1);
            Draw(painter => painter.DrawSprite(_sprite, Area, Color.White, material));
        }
        var particles = new ParticleBatch(additive: true);
        particles.Begin(_sprite, 1);
        particles.Add(0, 0, 9, 1, Color.White);
        particles.End();
        Draw(painter => painter.Draw(particles));
    }

    private void DrawMasked(Action<Painter> open)
    {
        // Two turns by two scales give four pictures for each way to open a mask, 16 in the four
        // calls from Run.
        foreach (float turn in (ReadOnlySpan<float>)[0, 0.5f])
            foreach (float scale in (ReadOnlySpan<float>)[1, 0.5f])
                Draw(painter =>
                {
                    open(painter);
                    painter.Place(Matrix3x2.CreateRotation(turn) * scale);
                    painter.DrawSprite(_sprite, Area, Color.White);
                    painter.DrawSprite(_sprite, Area, Color.White);
                });
    }

    /// <summary>Each thing by itself, for neighbours of one kind are drawn together by a program of their own.</summary>
    private void Draw(Action<Painter> draw)
    {
        _list.Clear();
        _painter.Begin(_list, Size, Size);
        _painter.LookAt(Vector2.Zero, 1, Size, Size);
        _painter.Place(Matrix3x2.Identity);
        draw(_painter);
        _painter.EndMasks();
        _brush.Draw(_surface.Canvas, _list.Entries, new SKRectI(0, 0, Size, Size), SKColors.Black);
        _context.Flush();
    }

    /// <summary>
    /// The context stays, as GlSurface owns it and goes on drawing with it.
    /// </summary>
    public void Dispose()
    {
        _brush.Dispose();
        _texture.Dispose();
        _surface.Dispose();
    }
}
