using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>One picture for all graphics that look the same: a list of a hundred rows has a single face for them.</summary>
internal sealed class SharedPicture
{
    /// <summary>Pictures that nobody shows at the moment wait for the next one who needs them, as far as there is room.</summary>
    private const long IdleBytes = 16 << 20;

    private static readonly Dictionary<object, SharedPicture> All = [];
    private static readonly List<SharedPicture> Idle = [];
    private static long _idle;

    private readonly object _key;
    private int _users;

    private SharedPicture(object key, SKImage image, Vector2 offset) => (_key, Image, Offset) = (key, image, offset);

    public SKImage Image { get; }
    public Vector2 Offset { get; }

    private long Bytes => 4L * Image.Width * Image.Height;

    /// <param name="key">Equal for what looks the same at the same scale.</param>
    /// <param name="bake">Draws it when nobody has; nothing for what is empty.</param>
    public static SharedPicture? Take(object key, Func<(SKImage? Image, Vector2 Offset)> bake)
    {
        if (!All.TryGetValue(key, out var picture))
        {
            if (bake() is not ({ } image, var offset)) return null;
            All[key] = picture = new SharedPicture(key, image, offset);
        }
        else if (picture._users == 0)
        {
            Idle.Remove(picture);
            _idle -= picture.Bytes;
        }
        picture._users++;
        return picture;
    }

    public void GiveBack()
    {
        if (--_users > 0) return;
        Idle.Add(this);
        _idle += Bytes;
        while (_idle > IdleBytes)
        {
            var oldest = Idle[0];
            Idle.RemoveAt(0);
            All.Remove(oldest._key);
            _idle -= oldest.Bytes;
            oldest.Image.Dispose();
        }
    }
}
