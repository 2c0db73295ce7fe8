/*
 * Checks for each SKEncodedOrigin that a photo comes out upright, both through Photo.Read with
 * CutSquare and through Portrait.Make. Photograph stores a first row running from red to blue and
 * notes the origin in the JPEG. Expected derives from the origin's name where the two colours
 * belong, and Corner finds where they are.
 */
using System.Text;
using Backend.Features;
using Engine;
using SkiaSharp;

namespace Tests.Features;

public class PortraitTests
{
    /// <summary>The names of the origins tell on which sides of the picture its first row and its first column lie.</summary>
    [Fact]
    public void PicturesStandUprightHoweverTheCameraWasHeld()
    {
        var path = Path.GetTempFileName();
        foreach (var origin in Enum.GetValues<SKEncodedOrigin>())
        {
            var photo = Photograph(origin);
            File.WriteAllBytes(path, photo);
            using var read = Photo.Read(path)!;
            foreach (var portrait in new[] { read.CutSquare(0, 0, read.Width, 64, 75), Portrait.Make(Convert.ToBase64String(photo)) })
            {
                // Latin-1 turns each byte into one character, so a binary file can be searched as
                // text.
                Assert.DoesNotContain("Exif", Encoding.Latin1.GetString(portrait));
                using var upright = SKBitmap.Decode(portrait);
                Assert.Equal((origin, Expected(origin)), (origin, (Corner(upright, pixel => pixel.Red > 150), Corner(upright, pixel => pixel.Blue > 150))));
            }
        }
    }

    /// <summary>Where the first pixel is, and the last one of the first row.</summary>
    private static (string First, string Last) Expected(SKEncodedOrigin origin)
    {
        var name = origin.ToString();
        var (top, left) = (name.Contains("Top"), name.Contains("Left"));
        // In names that begin with Left or Right the first row is a side: RightTop starts top
        // right and ends bottom right.
        return (Name(top, left), name.StartsWith("Top") || name.StartsWith("Bottom") ? Name(top, !left) : Name(!top, left));
    }

    private static string Corner(SKBitmap picture, Func<SKColor, bool> isIt)
    {
        // For a width of 75 this samples at 9 and 65. The width serves both axes, so the picture
        // must be square.
        int near = picture.Width / 8, far = picture.Width - 1 - near;
        return (from top in new[] { true, false } from left in new[] { true, false }
                where isIt(picture.GetPixel(left ? near : far, top ? near : far)) select Name(top, left)).Single();
    }

    private static string Name(bool top, bool left) => (top ? "top " : "bottom ") + (left ? "left" : "right");

    /// <summary>The first pixels are red, the last ones of the first row blue.</summary>
    private static byte[] Photograph(SKEncodedOrigin origin)
    {
        using var picture = new SKBitmap(64, 64);
        using var canvas = new SKCanvas(picture);
        using var red = new SKPaint { Color = SKColors.Red };
        using var blue = new SKPaint { Color = SKColors.Blue };
        canvas.DrawRect(0, 0, 32, 32, red);
        canvas.DrawRect(32, 0, 32, 32, blue);
        var file = picture.Encode(SKEncodedImageFormat.Jpeg, 95).ToArray();
        // The length 34 counts its own two bytes and the 32 after them. The one entry is tag
        // 0x0112, the orientation.
        byte[] note = [0xFF, 0xE1, 0, 34, .. "Exif\0\0II*\0"u8, 8, 0, 0, 0, 1, 0, 0x12, 1, 3, 0, 1, 0, 0, 0, (byte)origin, 0, 0, 0, 0, 0, 0, 0];
        return [.. file[..2], .. note, .. file[2..]];
    }
}
