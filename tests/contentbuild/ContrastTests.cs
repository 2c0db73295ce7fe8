/*
 * Builds the repository's content, opens the sheet scene and draws it twice, with its texts and
 * without them. Where the two pictures differ there are letters, so Measure can compare a changed
 * pixel with the ground below it, and a text passes if the result reaches Readable. The display
 * size is shared state: it is set before the scene starts, ToPixel relies on it, and Dispose puts
 * it back.
 */
using ContentBuild;
using Engine;
using SkiaSharp;
using Source.AssetManagement.Assets;
using Tests.Assets;

namespace Tests.ContentBuild;

/// <summary>Looks at the sheet of building blocks as a player does, and measures whether its letters stand out.</summary>
public sealed class ContrastTests : IDisposable
{
    private const int Width = 1920, Height = 1080;
    /// <summary>
    /// The smallest ratio that passes. Contrast gives 1 for equal colors and 21 for black on white.
    /// </summary>
    private const double Readable = 4.5;

    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-contrast-").FullName;

    public void Dispose()
    {
        Display.Resize(1280, 720);
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void EveryLetterOfEveryBuildingBlockCanBeRead()
    {
        using var world = new ContentWorld();
        BuildContent(world.HostFolder);
        ContentWorld.UseSkins("pellora", "pellora");
        world.Start();
        Display.Resize(Width, Height);
        var load = SceneLoad.Start("common/scenes/sheet");
        // A scene can be done before its preloaders are, so both are awaited. Without a preloader
        // the second condition holds at once.
        ContentWorld.RunUntil(() => load is { IsDone: true, Scene: { } scene } && scene.FindAll<AssetPreloader>().TrueForAll(p => p.InactiveSkinablesPreloaded));
        for (int i = 0; i < 60; i++) Loop.RunFrame(1 / 60.0);

        var texts = load.Scene!.FindAll<Text>(includeInactive: false).Where(text => text.Value != "").ToList();
        using var written = Take("written.png");
        // No frame is run between the two pictures, so that nothing but the letters differs.
        foreach (var text in texts) text.Enabled = false;
        using var blank = Take("blank.png");
        // A sheet that came up nearly empty would otherwise pass the next check.
        Assert.True(texts.Count > 100);
        Assert.Empty(texts.Select(text => (text.Value, Contrast: Measure(text.Box, written, blank))).Where(text => text.Contrast < Readable)
            .Select(text => $"\"{text.Value}\" has a contrast of {text.Contrast:0.0}."));
    }

    /// <summary>Without what the sheet does not show and what takes long to draw. It is kept, so that only the first time takes long.</summary>
    private void BuildContent(string hostFolder)
    {
        var root = Repository.Root;
        var (library, built) = (Path.Combine(root, "artifacts"), Path.Combine(root, "artifacts", "tests"));
        Copy(Path.Combine(root, "content"), _folder + "/content");
        // Directory.Delete throws if a folder is missing, so these names have to match the
        // content.
        foreach (var other in new[] { "games", "skins", "tutorialstory" }) Directory.Delete($"{_folder}/content/{other}", recursive: true);
        var builder = new Builder(_folder + "/content", built, library);
        builder.Run();
        Assert.Empty(builder.Problems);
        // The host reads it where it lies: the sheet asks for a small part of these hundreds of megabytes.
        Directory.Delete(hostFolder + "/app_production", recursive: true);
        Directory.CreateSymbolicLink(hostFolder + "/app_production", built + "/content/app_production");
    }

    private static void Copy(string from, string to)
    {
        foreach (var file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy, overwrite: true);
        }
    }

    private SKBitmap Take(string name)
    {
        Display.RenderToPng(Path.Combine(_folder, name), Width, Height);
        return SKBitmap.Decode(Path.Combine(_folder, name));
    }

    /// <summary>The contrast in the core of the strokes: there the text changed its ground most. Their soft edges do not count.</summary>
    private static double Measure(Box box, SKBitmap written, SKBitmap blank)
    {
        Span<System.Numerics.Vector2> corners = stackalloc System.Numerics.Vector2[4];
        box.GetWorldCorners(corners);
        // Corners 0 and 2 lie opposite each other. Pixels count downward, so low has the greater Y
        // and the loop runs from high to low, cut off at the picture's edges.
        var (low, high) = (ToPixel(corners[0]), ToPixel(corners[2]));
        var contrasts = new List<double>();
        for (int y = Math.Max(0, (int)high.Y); y < Math.Min(Height, low.Y); y++)
            for (int x = Math.Max(0, (int)low.X); x < Math.Min(Width, high.X); x++)
            {
                var (letter, ground) = (written.GetPixel(x, y), blank.GetPixel(x, y));
                if (letter != ground) contrasts.Add(Contrast(Light(letter), Light(ground)));
            }
        contrasts.Sort();
        // Takes the value four fifths up the sorted list: of 10 pixels, index 8. A text that
        // changed no pixel gets 0 and so counts as unreadable.
        return contrasts.Count == 0 ? 0 : contrasts[contrasts.Count * 4 / 5];
    }

    /// <summary>
    /// The world has its origin in the middle and Y upward, the picture at the top left and Y
    /// downward. World (0, 0) becomes pixel (960, 540) at any scale.
    /// </summary>
    private static System.Numerics.Vector2 ToPixel(System.Numerics.Vector2 world)
    {
        float scale = Display.Scale;
        return new(world.X * scale + Width / 2f, Height / 2f - world.Y * scale);
    }

    private static double Contrast(double a, double b) => (Math.Max(a, b) + 0.05) / (Math.Min(a, b) + 0.05);

    /// <summary>
    /// The bytes are made linear before they are weighted. The weights add up to 1, so black gives
    /// 0 and white 1.
    /// </summary>
    private static double Light(SKColor color)
    {
        static double Linear(byte part) => part / 255.0 <= 0.04045 ? part / 255.0 / 12.92 : Math.Pow((part / 255.0 + 0.055) / 1.055, 2.4);
        return 0.2126 * Linear(color.Red) + 0.7152 * Linear(color.Green) + 0.0722 * Linear(color.Blue);
    }
}
