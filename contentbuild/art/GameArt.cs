/*
 * Composes six pictures for each game from vector motifs, a backdrop and the colours of its
 * ground. Plan reads the catalogue, empties the folder of each game whose input hash changed, and
 * returns pending files whose delegates draw and save later. A picture method passes Paint a
 * delegate that works from back to front, mostly with DrawGround, DrawShade, DrawMotif, DrawTitle
 * and DrawRim. One instance serves all games, also in parallel, so its fields stay as the
 * constructor set them and each drawing gets its own canvas.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Xml.Linq;
using Engine;
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>What a game's pictures are composed of; read from content/games/games.json.</summary>
public sealed record GameLook(string Slug, string Title, string Motif, string[] Companions, string Ground, string Backdrop);

/// <summary>
/// Draws the pictures of every slot game from the vector motifs: the round lobby icon, the wide search icon, a glimpse of
/// the reels, the background of the loading screen, and the two layers of the tall icon for games with three jackpots.
/// </summary>
public sealed class GameArt
{
    /// <summary>
    /// The coordinates in the picture methods are written for these sizes: a new size means placing
    /// motifs and titles anew.
    /// </summary>
    private const int Round = 400, TowerWidth = 400, TowerHeight = 840;

    // The jewel colours behind the motifs: light, middle, dark.
    internal static readonly Dictionary<string, (SKColor Light, SKColor Middle, SKColor Dark)> Grounds = new()
    {
        ["ruby"] = Ground("D8325A", "A1134A", "4E062F"),
        ["rose"] = Ground("F07BA0", "C03C7C", "611449"),
        ["amber"] = Ground("F7A243", "D2601F", "6E2213"),
        ["honey"] = Ground("F6C453", "DB8A1E", "74370C"),
        ["leaf"] = Ground("7CC04C", "35893C", "10442C"),
        ["emerald"] = Ground("27B585", "0C7D66", "043E40"),
        ["lagoon"] = Ground("2EBFCB", "0E7F9F", "083A5C"),
        ["sapphire"] = Ground("4C7CF2", "2B49BE", "141D66"),
        ["amethyst"] = Ground("9A60EC", "6430B8", "2D1065"),
        ["plum"] = Ground("7B479F", "4E2478", "220C42"),
        ["night"] = Ground("4A3A98", "2A1F6B", "110A38"),
    };

    private static readonly SKColor[] GoldWire = [SKColor.Parse("#FFF3C6"), SKColor.Parse("#F6C158"), SKColor.Parse("#9C5518")];
    private static readonly SKColor Ink = SKColor.Parse("#12052B");

    private readonly string _contentFolder;
    private readonly SKTypeface _face;

    private GameArt(string contentFolder, string fontFolder)
    {
        _contentFolder = contentFolder;
        _face = Fonts.Load(fontFolder, "Sansita-800");
    }

    /// <summary>
    /// "&lt;slug&gt;/thumbnail.png" and the other pictures of every game below <paramref name="outputFolder"/>. Those whose
    /// inputs did not change are there already.
    /// </summary>
    internal static PendingFile[] Plan(string contentFolder, string fontFolder, string outputFolder)
    {
        // Loads the typeface at once, so Fonts.Fetch must have run even if no picture has changed.
        var art = new GameArt(contentFolder, fontFolder);
        // Games can be handled in parallel because each touches only the folder of its own slug,
        // so slugs must differ. The result keeps the order of the catalogue.
        return [.. ReadCatalogue(Path.Combine(contentFolder, "games", "games.json")).AsParallel().AsOrdered().SelectMany(game =>
        {
            var folder = Path.Combine(outputFolder, game.Slug);
            var stamp = Path.Combine(folder, ".inputs");
            var inputs = art.InputHash(game);
            // The stamp is written before any picture is drawn: it tells which inputs the folder
            // is meant for, not that its pictures are complete. Emptying the folder first keeps
            // pictures of older inputs from standing beside the new stamp.
            if (!File.Exists(stamp) || File.ReadAllText(stamp) != inputs)
            {
                if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
                Directory.CreateDirectory(folder);
                File.WriteAllText(stamp, inputs);
            }
            // Unchanged games give their entries too. Nothing is drawn until a delegate is called.
            return art.Pictures.Select(picture => new PendingFile(Path.Combine(folder, picture.Name), inputs, () =>
            {
                using var drawn = picture.Draw(game);
                Save(drawn, Path.Combine(folder, picture.Name));
            }));
        })];
    }

    /// <summary>
    /// Goes by the file name alone, so a picture renamed in Pictures must be renamed here as well.
    /// </summary>
    internal static bool IsInLobby(PendingFile picture) => Path.GetFileName(picture.Path) is "thumbnail.png" or "fg_tower.png" or "bg_tower.png";

    /// <summary>
    /// The web options match names whatever their case, so "slug" fills Slug. A file that holds
    /// just null gives an empty list.
    /// </summary>
    public static IReadOnlyList<GameLook> ReadCatalogue(string file) =>
        JsonSerializer.Deserialize<GameLook[]>(File.ReadAllText(file), JsonSerializerOptions.Web) ?? [];

    /// <summary>Changes when any picture of the game could look different: its entry, its vector files or the drawing code.</summary>
    public string InputHash(GameLook game)
    {
        // A missing vector file throws here, before Plan has touched the game's folder. Whatever
        // else the drawings come to depend on must be added, or a change of it leaves old pictures
        // in place.
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(Encoding.UTF8.GetBytes(SourceText.Libraries + SourceText.HashOf("art/GameArt", "art/Vector")));
        hash.AppendData(Encoding.UTF8.GetBytes(JsonSerializer.Serialize(game)));
        foreach (var file in game.Companions.Append(game.Motif).Select(Motif).Append(Backdrop(game)))
            hash.AppendData(File.ReadAllBytes(file));
        return Convert.ToHexStringLower(hash.GetHashAndReset());
    }

    /// <summary>
    /// The ending decides the format in Save. The wide icon can be a JPEG because its ground covers
    /// the whole area; the round icon and the tower layers need the transparency of PNG.
    /// </summary>
    private (string Name, Func<GameLook, SKBitmap> Draw)[] Pictures =>
    [
        ("thumbnail.png", RoundIcon),
        ("artwork-256x140.jpg", WideIcon),
        ("preview.png", Glimpse),
        ("bg.png", LoadingBackground),
        ("fg_tower.png", TowerForeground),
        ("bg_tower.png", TowerBackground),
    ];

    private SKBitmap RoundIcon(GameLook game) => Paint(Round, Round, canvas =>
    {
        var centre = new SKPoint(200, 142);
        var rim = new SKRect(6, 6, Round - 6, Round - 6);
        using var disc = Shape(rim, rim.Width / 2);
        canvas.Save();
        canvas.ClipPath(disc, antialias: true);
        DrawGround(canvas, game, new SKRect(0, 0, Round, Round), centre, 1.45f);
        // The companions stay clear of the name.
        canvas.Draw(Motif(game.Companions[0]), Square(48, 188, 108), 0.66f, -18);
        // The last companion, which is also the first if the game has just one. An empty list
        // throws, so each game needs at least one.
        canvas.Draw(Motif(game.Companions[^1]), Square(350, 118, 118), 0.66f, 16);
        DrawShade(canvas, game, new SKPoint(0, 190), new SKPoint(0, Round));
        DrawMotif(canvas, game, Square(centre.X, centre.Y, 214));
        // The disc gets narrower towards its lower edge: the first line may be 338 - 62 = 276
        // wide, the second 46 less, 230.
        DrawTitle(canvas, game.Title, new SKRect(62, 246, Round - 62, 342), 46, narrower: 46);
        canvas.Restore();
        // Drawn after the clip is lifted, so that the ring covers the cut edge of the disc.
        DrawRim(canvas, rim, rim.Width / 2, 9);
    });

    private SKBitmap WideIcon(GameLook game) => Paint(256, 140, canvas =>
    {
        DrawGround(canvas, game, new SKRect(0, 0, 256, 140), new SKPoint(68, 70), 0.56f);
        // Ends beyond the right edge on purpose of the stops: strongly dark from 70 + 0.4 * 230 =
        // 162, fully dark from 242.5, while the motif around 68 stays clear.
        DrawShade(canvas, game, new SKPoint(70, 0), new SKPoint(300, 0));
        DrawMotif(canvas, game, Square(68, 70, 118));
        DrawTitle(canvas, game.Title, new SKRect(131, 18, 249, 122), 29, lines: 3);
    });

    /// <summary>Five reels with the motif on the winning line.</summary>
    private SKBitmap Glimpse(GameLook game) => Paint(480, 270, canvas =>
    {
        const float cell = 76;
        var (_, middle, dark) = Grounds[game.Ground];
        DrawGround(canvas, game, new SKRect(0, 0, 480, 270), new SKPoint(240, 135), 1.1f);
        // Five cells and a margin of 8 on each side make 396 in width, three cells and margins of
        // 7 make 242 in height, both around the middle of the picture.
        var reels = new SKRect(240 - 2.5f * cell - 8, 135 - 1.5f * cell - 7, 240 + 2.5f * cell + 8, 135 + 1.5f * cell + 7);
        using var paint = new SKPaint { IsAntialias = true, Color = dark.WithAlpha(225) };
        canvas.DrawRoundRect(reels, 16, 16, paint);
        string[] others = [game.Companions[0], game.Companions[^1], "seven", "bell", "gem", "clover"];
        // Without the motif, so that it shows up on the winning line alone, and without doubles.
        // The four fixed names leave at least three, so the remainder below never divides by zero.
        var row = others.Where(name => name != game.Motif).Distinct().ToArray();
        for (var reel = 0; reel < 5; reel++)
        {
            var x = 240 + (reel - 2) * cell;
            paint.Color = middle.WithAlpha(120);
            canvas.DrawRoundRect(new SKRect(x - cell / 2 + 2, reels.Top + 5, x + cell / 2 - 2, reels.Bottom - 5), 9, 9, paint);
            for (var line = 0; line < 3; line++)
            {
                // The first four reels win on the middle line; the fifth shows another symbol
                // there.
                var wins = line == 1 && reel < 4;
                // Shifts the symbols from reel to reel: with six names, reel 2 takes index 4 at
                // the top and (4 + 2 + 1) % 6 = 1 at the bottom.
                var symbol = wins ? game.Motif : row[(reel * 2 + line + (line + reel) / 3) % row.Length];
                canvas.Draw(Motif(symbol), Square(x, 135 + (line - 1) * cell, wins ? 70 : 58), wins ? 1 : 0.62f);
            }
        }
        DrawRim(canvas, reels, 16, 3);
    });

    private SKBitmap LoadingBackground(GameLook game) => Paint(1280, 720, canvas =>
        DrawGround(canvas, game, new SKRect(0, 0, 1280, 720), new SKPoint(640, 330), 1.75f));

    /// <summary>Motif and name of the tall icon; its lower part stays free for three amounts.</summary>
    private SKBitmap TowerForeground(GameLook game) => Paint(TowerWidth, TowerHeight, canvas =>
    {
        // No ground here: the layer stays transparent around motif and name, so that it can lie
        // over TowerBackground, which has the same size.
        DrawMotif(canvas, game, Square(200, 168, 284));
        DrawTitle(canvas, game.Title, new SKRect(32, 314, TowerWidth - 32, 418), 56);
    });

    private SKBitmap TowerBackground(GameLook game) => Paint(TowerWidth, TowerHeight, canvas =>
    {
        var tile = new SKRect(5, 5, TowerWidth - 5, TowerHeight - 5);
        using var clip = Shape(tile, 48);
        canvas.Save();
        canvas.ClipPath(clip, antialias: true);
        DrawGround(canvas, game, new SKRect(0, 0, TowerWidth, TowerHeight), new SKPoint(200, 190), 1.5f);
        canvas.Draw(Motif(game.Companions[0]), Square(36, 96, 130), 0.6f, -14);
        canvas.Draw(Motif(game.Companions[^1]), Square(362, 244, 112), 0.6f, 12);
        // Fully dark from 320 + 0.75 * 480 = 680 downwards, which hides the backdrop there.
        DrawShade(canvas, game, new SKPoint(0, 320), new SKPoint(0, 800));
        canvas.Restore();
        DrawRim(canvas, tile, 48, 7);
    });

    /// <summary>Where the halo stands in every backdrop.</summary>
    private const float HaloHeight = 172;

    /// <summary>Jewel colours, the backdrop with its halo at <paramref name="centre"/>, and the lamp from above left.</summary>
    private void DrawGround(SKCanvas canvas, GameLook game, SKRect area, SKPoint centre, float scale)
    {
        // A ground that is no key of Grounds throws here.
        var (light, middle, dark) = Grounds[game.Ground];
        using var paint = new SKPaint { IsAntialias = true };
        using (var shader = SKShader.CreateLinearGradient(new SKPoint(area.MidX - area.Height * 0.1f, area.Top), new SKPoint(area.MidX + area.Height * 0.1f, area.Bottom),
            [light, middle, dark], [0, 0.48f, 1], SKShaderTileMode.Clamp))
        {
            paint.Shader = shader;
            canvas.DrawRect(area, paint);
        }

        // The scale passed in is a lower bound. On the loading screen 330 / 172 = 1.92 replaces
        // the 1.75 asked for; in the round icon 142 / 172 is below 1, so its 1.45 stays.
        var backdrop = Backdrop(game);
        var bounds = Vector.Load(backdrop).CullRect;
        // Large enough to reach the upper edge: curtains hang from there.
        scale = Math.Max(scale, (centre.Y - area.Top) / HaloHeight);
        // Tile 0 lies centred on the halo and the others join on both sides, together reaching 3.5
        // widths each way. Those that miss the area are skipped.
        for (var tile = -3; tile <= 3; tile++)
        {
            var left = centre.X + (tile - 0.5f) * bounds.Width * scale;
            if (left > area.Right || left + bounds.Width * scale < area.Left)
                continue;
            canvas.Save();
            canvas.ClipRect(area);
            // Puts the halo on centre.Y: its height in the drawing is scaled, the position on the
            // canvas is not, so the move must come before Scale.
            canvas.Translate(left, centre.Y - HaloHeight * scale);
            canvas.Scale(scale);
            // Every other tile is mirrored, so that hills and curtains meet at their edges.
            if (tile % 2 != 0)
                canvas.Scale(-1, 1, bounds.MidX, 0);
            canvas.DrawPicture(tile == 0 ? Vector.Load(backdrop) : Vector.LoadRepeatable(backdrop));
            canvas.Restore();
        }

        // Lies over the backdrop too, since it comes after the tiles. It is brightest a fifth of
        // the way along the upper edge and gone at 0.62 of the longer side.
        using var lamp = SKShader.CreateRadialGradient(new SKPoint(area.Left + area.Width * 0.2f, area.Top), Math.Max(area.Width, area.Height) * 0.62f,
            [SKColors.White.WithAlpha(72), SKColors.White.WithAlpha(0)], SKShaderTileMode.Clamp);
        paint.Shader = lamp;
        canvas.DrawRect(area, paint);
    }

    /// <summary>Darkens the picture from one point to the other, so that names and amounts are readable on every ground.</summary>
    private static void DrawShade(SKCanvas canvas, GameLook game, SKPoint from, SKPoint to)
    {
        var dark = Grounds[game.Ground].Dark;
        using var shader = SKShader.CreateLinearGradient(from, to, [dark.WithAlpha(0), dark.WithAlpha(208), dark], [0, 0.4f, 0.75f], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        // Fills all that the clip leaves open, not just the stretch between the points: before the
        // first nothing darkens, after the second it stays fully dark. Callers that want an edge
        // must clip.
        canvas.DrawPaint(paint);
    }

    private void DrawMotif(SKCanvas canvas, GameLook game, SKRect area)
    {
        // Grows with the motif: at a width of 284 the shadow falls 17 pixels lower and is blurred
        // by 10.
        using var shadow = SKImageFilter.CreateDropShadow(0, area.Width * 0.06f, area.Width * 0.035f, area.Width * 0.035f, new SKColor(12, 3, 32, 140));
        using var paint = new SKPaint { ImageFilter = shadow };
        // The filter belongs to the layer and works on the whole motif at Restore. Put on the
        // single shapes, it would let the parts of a motif cast shadows on each other.
        canvas.SaveLayer(paint);
        canvas.Draw(Motif(game.Motif), area);
        canvas.Restore();
    }

    private static void DrawRim(SKCanvas canvas, SKRect area, float radius, float width)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width * 0.6f, Color = Ink.WithAlpha(140) };
        // The dark line covers 0.4 to 1.0 widths inside the edge and the gold later hides it up to
        // 0.5, so a thin inner shadow remains. The radius shrinks by the same amount to keep the
        // corners parallel.
        area.Inflate(-width * 0.7f, -width * 0.7f);
        canvas.DrawRoundRect(area, radius - width * 0.7f, radius - width * 0.7f, paint);
        // Undoes the step inwards. The rectangle is a copy, so the caller's area does not change.
        area.Inflate(width * 0.7f, width * 0.7f);
        using var gold = SKShader.CreateLinearGradient(new SKPoint(area.Left + area.Width * 0.1f, area.Top), new SKPoint(area.Left + area.Width * 0.75f, area.Bottom),
            GoldWire, [0, 0.45f, 1], SKShaderTileMode.Clamp);
        paint.Shader = gold;
        // With a shader the colour counts only by its alpha: white takes back the 140 of the dark
        // line and makes the gold opaque.
        paint.Color = SKColors.White;
        paint.StrokeWidth = width;
        canvas.DrawRoundRect(area, radius, radius, paint);
    }

    /// <summary>Writes the name as large as it fits, centred in the area; every further line may be <paramref name="narrower"/>.</summary>
    private void DrawTitle(SKCanvas canvas, string title, SKRect area, float largest, int lines = 2, float narrower = 0)
    {
        // Measured at size 100, so that a line's fitting size is the free width divided by its own
        // width, times 100.
        using var font = new SKFont(_face, 100) { Edging = SKFontEdging.Antialias, Subpixel = true, Hinting = SKFontHinting.None };
        var space = 24f;
        float Width(string line) => line.Split(' ').Sum(word => font.MeasureText(word) + space) - space;
        // The smallest limit wins: in the round icon two lines may be 96 / 2 = 48 high, but 46 is
        // the largest asked for. The choice below takes off 8% per line, so 40 on one line (36.8)
        // beats 43 on two (36.12), but not 44 (36.96).
        float Size(string[] text) => Math.Min(largest, text.Select((line, i) => (area.Width - i * narrower) / Width(line) * 100).Append(area.Height / text.Length).Min());

        // One more line must make the name clearly larger.
        var best = Breaks(title.Replace('\'', '’').Split(' '), lines).MaxBy(text => Size(text) * (1 - 0.08f * text.Length))!;
        // Must be taken before font.Size and space change. Width uses both, so from then on it
        // gives real pixels, and Size would no longer be right.
        var size = Size(best);
        font.Size = size;
        space = size * 0.24f;
        using var paint = new SKPaint { IsAntialias = true };
        using var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, size * 0.16f);
        for (var i = 0; i < best.Length; i++)
        {
            var x = area.MidX - Width(best[i]) / 2;
            var y = area.MidY + size * (i - best.Length / 2f + 0.8f);
            // Word by word, so that the gaps are the same space that Width counted and not the
            // font's own.
            foreach (var word in best[i].Split(' '))
            {
                // Three layers: a blurred dark glow, a sharp dark copy a little lower as an edge,
                // and the light letters on top.
                paint.Color = Ink.WithAlpha(200);
                paint.MaskFilter = soft;
                canvas.DrawText(word, x, y + size * 0.06f, SKTextAlign.Left, font, paint);
                paint.MaskFilter = null;
                canvas.DrawText(word, x, y + size * 0.09f, SKTextAlign.Left, font, paint);
                paint.Color = SKColor.Parse("#FFF6E2");
                canvas.DrawText(word, x, y, SKTextAlign.Left, font, paint);
                x += font.MeasureText(word) + space;
            }
        }
    }

    /// <summary>All ways to lay the words on at most <paramref name="lines"/> lines.</summary>
    private static IEnumerable<string[]> Breaks(string[] words, int lines)
    {
        // The words keep their order. Three words on two lines give "a b c", then "a" and "b c",
        // then "a b" and "c"; the rest after each cut is broken again with one line fewer.
        yield return [string.Join(' ', words)];
        for (var cut = 1; cut < words.Length && lines > 1; cut++)
            foreach (var rest in Breaks(words[cut..], lines - 1))
                yield return [string.Join(' ', words[..cut]), .. rest];
    }

    private string Motif(string name)
    {
        // A name found in both folders means the one in slots. If neither has it, the path in
        // pieces comes back all the same, and reading it fails.
        var file = Path.Combine(_contentFolder, "slots", name + ".svg");
        return File.Exists(file) ? file : Path.Combine(_contentFolder, "pieces", name + ".svg");
    }

    private string Backdrop(GameLook game) => Path.Combine(_contentFolder, "backdrops", game.Backdrop + ".svg");

    private static SKRect Square(float x, float y, float size) => SKRect.Create(x - size / 2, y - size / 2, size, size);

    private static SKPath Shape(SKRect area, float radius)
    {
        // The path belongs to the caller, who disposes it.
        using var outline = new SKPathBuilder();
        outline.AddRoundRect(area, radius, radius);
        return outline.Detach();
    }

    private static (SKColor, SKColor, SKColor) Ground(string light, string middle, string dark) => (SKColor.Parse(light), SKColor.Parse(middle), SKColor.Parse(dark));

    internal static SKBitmap Paint(int width, int height, Action<SKCanvas> draw)
    {
        // The bitmap goes to the caller, who must dispose it; what the delegate leaves untouched
        // stays transparent.
        var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        draw(canvas);
        return bitmap;
    }

    internal static void Save(SKBitmap picture, string file)
    {
        // Any ending but a lower-case ".jpg" gives a PNG.
        using var bytes = picture.Encode(file.EndsWith(".jpg", StringComparison.Ordinal) ? SKEncodedImageFormat.Jpeg : SKEncodedImageFormat.Png, 92);
        OutputFile.Write(file, bytes.ToArray());
    }
}
