using System.Collections.Concurrent;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

namespace ContentBuild.Art;

/// <summary>Parsed vector files. Each is read once and may be drawn from several threads.</summary>
public static class Vector
{
    private static readonly ConcurrentDictionary<string, Lazy<SKPicture>> Parsed = new();

    public static SKPicture Load(string file) => Parsed.GetOrAdd(file, path => new Lazy<SKPicture>(() => Read(path, svg => svg.Load(path)))).Value;

    /// <summary>The file without what may stand in a row of copies only once: its parts of class "once", such as a halo or a sun.</summary>
    public static SKPicture LoadRepeatable(string file) => Parsed.GetOrAdd(file + "*", _ => new Lazy<SKPicture>(() =>
    {
        var document = XDocument.Load(file);
        document.Descendants().Where(element => (string?)element.Attribute("class") == "once").Remove();
        using var stream = new MemoryStream();
        document.Save(stream);
        stream.Position = 0;
        return Read(file, svg => svg.Load(stream));
    })).Value;

    /// <summary>Draws the file as large as it fits into <paramref name="area"/>, centred.</summary>
    public static void Draw(this SKCanvas canvas, string file, SKRect area, float opacity = 1, float turn = 0)
    {
        var picture = Load(file);
        var bounds = picture.CullRect;
        var scale = Math.Min(area.Width / bounds.Width, area.Height / bounds.Height);
        canvas.Save();
        canvas.Translate(area.MidX, area.MidY);
        canvas.RotateDegrees(turn);
        canvas.Scale(scale);
        canvas.Translate(-bounds.MidX, -bounds.MidY);
        if (opacity < 1)
        {
            using var fade = new SKPaint { Color = SKColors.White.WithAlpha((byte)(opacity * 255)) };
            canvas.SaveLayer(fade);
            canvas.DrawPicture(picture);
            canvas.Restore();
        }
        else
        {
            canvas.DrawPicture(picture);
        }
        canvas.Restore();
    }

    private static SKPicture Read(string path, Func<SKSvg, SKPicture?> load)
    {
        // The parser object must stay alive as long as its picture, so the picture is recorded anew.
        using var svg = new SKSvg();
        SKPicture? picture;
        try
        {
            picture = load(svg);
        }
        catch (Exception broken) when (broken is XmlException or NullReferenceException)
        {
            // The parser fails in its own ways; what helps is the name of the file.
            throw new InvalidDataException($"{path} is no readable vector picture: {broken.Message}", broken);
        }
        if (picture == null)
            throw new InvalidDataException($"{path} is no readable vector picture.");
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(picture.CullRect);
        canvas.DrawPicture(picture);
        return recorder.EndRecording();
    }
}
