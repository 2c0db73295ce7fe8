/*
 * Plans one JPEG for each pair of face and ground, and draws it only when the pending file's
 * action is run. Plan hashes everything that the pictures depend on and compares it with a stamp
 * in the output folder; if they differ, the folder is emptied at once. Draw then paints the
 * ground, and the face with its shadow over it.
 */
using System.Security.Cryptography;
using System.Text;
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>Draws the pictures of the players whom the backend invents: every face on every ground, as "fox-leaf.jpg".</summary>
public static class Portraits
{
    /// <summary>
    /// The gradient and the face scale with this side; the shadow's numbers in Draw do not.
    /// </summary>
    private const int Size = 192;

    /// <summary>
    /// The last part of each path becomes the key and the front of the file name, so it must be
    /// unique, or ToDictionary throws.
    /// </summary>
    private static readonly string[] Faces =
    [
        "avatars/bear", "avatars/frog", "avatars/lion", "avatars/panda", "avatars/penguin",
        "slots/cat", "slots/dragon", "slots/fox", "slots/owl", "slots/rabbit",
    ];

    /// <summary>
    /// Each name must be a key of GameArt.Grounds, and ends the file name.
    /// </summary>
    private static readonly string[] Grounds = ["amber", "amethyst", "emerald", "lagoon", "leaf", "rose", "ruby", "sapphire"];

    internal static PendingFile[] Plan(string contentFolder, string outputFolder)
    {
        var faces = Faces.ToDictionary(face => Path.GetFileName(face), face => Path.Combine(contentFolder, face + ".svg"));
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        // The drawing code counts as input as well, so a change there renews the pictures just
        // like a changed face.
        hash.AppendData(Encoding.UTF8.GetBytes(SourceText.Libraries + SourceText.HashOf("art/Portraits", "art/GameArt", "art/Vector")));
        foreach (var file in faces.Values) hash.AppendData(File.ReadAllBytes(file));
        var inputs = Convert.ToHexStringLower(hash.GetHashAndReset());
        var stamp = Path.Combine(outputFolder, ".inputs");
        if (!File.Exists(stamp) || File.ReadAllText(stamp) != inputs)
        {
            // Removing the whole folder also clears pictures of faces or grounds that are no
            // longer listed.
            if (Directory.Exists(outputFolder)) Directory.Delete(outputFolder, recursive: true);
            Directory.CreateDirectory(outputFolder);
            // Written before any drawing: the stamp tells which inputs the folder belongs to, not
            // that its pictures exist.
            File.WriteAllText(stamp, inputs);
        }
        // All pairs are returned, whether or not the stamp matched.
        return [.. faces.SelectMany(_ => Grounds, (face, ground) =>
        {
            var file = Path.Combine(outputFolder, $"{face.Key}-{ground}.jpg");
            return new PendingFile(file, inputs, () =>
            {
                using var portrait = Draw(face.Value, ground);
                GameArt.Save(portrait, file);
            });
        })];
    }

    private static SKBitmap Draw(string face, string ground) => GameArt.Paint(Size, Size, canvas =>
    {
        // Light at the lamp, middle at 55 percent of the radius, dark from one full side length
        // away.
        var (light, middle, dark) = GameArt.Grounds[ground];
        // The lamp stands above left, as everywhere.
        using var shader = SKShader.CreateRadialGradient(new SKPoint(Size * 0.32f, Size * 0.2f), Size, [light, middle, dark], [0, 0.55f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        canvas.DrawPaint(paint);
        using var shadow = SKImageFilter.CreateDropShadow(0, 6, 6, 6, new SKColor(12, 3, 32, 130));
        using var lifted = new SKPaint { ImageFilter = shadow };
        // The face is gathered in a layer of its own, so that the shadow follows its whole
        // outline; Restore puts both on the ground.
        canvas.SaveLayer(lifted);
        canvas.Draw(face, SKRect.Create(Size * 0.14f, Size * 0.15f, Size * 0.72f, Size * 0.72f));
        canvas.Restore();
    });
}
