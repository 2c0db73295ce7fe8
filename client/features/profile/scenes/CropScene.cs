using System.Numerics;
using Source.Features.Profile.Components;

namespace Source.Features.Profile.Scenes;

/// <summary>The player moves his picture behind a round window and makes it larger; what he sees there becomes his portrait.</summary>
public sealed class CropScene : SceneController, IDragHandler
{
    private const float MostZoom = 4;

    /// <summary>The round window, and the picture behind it.</summary>
    public Box? window;
    public Image? picture;

    private Photo? _photo;
    private int _size = 185;
    private float _zoom = 1;
    private Vector2 _place;

    public override void Initialize(SceneParameter parameter)
    {
        _photo = parameter.GetValueAs<Photo>("photo");
        if (parameter.TryGetValueAs("size", out int size)) _size = size;
        if (_photo == null) return;
        picture!.Sprite = new Sprite("photo", _photo.ToTexture());
        Place();
    }

    /// <summary>Units of the screen for each pixel; at first the shorter side fills the window.</summary>
    private float Scale => window!.Size.X / Math.Min(_photo!.Width, _photo.Height) * _zoom;

    /// <param name="way">How far the slider is.</param>
    public void Zoom(float way)
    {
        float before = _zoom;
        _zoom = MathF.Pow(MostZoom, way);
        _place *= _zoom / before;
        Place();
    }

    /// <summary>The window never shows what lies beside the picture.</summary>
    private void Place()
    {
        if (_photo == null) return;
        var size = new Vector2(_photo.Width, _photo.Height) * Scale;
        var room = Vector2.Max((size - window!.Size) / 2, Vector2.Zero);
        _place = Vector2.Clamp(_place, -room, room);
        (picture!.Box.Size, picture.Box.AnchoredPosition) = (size, _place);
    }

    public void OnBeginDrag(PointerEvent pointer) { }
    public void OnEndDrag(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer)
    {
        _place += pointer.Delta / Math.Min(Display.Size.X / 1280f, Display.Size.Y / 720f);
        Place();
    }

    public void Save()
    {
        if (_photo == null || IsClosing) return;
        float side = window!.Size.X / Scale;
        var middle = new Vector2(_photo.Width / 2f - _place.X / Scale, _photo.Height / 2f + _place.Y / Scale);
        AvatarImageUpload.Upload(_photo, middle.X - side / 2, middle.Y - side / 2, side, _size);
        CloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _photo?.Dispose();
    }
}
