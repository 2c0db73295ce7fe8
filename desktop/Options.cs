/*
 * Turns the command line and three environment variables into one immutable record, by which the
 * program chooses between the game and a single screen. Read begins with the environment's values
 * and then replaces the record with a changed copy for each option. So the command line wins over
 * the environment and a later option over an earlier one, while events and faults add up. The
 * helpers below check single values and throw a FormatException whose text the player sees above
 * Help. Rules between options are checked only after the last word.
 */
using System.Globalization;
using Backend.Core;

namespace Desktop;

/// <summary>What the command line and the environment ask for.</summary>
public sealed record Options
{
    public const string Help = """
        pellora [pellora://…]        starts the game, or turns to the one that runs; a link, after all options, leads to a game or a screen
          --size 1280x720            size of the window or picture
          --server <address>         plays on this backend instead of one of its own (or set PELLORA_SERVER)
          --data <folder>            where the player's data is kept (or set PELLORA_DATA)
          --old-app <folder>         takes over the player of an earlier app from its files, once (or set PELLORA_OLD_APP)
          --games <number>           how many games the own backend offers
          --day 3m                   how long a day lasts at the own backend; 24h if nothing is said
          --event <name>             runs this event now, whatever the own backend's timetable says; for several say it again
          --level 12                 new guests of the own backend begin at this level; with a new --data folder you are one
          --newest 1.2.0             the own backend tells of a newer version; with "1.2.0!" it must be fetched
          --skin lagoon              wears another skin; also with --screen
          --language de              the device's language, for new guests and --screen; "long" is English with 40 % more letters
          --fault "<path> <what>"    lets the own backend misbehave; see docs/backend.md

          --screen <address>         shows one screen instead of the game
            --sample <name>          fills it with this sample data
            --picture <file.png>     saves it as a picture; needs no display
        """;

    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;

    /// <summary>The size was asked for: where the window was the last time does not count.</summary>
    public bool HasSize { get; init; }
    /// <summary>
    /// Ends with exactly one slash when set, because ReadAddress sees to it.
    /// </summary>
    public Uri? Server { get; init; }
    public string? Data { get; init; }

    /// <summary>Where an earlier app kept its files.</summary>
    public string? OldApp { get; init; }
    public int? Games { get; init; }
    public TimeSpan Day { get; init; } = TimeSpan.FromDays(1);
    public IReadOnlyList<string> Events { get; init; } = [];
    public int Level { get; init; } = 1;
    public (Version Version, bool MustHave)? Newest { get; init; }

    /// <summary>Address of the settings that name the skin.</summary>
    public string SkinSettings { get; init; } = "app/skin";
    public IReadOnlyList<Fault> Faults { get; init; } = [];

    /// <summary>The device's own if nothing is said.</summary>
    public string? Language { get; init; }
    /// <summary>
    /// Null means the whole game; Sample and Picture can only be set together with this.
    /// </summary>
    public string? Screen { get; init; }
    public string? Sample { get; init; }
    public string? Picture { get; init; }
    public bool WantsHelp { get; init; }

    /// <summary>A link that the player tapped somewhere, as the system hands it over.</summary>
    public string Link { get; init; } = "";

    /// <exception cref="FormatException">The command line makes no sense; the message tells the player why.</exception>
    public static Options Read(string[] args)
    {
        // An unset variable gives null, the same as an option that was not given.
        var options = new Options { Data = Environment.GetEnvironmentVariable("PELLORA_DATA"), OldApp = Environment.GetEnvironmentVariable("PELLORA_OLD_APP") };
        // An empty variable counts as unset; any other text must pass the same check as --server.
        if (Environment.GetEnvironmentVariable("PELLORA_SERVER") is { Length: > 0 } server) options = options with { Server = ReadAddress(server) };
        // An option and its value leave the same queue, so the loop meets a value as an option's
        // name only if nothing took it.
        var words = new Queue<string>(args);
        while (words.TryDequeue(out var name))
        {
            // Runs only in the arm that is chosen, so --help takes no word after it. The next word
            // is taken as it stands; if there is none, the message names the option.
            string Value() => words.TryDequeue(out var value) ? value : throw new FormatException($"{name} needs a value.");
            options = name switch
            {
                "--help" or "-h" => options with { WantsHelp = true },
                "--size" => WithSize(options, Value()),
                "--server" => options with { Server = ReadAddress(Value()) },
                "--data" => options with { Data = Value() },
                "--old-app" => options with { OldApp = Value() },
                "--games" => options with { Games = ReadNumber(Value(), 100_000) },
                "--day" => options with { Day = BackendOptions.ReadTime(Value()) },
                "--newest" => options with { Newest = BackendOptions.ReadVersion(Value()) },
                "--level" => options with { Level = ReadNumber(Value(), Levels.Last) },
                "--event" => options with { Events = [.. options.Events, Value()] },
                "--skin" => options with { SkinSettings = "app/skin-" + Value() },
                "--language" => WithLanguage(options, Value()),
                "--fault" => options with { Faults = [.. options.Faults, Fault.Parse(Value())] },
                "--screen" => options with { Screen = Value() },
                "--sample" => options with { Sample = Value() },
                "--picture" => options with { Picture = Value() },
                _ when name.StartsWith(LinkScheme.Name + "://", StringComparison.OrdinalIgnoreCase) => options with { Link = name },
                _ => throw new FormatException($"'{name}' is not an option."),
            };
            // A quotation mark in a link may have ended it early: what follows is written by who made the link, not by the player.
            if (options.Link != "") break;
        }
        // Either option alone makes the ?? expression non-null. The check waits for the end of the
        // loop because --sample may stand before --screen.
        if (options.Screen == null && (options.Sample ?? options.Picture) != null) throw new FormatException("--sample and --picture belong to --screen.");
        // Looks at the words and not at options.Server, which the environment may have filled: a
        // server set there does not stop a single screen.
        if (options.Screen != null && args.Contains("--server")) throw new FormatException("A single screen asks no server: --server belongs to the whole game.");
        return options;
    }

    private static Uri ReadAddress(string text) => Uri.TryCreate(text.TrimEnd('/') + "/", UriKind.Absolute, out var address) && address.Scheme is "http" or "https"
        ? address
        : throw new FormatException($"'{text}' is not an address like https://api.example.com.");

    /// <summary>
    /// "long" is no language code: the device is set to English, and an added fault stretches the
    /// English texts that the own backend delivers.
    /// </summary>
    private static Options WithLanguage(Options options, string code) => code == LongTexts.Name
        ? options with { Language = "en", Faults = [.. options.Faults, LongTexts.Instead] }
        : options with { Language = code };

    /// <summary>
    /// Exactly two parts must come out: "1280x720" gives 1280 and 720, while "1280" and "1x2x3" are
    /// refused here and "1280x" by ReadNumber, for its empty height.
    /// </summary>
    private static Options WithSize(Options options, string text) => text.Split('x') is [var width, var height]
        ? options with { Width = ReadNumber(width, 16384), Height = ReadNumber(height, 16384), HasSize = true }
        : throw new FormatException($"'{text}' is not a size like 1280x720.");

    /// <summary>
    /// NumberStyles.None admits digits only, so "+5", "-5", " 5" and "1,000" fail. A number too
    /// large for an int makes TryParse return false and ends in the same message as 0 or one above
    /// the largest.
    /// </summary>
    private static int ReadNumber(string text, int largest) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int number) && number > 0 && number <= largest
            ? number
            : throw new FormatException($"'{text}' is not a number from 1 to {largest}.");
}
