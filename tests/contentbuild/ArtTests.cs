/*
 * Checks that the art and sounds of the content fit what uses them: icons, portraits and motifs
 * exist, screens do not enlarge pictures, sounds keep within limits, and mistakes in the settings
 * are reported. Most tests read the repository's real content, while the one about mistakes writes
 * a small set of its own. PictureBook.Read adds what it finds wrong to the list it is given, so a
 * test must look at that list.
 */
using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Backend.Core;
using ContentBuild.Art;
using ContentBuild.Sounds;
using Source.Utils;

namespace Tests.ContentBuild;

public sealed class ArtTests : IDisposable
{
    private static readonly string Content = Repository.Content;

    /// <summary>
    /// xUnit makes a new instance for each test case, so each has its own folder, and Dispose
    /// removes it.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-art-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Every_icon_that_texts_use_is_drawn()
    {
        var problems = new List<string>();
        var pictures = PictureBook.Read(Content, problems);
        Assert.Empty(problems);

        // Reflection finds the icons that are properties, so a new one is checked without a change
        // here. Those made by methods with arguments must be listed by hand.
        var tags = typeof(TextIcons).GetProperties(BindingFlags.Public | BindingFlags.Static).Select(icon => (string)icon.GetValue(null)!)
            .Concat(Enumerable.Range(1, 8).Select(TextIcons.GetLoyaltySymbol))
            .Append(TextIcons.Chip("pellora")).Append(TextIcons.Chip("lagoon"));
        foreach (var tag in tags)
        {
            var names = Regex.Match(tag, "<sprite=\"(.*?)\" name=\"(.*?)\"");
            Assert.Contains(pictures, picture => picture.Address == names.Groups[1].Value && picture.Sprite == names.Groups[2].Value);
        }
    }

    [Fact]
    public void Every_invented_player_has_his_picture()
    {
        var drawn = Portraits.Plan(Content, _folder).Select(file => Path.GetFileName(file.Path));
        // What Except leaves are invented players without a drawing. Only file names are compared,
        // not folders.
        Assert.Empty(new Company().All.Select(who => Path.GetFileName(who.Picture)).Except(drawn));
    }

    [Fact]
    public void No_screen_blurs_a_picture_by_enlarging_it()
    {
        // Takes whole pictures only, without sprite or skin; ToDictionary would fail on two with
        // the same address.
        var pictures = PictureBook.Read(Content, []).Where(picture => picture is { Sprite: "", Skin: "" }).ToDictionary(picture => picture.Address);
        // A size has one number for both sides or two for width and height, which box[0] and
        // box[^1] cover alike. The smaller ratio counts, with a fifth allowed: a picture of 100 x
        // 80 in a box of 240 x 80 gives 2.4 and 1, and passes.
        var enlarged = (
            from file in Directory.EnumerateFiles(Content, "*.xml", SearchOption.AllDirectories)
            from element in XDocument.Load(file).Descendants()
            let size = (string?)element.Attribute("size")
            // Borders keep their size, and light has no edges.
            where size != null && !size.StartsWith('{') && (string?)element.Attribute("mode") != "sliced"
            let picture = pictures.GetValueOrDefault((string?)element.Attribute("sprite") ?? "")
            where picture != null && !picture.Address.StartsWith("effects/")
            let box = size.Split(' ').Select(side => float.Parse(side, CultureInfo.InvariantCulture)).ToArray()
            where Math.Min(box[0] / picture.Size.Width, box[^1] / picture.Size.Height) > 1.2f
            select $"{file}: {picture.Address} is {picture.Size.Width} x {picture.Size.Height} points, not {size}").ToList();
        Assert.True(enlarged.Count == 0, string.Join('\n', enlarged));
    }

    [Theory]
    [InlineData("<picture path='dot' cut='4' />", null)]
    [InlineData("<picture path='dott' cut='4' />", "pictures.xml(2): there is no picture \"dott\".")]
    [InlineData("<picture path='two' of='dot dash' />", "pictures.xml(2): there is no vector picture \"dash\".")]
    [InlineData("<picture path='dot' size='4pt' />", "pictures.xml(2): \"4pt\" is no number.")]
    [InlineData("<animation path='wave' puppet='nobody' />", "pictures.xml(2): there is no puppet \"nobody\".")]
    [InlineData("<folder path='more' of='nowhere' />", "pictures.xml(2): there is no folder \"nowhere\" with pictures.")]
    [InlineData("<pictur path='dot' />", "<pictur> is unknown")]
    [InlineData("<picture path='dot'>", "pictures.xml: ")]
    public void Mistakes_in_the_settings_are_reported_with_their_place(string line, string? expected)
    {
        // The dot is the only picture in the folder, so any other name in the cases is a mistake.
        File.WriteAllText(Path.Combine(_folder, "dot.svg"), "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 8 8'><path d='M0 0H8V8Z'/></svg>");
        // The tested line stands second in the file, hence the (2) in the expected messages.
        File.WriteAllText(Path.Combine(_folder, "pictures.xml"), $"<pictures>\n{line}\n</pictures>");
        var problems = new List<string>();
        PictureBook.Read(_folder, problems);
        // A mistake must give exactly one message; a second that merely follows from it would fail
        // Single.
        if (expected == null)
            Assert.Empty(problems);
        else
            Assert.Contains(expected, Assert.Single(problems));
    }

    [Fact]
    public void Every_game_has_a_motif_of_its_own_and_all_its_files()
    {
        var games = GameArt.ReadCatalogue(Path.Combine(Content, "games", "games.json"));
        // Equal counts mean that no two games share a motif.
        Assert.Equal(games.Count, games.Select(game => game.Motif).Distinct().Count());
        foreach (var game in games)
        {
            Assert.True(File.Exists(Path.Combine(Content, "backdrops", game.Backdrop + ".svg")), $"{game.Slug}: backdrop {game.Backdrop}");
            // A motif may lie in either of two folders, so it is missing only when both lack it.
            foreach (var motif in game.Companions.Append(game.Motif))
                Assert.True(File.Exists(Path.Combine(Content, "slots", motif + ".svg"))
                    || File.Exists(Path.Combine(Content, "pieces", motif + ".svg")), $"{game.Slug}: motif {motif}");
        }
    }

    [Fact]
    public void Sounds_are_audible_never_clip_and_end_in_silence()
    {
        // Sounds are made on several threads at once, so SoundBook.Play must not depend on shared
        // state that changes.
        Parallel.ForEach(SoundBook.Addresses, address =>
        {
            var track = SoundBook.Play(address);
            var peak = track.Left.Concat(track.Right).Max(Math.Abs);
            Assert.True(peak is > 0.15f and < 0.9f, $"{address} peaks at {peak:0.00}");
            // A loop may end loud, but its last sample must lead to its first.
            var end = address.Contains("/music/") ? Math.Abs(track.Right[^1] - track.Right[0]) : track.Left[^100..].Concat(track.Right[^100..]).Max(Math.Abs);
            // For sounds other than music, end is the loudest of the last hundred samples on both
            // sides, so a single silent sample at the close is not enough.
            Assert.True(end < 0.02, $"{address} ends with a click of {end:0.000}");
        });
    }

    /// <summary>A click is over before others begin, and a loop is heard to jump when a few samples are missing.</summary>
    [Theory]
    [InlineData("sounds/sfx/click_button")]
    [InlineData("symbols/music/spin")]
    public void Sounds_arrive_whole(string address)
    {
        var library = Directory.CreateTempSubdirectory().FullName;
        var clip = global::Engine.AudioClip.Decode(address, global::ContentBuild.SoundAsset.ReadAll(library).Single(sound => sound.Address == address).Read())!;
        Directory.Delete(library, true);
        var track = SoundBook.Play(address);
        // Equal lengths show that encoding and decoding neither cut nor padded the sound.
        Assert.Equal(track.Left.Length, clip.FrameCount);
        // Dividing by 32768 brings 16-bit samples to the scale of the track, and the peaks may
        // differ by 0.06. Each is widened to int first, as Math.Abs fails on the lowest 16-bit
        // value.
        Assert.Equal(track.Left.Concat(track.Right).Max(Math.Abs), clip.Samples.Max(sample => Math.Abs((int)sample)) / 32768.0, 0.06);
    }
}
