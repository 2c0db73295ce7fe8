/*
 * Draws the pictures that PictureBook reads, up to a width of 1024, onto one dark PNG, grouped
 * under headings. Write collects the groups first, because the bitmap needs its full height before
 * anything is drawn, and then walks through them with y as the running upper edge. Problems go to
 * standard error and do not stop the sheet. The font folder must be filled beforehand.
 */
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>One large picture that shows every picture of the content tree with its name, to judge them side by side.</summary>
public static class ContactSheet
{
    private const int Cell = 112, Label = 26, Columns = 16, Heading = 48;

    public static void Write(string contentFolder, string fontFolder, string file)
    {
        var problems = new List<string>();
        var groups = PictureBook.Read(contentFolder, problems).Where(picture => picture.Size.Width <= 1024).GroupBy(Group).ToList();
        foreach (var problem in problems)
            Console.Error.WriteLine(problem);

        // The division rounds up: 17 pictures need (17 + 15) / 16 = 2 rows, so 48 + 2 * 138 = 324
        // pixels with the heading. The steps of y below must add up to the same, or the last rows
        // fall off the sheet.
        var height = groups.Sum(group => Heading + (group.Count() + Columns - 1) / Columns * (Cell + Label));
        using var sheet = new SKBitmap(Columns * Cell, height);
        using var canvas = new SKCanvas(sheet);
        using var heading = new SKFont(Fonts.Load(fontFolder, "Sansita-800"), 24);
        using var small = new SKFont(Fonts.Load(fontFolder, "Mulish-600"), 12);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColor.Parse("#FFF1BF") };
        canvas.Clear(SKColor.Parse("#171030"));
        var y = 0;
        foreach (var group in groups)
        {
            paint.Color = SKColor.Parse("#FFF1BF");
            canvas.DrawText(group.Key, 10, y + 34, SKTextAlign.Left, heading, paint);
            y += Heading;
            paint.Color = SKColor.Parse("#D3C6E4");
            foreach (var (i, picture) in group.Index())
            {
                var (left, top) = (i % Columns * Cell, y + i / Columns * (Cell + Label));
                // Leaves 8 pixels free on each side; a picture of 32 pixels would fit three times
                // but grows only to 48.
                var scale = Math.Min(1.5f, (Cell - 16) / Math.Max(picture.Size.Width, picture.Size.Height));
                using var bitmap = picture.Draw(scale, fontFolder);
                canvas.DrawBitmap(bitmap, left + (Cell - bitmap.Width) / 2, top + (Cell - bitmap.Height) / 2, SKSamplingOptions.Default);
                var name = picture.Sprite != "" ? picture.Sprite : picture.Address[(picture.Address.LastIndexOf('/') + 1)..];
                // Two characters go and the ellipsis comes, so each round shortens the name by
                // one: "abcdef", "abcd…", "abc…".
                while (small.MeasureText(name) > Cell - 4)
                    name = name[..^2] + "…";
                canvas.DrawText(name, left + Cell / 2, top + Cell + 12, SKTextAlign.Center, small, paint);
            }
            y += (group.Count() + Columns - 1) / Columns * (Cell + Label);
        }
        using var stream = File.Create(file);
        sheet.Encode(stream, SKEncodedImageFormat.Png, 100);
    }

    private static string Group(Picture picture) => picture.Sprite != "" ? picture.Address
        : picture.Address.Contains('/') ? picture.Address[..picture.Address.LastIndexOf('/')] : "logo";
}
