using System.Globalization;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Backend.Core;

/// <summary>Everything a backend can be started with; the defaults suit a client that brings its own.</summary>
public sealed record BackendOptions
{
    /// <summary>Among <see cref="Events"/> this names every one.</summary>
    public const string AllEvents = "all";

    public string Address { get; init; } = "127.0.0.1";

    /// <summary>0 takes any free port; <see cref="LocalBackend.Address"/> tells which.</summary>
    public int Port { get; init; }

    /// <summary>Bound and open, in place of address and port: clients may call on it before the backend is ready, and wait.</summary>
    public Socket? Socket { get; init; }

    /// <summary>Names by which clients call the backend, besides numbers, "localhost" and the machine's own name.</summary>
    public IReadOnlyList<string> HostNames { get; init; } = [];

    /// <summary>Where players, avatars and mails are kept.</summary>
    public required string DataFolder { get; init; }

    internal string StoreFolder => Path.Combine(DataFolder, "store");

    /// <summary>The built content that clients download; without one only the API answers.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>Beyond the catalogue's own games, copies of them fill up the list.</summary>
    public int GameCount { get; init; } = 60;

    /// <summary>How long a day lasts for everything daily; a short one lets a developer see tomorrow.</summary>
    public TimeSpan Day
    {
        get;
        init => field = value > TimeSpan.Zero ? value : throw new ArgumentOutOfRangeException(nameof(value), "A day takes some time.");
    } = TimeSpan.FromDays(1);

    /// <summary>Events that run now, whatever the timetable says.</summary>
    public IReadOnlyList<string> Events { get; init; } = [];

    /// <summary>Without their turns only <see cref="Events"/> run, so nothing else pays.</summary>
    public bool EventsTakeTurns { get; init; } = true;

    /// <summary>Features and events open level by level; without it everybody has them all.</summary>
    public bool OpensByLevel { get; init; } = true;

    /// <summary>New players begin at this level.</summary>
    public int FirstLevel { get; init; } = 1;

    /// <summary>Older clients are told of this one, and whether they may go on without it.</summary>
    public (Version Version, bool MustHave)? Newest { get; init; }

    /// <summary>Features besides the backend's own: samples, tests.</summary>
    public IReadOnlyList<IFeature> Features { get; init; } = [];

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>Draws a whole number from 0 up to, but not including, its argument: every stroke of luck goes through here.</summary>
    public Func<int, int> Draw { get; init; } = RandomNumberGenerator.GetInt32;

    public IReadOnlyList<Fault> Faults { get; init; } = [];

    /// <summary>Gets the path of each request as it arrives; <see cref="Log"/> tells how it ended.</summary>
    public Action<string>? Arrived { get; init; }

    /// <summary>Gets one line for each request: path, status and time, never what was sent.</summary>
    public Action<string>? Log { get; init; }

    /// <summary>Gets what should never happen.</summary>
    public Action<string> LogFailure { get; init; } = Console.Error.WriteLine;

    /// <summary>Reads "24h", "3m" or "90s".</summary>
    public static TimeSpan ReadTime(string text) =>
        text.Length > 1 && double.TryParse(text[..^1], NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var number) && number is > 0 and < 10_000
            ? text[^1] switch
            {
                'h' => TimeSpan.FromHours(number),
                'm' => TimeSpan.FromMinutes(number),
                's' => TimeSpan.FromSeconds(number),
                _ => throw Unreadable(text),
            }
            : throw Unreadable(text);

    /// <summary>Reads "1.2.0", or "1.2.0!" for one that every client must have.</summary>
    public static (Version Version, bool MustHave) ReadVersion(string text) =>
        Version.TryParse(text.TrimEnd('!'), out var version) && version is { Build: >= 0, Revision: < 0 }
            ? (version, text.EndsWith('!'))
            : throw new FormatException($"\"{text}\" is no version like 1.2.0.");

    private static FormatException Unreadable(string text) => new($"\"{text}\" is no time like 24h, 3m or 90s.");
}
