using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>What graphics draw with. It knows the place, opacity and masks of the graphic whose turn it is.</summary>
public sealed class Painter
{
    private readonly Stack<(int Opening, SKRectI Clip)> _masks = [];
    private DrawList _list = new();
    private Vector2 _origin;
    private float _scale = 1;
    private SKRectI _clip, _window;
    private Matrix3x2 _matrix;
    private Vector2 _pixels;
    private bool _upright;

    /// <summary>Opacity of the groups above the graphic.</summary>
    internal float Opacity { get; set; } = 1;

    /// <summary>Pictures are drawn sharp at once, even where a moving window would wait for them to settle.</summary>
    internal bool Exact { get; init; }

    /// <summary>Who helps to paint what is new; nobody, and the main thread does it alone.</summary>
    internal Crew? Crew { get; init; }

    /// <summary>Something was stretched for speed; it wants another frame to become sharp.</summary>
    internal bool IsSettling { get; private set; }

    internal void Begin(DrawList list, int width, int height)
    {
        _list = list;
        _clip = _window = new SKRectI(0, 0, width, height);
        _masks.Clear();
        IsSettling = false;
    }

    /// <summary>What follows lies in a world of which this point is in the middle of the window.</summary>
    internal void LookAt(Vector2 center, float scale, int width, int height)
    {
        _scale = scale;
        _origin = new Vector2(width / 2f - center.X * scale, height / 2f + center.Y * scale);
    }

    /// <summary>What follows is measured in this space.</summary>
    internal void Place(in Matrix3x2 world)
    {
        float s = _scale;
        _matrix = new Matrix3x2(s * world.M11, -s * world.M12, -s * world.M21, s * world.M22, s * world.M31 + _origin.X, _origin.Y - s * world.M32);
        _upright = _matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };
        _pixels = _upright
            ? new Vector2(_matrix.M11, _matrix.M22)
            : new Vector2(new Vector2(_matrix.M11, _matrix.M12).Length(), new Vector2(_matrix.M21, _matrix.M22).Length());
    }

    /// <summary>Whether anything in this rectangle could be seen.</summary>
    public bool Shows(Rect area) => !Reach(area.ToSkia()).IsEmpty;

    public void DrawRect(Rect area, Color color) => DrawRect(null, area, color);

    public void DrawSprite(Sprite sprite, Rect area, Color color, Material? material = null) =>
        DrawPixels(null, sprite.Texture.Image, Skia.Pixels(sprite.Source), area.ToSkia(), color, material, 1);

    public void DrawTexture(Texture texture, Rect area, Color color, Material? material = null) =>
        DrawPixels(null, texture.Image, new SKRect(0, 0, texture.Width, texture.Height), area.ToSkia(), color, material, 1);

    /// <param name="part">How much of it is shown, from the left.</param>
    internal void Draw(ImagePicture picture, Color color, Material? material, float part = 1)
    {
        var look = picture.Look;
        if (look.Sprite != null && picture.Pixels == null || color.A * Opacity <= 0) return;
        if (!(look.Box.Width * part > 0 && look.Box.Height > 0)) return;
        if (picture.NeedsBaking(_pixels, Exact)) DrawBaked(picture, color.A, material, part);
        else if (look.Sprite == null)
            DrawRect(picture, look.Box with { Size = look.Box.Size with { X = look.Box.Width * part } }, Effects.Tint(color, material));
        else DrawPixels(picture, picture.Pixels, Skia.Pixels(look.Sprite.Source), look.Box.ToSkia(), color, material, part);
    }

    internal void DrawBaked(BakedPicture picture, float alpha, Material? material = null, float part = 1)
    {
        if (!Fit(picture, out var entry)) return;
        Cut(ref entry, part);
        entry.Color = Fade(Color.White.WithAlpha(alpha));
        entry.Filter = Effects.For(SKColors.White, material);
        Add(ref entry);
        if (material?.Shader == Material.Shine) DrawShine(entry, material);
    }

    internal void Draw(ParticleBatch particles)
    {
        var entry = new DrawEntry
        {
            Kind = DrawKind.Particles, Content = particles, Version = particles.Version, Target = particles.Area, Matrix = _matrix, Color = SKColors.White,
        };
        Add(ref entry);
    }

    internal void Draw(FrostPicture frost, Rect area, Color color, float blur)
    {
        if (color.A * Opacity <= 0) return;
        var covered = Reach(area.ToSkia());
        if (covered.IsEmpty) return;
        // Masks that are still open end for a moment, so that what lies behind is complete in itself.
        int count = _list.Count;
        foreach (var (opening, _) in _masks) Close(opening);
        PaintOrders.Finish(Crew);
        frost.Refresh(_list, _window.Width, _window.Height, blur * _pixels.X, Display.Background.ToSkia(), Exact);
        _list.CutTo(count);
        float x = (float)frost.Image!.Width / _window.Width, y = (float)frost.Image.Height / _window.Height;
        var entry = new DrawEntry
        {
            Kind = DrawKind.Picture, Content = frost.Image, Target = covered, Matrix = Matrix3x2.Identity, Color = Fade(color),
            Source = new SKRect(covered.Left * x, covered.Top * y, covered.Right * x, covered.Bottom * y),
            Filter = Effects.For((color with { A = 1 }).ToSkia(), null),
        };
        // Nothing of what is covered completely needs to be drawn.
        if (entry.Color.Alpha == 255 && covered == _window && _upright && _masks.Count == 0) _list.Clear();
        if (!_upright) BeginMask(area, 0);
        Add(ref entry);
        if (!_upright) EndMask();
    }

    /// <summary>What follows shows only inside this rectangle, until <see cref="EndMask"/>.</summary>
    internal void BeginMask(Rect area, float cornerRadius)
    {
        var entry = new DrawEntry { Kind = cornerRadius > 0 ? DrawKind.ClipRoundRect : DrawKind.ClipRect, Target = area.ToSkia(), Matrix = _matrix };
        ToPixels(ref entry, null);
        entry.Radius = _upright ? cornerRadius * _pixels.X : cornerRadius;
        Open(entry);
    }

    /// <summary>What follows shows only where the picture is, as strongly as the picture is there.</summary>
    internal void BeginMask(ImagePicture picture)
    {
        if (!Fit(picture, out var entry)) entry.Target = default;
        entry.Kind = DrawKind.ClipShape;
        Open(entry);
    }

    internal void EndMask()
    {
        var (opening, clip) = _masks.Pop();
        Close(opening);
        _clip = clip;
    }

    internal void EndMasks()
    {
        while (_masks.Count > 0) EndMask();
    }

    private void Close(int opening)
    {
        _list.Add(new DrawEntry { Kind = DrawKind.Close, End = opening });
        _list[opening].End = _list.Count - 1;
    }

    private void Open(DrawEntry entry)
    {
        entry.Bounds = entry.Target.IsEmpty ? SKRectI.Empty : Bounds(entry);
        _masks.Push((_list.Count, _clip));
        _clip = entry.Bounds;
        _list.Add(entry);
    }

    private void DrawRect(BakedPicture? owner, Rect area, Color color)
    {
        var entry = new DrawEntry { Kind = DrawKind.Rect, Target = area.ToSkia(), Matrix = _matrix, Color = Fade(color) };
        ToPixels(ref entry, owner);
        Add(ref entry);
    }

    /// <summary>Puts what is not turned on whole pixels, which is sharp, fast, and where its baked picture would be.</summary>
    private void ToPixels(ref DrawEntry entry, BakedPicture? owner)
    {
        if (!_upright) return;
        var target = entry.Target;
        var corner = Settle(owner, new Vector2(target.Left * _matrix.M11 + _matrix.M31, target.Top * _matrix.M22 + _matrix.M32));
        var size = new Vector2(Whole(target.Width * _matrix.M11), Whole(target.Height * _matrix.M22));
        (entry.Matrix, entry.Target) = (Matrix3x2.Identity, SKRect.Create(corner.X, corner.Y, size.X, size.Y));
    }

    /// <summary>Thin lines never vanish; what has no size stays away.</summary>
    private static float Whole(float length) => length > 0 ? MathF.Max(1, MathF.Round(length)) : 0;

    /// <summary>At rest things lie on whole pixels; on the move they may lie between them, or slow ones would stumble.</summary>
    private Vector2 Settle(BakedPicture? picture, Vector2 corner)
    {
        if (picture == null || Exact || !picture.Glides(corner)) return new Vector2(MathF.Floor(corner.X + 0.5f), MathF.Floor(corner.Y + 0.5f));
        IsSettling = true;
        return corner;
    }

    private void DrawPixels(BakedPicture? owner, SKImage? pixels, SKRect source, SKRect target, Color color, Material? material, float part)
    {
        if (pixels == null) return;
        var entry = new DrawEntry
        {
            Kind = DrawKind.Picture, Content = pixels, Source = source, Target = target, Matrix = _matrix, Color = Fade(color),
            Filter = Effects.For((color with { A = 1 }).ToSkia(), material),
        };
        ToPixels(ref entry, owner);
        Cut(ref entry, part);
        Add(ref entry);
        if (material?.Shader == Material.Shine) DrawShine(entry, material);
    }

    /// <summary>Finds where a baked picture goes; false when nothing of it would be seen.</summary>
    private bool Fit(BakedPicture picture, out DrawEntry entry)
    {
        entry = new DrawEntry { Kind = DrawKind.Picture, Matrix = _matrix };
        if (_pixels.X < 1e-4f || _pixels.Y < 1e-4f || !float.IsFinite(_pixels.X + _pixels.Y)) return false;
        if (Reach(picture.Area).IsEmpty) return false;
        bool swingsIn = !Exact && picture.Image == null && RestsElsewhere;
        bool sharp = picture.Refresh(swingsIn ? new Vector2(_scale) : _pixels, Exact) && !swingsIn;
        if (!sharp) IsSettling = true;
        if (picture.Image is not { } image) return false;
        entry.Content = image;
        entry.Source = new SKRect(0, 0, image.Width, image.Height);
        var corner = picture.Offset / picture.Scale;
        if (sharp && _upright)
        {
            var place = Settle(picture, new Vector2(_matrix.M31, _matrix.M32) + picture.Offset);
            (entry.Matrix, entry.Target) = (Matrix3x2.Identity, SKRect.Create(place.X, place.Y, image.Width, image.Height));
        }
        else entry.Target = SKRect.Create(corner.X, corner.Y, image.Width / picture.Scale.X, image.Height / picture.Scale.Y);
        return true;
    }

    /// <summary>What is nearly as large as the window's scale asks for is on its way there: drawn for its end, it is drawn only once.</summary>
    private bool RestsElsewhere =>
        _pixels != new Vector2(_scale) && MathF.Abs(_pixels.X / _scale - 1) < 0.25f && MathF.Abs(_pixels.Y / _scale - 1) < 0.25f;

    private static void Cut(ref DrawEntry entry, float part)
    {
        if (part >= 1) return;
        entry.Source.Right = entry.Source.Left + entry.Source.Width * part;
        entry.Target.Right = entry.Target.Left + entry.Target.Width * part;
    }

    private void DrawShine(DrawEntry entry, Material material)
    {
        entry.Content = Effects.Shine(material, (SKImage)entry.Content!, entry.Source, entry.Target, entry.Color.Alpha / 255f);
        if (entry.Content == null) return;
        entry.Kind = DrawKind.Shader;
        Add(ref entry);
    }

    private SKColor Fade(Color color) => color.WithAlpha(color.A * Opacity).ToSkia();

    private void Add(ref DrawEntry entry)
    {
        if (entry.Color.Alpha == 0) return;
        entry.Bounds = Bounds(entry);
        if (!entry.Bounds.IsEmpty) _list.Add(entry);
    }

    private SKRectI Bounds(in DrawEntry entry)
    {
        if (!entry.Matrix.IsIdentity) return Reach(entry.Target);
        return Limit(entry.Target.Left, entry.Target.Top, entry.Target.Right, entry.Target.Bottom);
    }

    private SKRectI Reach(in SKRect area)
    {
        var m = _matrix;
        float x = area.MidX * m.M11 + area.MidY * m.M21 + m.M31, y = area.MidX * m.M12 + area.MidY * m.M22 + m.M32;
        float halfX = (MathF.Abs(m.M11) * area.Width + MathF.Abs(m.M21) * area.Height) / 2;
        float halfY = (MathF.Abs(m.M12) * area.Width + MathF.Abs(m.M22) * area.Height) / 2;
        return Limit(x - halfX, y - halfY, x + halfX, y + halfY);
    }

    private SKRectI Limit(float left, float top, float right, float bottom)
    {
        int l = (int)MathF.Floor(MathF.Max(left, _clip.Left)), t = (int)MathF.Floor(MathF.Max(top, _clip.Top));
        int r = (int)MathF.Ceiling(MathF.Min(right, _clip.Right)), b = (int)MathF.Ceiling(MathF.Min(bottom, _clip.Bottom));
        return r <= l || b <= t ? SKRectI.Empty : new SKRectI(l, t, r, b);
    }
}
