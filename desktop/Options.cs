using System.Globalization;

namespace Desktop;

/// <summary>What the command line asks for.</summary>
public sealed record Options
{
    public const string Help = """
        pellora                      starts the game
          --size 1280x720            size of the window or picture
          --screen <address>         shows one screen instead of the game
            --sample <name>          fills it with this sample data
            --picture <file.png>     saves it as a picture; needs no display
        """;

    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;
    public string? Screen { get; init; }
    public string? Sample { get; init; }
    public string? Picture { get; init; }
    public bool WantsHelp { get; init; }

    /// <summary>Nothing, with the reason, when the command line makes no sense.</summary>
    public static Options? Read(string[] args, out string error)
    {
        var options = new Options();
        error = "";
        for (int i = 0; i < args.Length; i++)
        {
            string name = args[i];
            if (name is "--help" or "-h") return options with { WantsHelp = true };
            if (name is not ("--size" or "--screen" or "--sample" or "--picture")) error = $"'{name}' is not an option.";
            else if (++i == args.Length) error = $"{name} needs a value.";
            else if (name == "--size" && !TrySize(args[i], ref options)) error = $"'{args[i]}' is not a size like 1280x720.";
            if (error != "") return null;
            options = name switch
            {
                "--screen" => options with { Screen = args[i] },
                "--sample" => options with { Sample = args[i] },
                "--picture" => options with { Picture = args[i] },
                _ => options,
            };
        }
        if (options.Screen == null && (options.Sample ?? options.Picture) != null) error = "--sample and --picture belong to --screen.";
        return error == "" ? options : null;
    }

    private static bool TrySize(string text, ref Options options)
    {
        var parts = text.Split('x');
        if (parts.Length != 2 || !int.TryParse(parts[0], NumberStyles.None, CultureInfo.InvariantCulture, out int width)
            || !int.TryParse(parts[1], NumberStyles.None, CultureInfo.InvariantCulture, out int height)
            || width is 0 or > 16384 || height is 0 or > 16384) return false;
        options = options with { Width = width, Height = height };
        return true;
    }
}
