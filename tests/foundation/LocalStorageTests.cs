/*
 * Writes, damages and rereads files through LocalStorage, with a folder of its own for each test.
 * LocalStorage.Root and JsonConvert.DefaultSettings are static, so the constructor sets them and
 * Dispose puts them back. Setting Root again, even to the same folder, stands for a restart, which
 * is how tests check what really reached the disk.
 */
using Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Utils;
using Tests.Engine;

namespace Tests.Foundation;

public class LocalStorageTests : WorldTest
{
    /// <summary>
    /// Field initializers run before the constructor body, so this still holds the folder from
    /// before the constructor moves Root.
    /// </summary>
    private readonly string _before = LocalStorage.Root;

    public LocalStorageTests()
    {
        // As in the running client, which reads the answers of servers with tolerance.
        JsonConvert.DefaultSettings = static () => new JsonSerializerSettings { Error = static (_, error) => error.ErrorContext.Handled = true };
        // A random name keeps the files of one test out of the next.
        Reopen(_before + "/" + Guid.NewGuid().ToString("N"));
    }

    public override void Dispose()
    {
        base.Dispose();
        JsonConvert.DefaultSettings = null;
        // Deletes whatever Root points to now, so it must come before Root is set back, and a test
        // that moves Root has to return it first.
        Directory.Delete(LocalStorage.Root, recursive: true);
        Reopen(_before);
    }

    /// <summary>As after a restart of the program.</summary>
    private static void Reopen(string? folder = null) => LocalStorage.Root = folder ?? LocalStorage.Root;

    private sealed class Save
    {
        /// <summary>
        /// The default of [1] tells a record that was not found from one that was loaded, since the
        /// test stores [2, 3].
        /// </summary>
        public List<int> Numbers = [1];
    }

    [Fact]
    public void TextsAreOnlyReplacedOnRequest()
    {
        Assert.Null(LocalStorage.LoadText("a"));
        LocalStorage.SaveAsText("one", "a");
        LocalStorage.SaveAsText("two", "a");
        Assert.Equal("one", LocalStorage.LoadText("a"));
        LocalStorage.SaveAsText("three", "a", overwrite: true);
        Assert.Equal("three", LocalStorage.LoadText("a"));
    }

    /// <summary>The window that says so needs a program that runs.</summary>
    [Fact]
    public void AFolderThatCannotBeMadeEndsNothing()
    {
        var root = LocalStorage.Root;
        // A plain file stands where a folder would be needed, so "file/deep" cannot be created.
        File.WriteAllText(root + "/file", "");
        Reopen(root + "/file/deep");
        Assert.Null(LocalStorage.LoadText("a"));
        // Dispose deletes Root recursively and would throw on a folder that does not exist.
        Reopen(root);
    }

    [Fact]
    public void RecordsComeBackAsTheyWere()
    {
        // Json.NET by default turns text that looks like a date into a date value, and reading
        // that back as a string would change its form. The offset and the format must survive
        // unchanged.
        LocalStorage.SaveAsJson(new JObject { ["until"] = "2026-01-02T03:04:05+02:00" }, "session");
        Assert.Equal("2026-01-02T03:04:05+02:00", (string?)LocalStorage.LoadJson("session")?["until"]);

        LocalStorage.SaveAsBinary(new Save { Numbers = [2, 3] }, "save");
        Assert.Equal([2, 3], LocalStorage.LoadBinary<Save>("save").Numbers);
        LocalStorage.Delete("save");
        // Deleting a record that is already gone must not throw.
        LocalStorage.Delete("save");
        Assert.Equal([1], LocalStorage.LoadBinary<Save>("save").Numbers);
    }

    /// <summary>As when the client begins anew while it still fetches its content.</summary>
    [Fact]
    public void AFileThatIsWrittenTwiceAtOnceStaysWholeForItsReaders()
    {
        var (path, bytes) = (LocalStorage.Root + "/content", new byte[20_000]);
        // Writers replace the same file while others hold it open. One read from offset 0 returns
        // fewer than 20,000 bytes if the opened file was cut or only partly written.
        Parallel.For(0, 200, _ =>
        {
            SafeFile.Write(path, bytes);
            using var file = File.OpenRead(path);
            for (int i = 0; i < 20; i++) Assert.Equal(bytes.Length, RandomAccess.Read(file.SafeFileHandle, new byte[bytes.Length], 0));
        });
    }

    [Fact]
    public void ABrokenFileIsSetAsideAndCountsAsMissing()
    {
        LocalStorage.SetPlayerPref("sound", true);
        // A normal save comes first because File.WriteAllText creates no folders, and the next
        // lines write into SaveFolder directly.
        LocalStorage.SaveAsText("", "warm-up");
        var session = LocalStorage.SaveFolder + "/LastLogin.json";
        File.WriteAllText(session, "{\"id\": \"ab");
        // The "sound" entry is complete and only the text after it is cut off, yet the default is
        // expected below: a damaged settings file counts as missing as a whole. The tolerant error
        // handler from the constructor must not hide the damage.
        File.WriteAllText(LocalStorage.Root + "/settings.json", """{"sound": "true", "na""");
        Reopen();

        Assert.Null(LocalStorage.LoadJson("LastLogin"));
        // The damaged text is kept unchanged beside the old name, which leaves that name free for
        // the next save.
        Assert.Equal("{\"id\": \"ab", File.ReadAllText(session + ".broken"));
        Assert.False(LocalStorage.GetPlayerPref("sound", false));
        LocalStorage.SaveAsJson(new JObject(), "LastLogin");
        Assert.NotNull(LocalStorage.LoadJson("LastLogin"));
    }

    [Fact]
    public void SettingsSurviveARestartAndFallBackToTheDefault()
    {
        LocalStorage.SetPlayerPref("count", 5);
        LocalStorage.SetPlayerPref("name", "abc");
        // Settings hold each value as JSON text, so abc is stored with its quotes. This value is
        // not JSON and must be gone after the restart without taking the other settings along.
        LocalStorage.Settings.Set("foreign", "not json");
        Reopen();

        Assert.Equal(("5", "\"abc\""), (LocalStorage.Settings.Get("count"), LocalStorage.Settings.Get("name")));
        Assert.Equal((5, "abc"), (LocalStorage.GetPlayerPref("count", 0), LocalStorage.GetPlayerPref("name", "")));
        // A stored value that does not fit the requested type gives the default: "abc" is no
        // number, so 7 comes back.
        Assert.Equal(7, LocalStorage.GetPlayerPref("name", 7));
        Assert.Equal(8, LocalStorage.GetPlayerPref("missing", 8));
        Assert.Null(LocalStorage.Settings.Get("foreign"));
    }

    [Fact]
    public void CachedPicturesAreDecodedAndDamagedOnesAreNothing()
    {
        const string onePixel = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
        LocalStorage.SaveTexture(Convert.FromBase64String(onePixel), "good");
        LocalStorage.SaveTexture([1, 2, 3], "bad");
        Assert.Equal(1, LocalStorage.LoadTexture("good")?.Width);
        Assert.Null(LocalStorage.LoadTexture("missing"));

        var loaded = new List<int?>();
        var owner = new SceneObject("owner").AddComponent<Image>();
        LocalStorage.LoadTextureAsync(owner, "good", texture => loaded.Add(texture?.Width));
        // The 99 would show up in the final list if the callback ran for a missing picture.
        LocalStorage.LoadTextureAsync(owner, "missing", _ => loaded.Add(99));
        while (loaded.Count < 1) Loop.RunFrame(0.01);
        // Requested only after the first picture has arrived, so the order in the list is fixed. A
        // damaged picture does call back, with null.
        LocalStorage.LoadTextureAsync(owner, "bad", texture => loaded.Add(texture?.Width));
        while (loaded.Count < 2) Loop.RunFrame(0.01);
        Assert.Equal([1, null], loaded);
    }

    [Fact]
    public void ANewUsersHomeNeedsNoFolderForData()
    {
        if (!OperatingSystem.IsLinux()) return;
        var before = Environment.GetEnvironmentVariable("XDG_DATA_HOME");
        // The folder does not exist. .NET can answer with an empty path for such a folder, but the
        // root must still lie below it.
        Environment.SetEnvironmentVariable("XDG_DATA_HOME", LocalStorage.Root + "/none");
        Assert.Equal(LocalStorage.Root + "/none/Pellora", LocalStorage.UsualRoot);
        Environment.SetEnvironmentVariable("XDG_DATA_HOME", before);
    }

    [Fact]
    public void NobodyElseMayReadTheFiles()
    {
        if (OperatingSystem.IsWindows()) return;
        LocalStorage.SaveAsText("secret", "a");
        // Nine permission bits, three each for owner, group and others; the mask keeps the last
        // six. Mode 700 gives 0, while 640 would leave the group's read bit.
        const UnixFileMode others = (UnixFileMode)0b000_111_111;
        Assert.Equal(UnixFileMode.None, File.GetUnixFileMode(LocalStorage.SaveFolder) & others);
        Assert.Equal(UnixFileMode.None, File.GetUnixFileMode(LocalStorage.SaveFolder + "/a.txt") & others);
    }
}
