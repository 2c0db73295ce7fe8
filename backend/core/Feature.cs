using System.Text.Json.Nodes;
using Microsoft.Extensions.FileProviders;

namespace Backend.Core;

/// <summary>A part of the game that answers requests. Every class with this interface joins by itself.</summary>
public interface IFeature
{
    void Register(FeatureHost host);
}

/// <summary>What a feature works with, and where it says what it answers.</summary>
public sealed class FeatureHost
{
    private readonly Dictionary<Type, IFeature> _features;
    private readonly Action<TimeSpan, TimeSpan, Action> _schedule;
    private readonly List<Func<Call, RunningEvent?>> _events = [];

    internal FeatureHost(BackendOptions options, Database database, PushServer push, Action<TimeSpan, TimeSpan, Action> schedule)
    {
        (Options, Database, Push, _schedule) = (options, database, push, schedule);
        Players = new Players(database, options.Clock);
        Tokens = new Tokens(database, options.Clock);
        _features = typeof(IFeature).Assembly.GetTypes()
            .Where(type => type.IsClass && type.IsAssignableTo(typeof(IFeature)))
            .OrderBy(type => type.FullName, StringComparer.Ordinal)
            .ToDictionary(type => type, type => (IFeature)Activator.CreateInstance(type)!);
        foreach (var feature in _features.Values) feature.Register(this);
    }

    public BackendOptions Options { get; }
    public Database Database { get; }
    public Players Players { get; }
    public Tokens Tokens { get; }
    public PushServer Push { get; }

    /// <summary>Invented players for clubs, races and leagues.</summary>
    public Company Company { get; } = new();

    public DateTimeOffset Now => Options.Clock.GetUtcNow();

    /// <summary>When the present day began, the same for all players.</summary>
    public DateTimeOffset Today => new(Now.UtcDateTime.Date, TimeSpan.Zero);

    /// <summary>Adds to the remote settings that clients read at their start.</summary>
    public event Action<JsonObject>? WritingSettings;

    /// <summary>Adds to the answer of every heartbeat.</summary>
    public event Action<Call, JsonObject>? WritingHeartbeat;

    /// <summary>Names an event in every heartbeat for which the function gives one.</summary>
    public void RunEvent(Func<Call, RunningEvent?> find) => _events.Add(find);

    internal Dictionary<string, Endpoint> Endpoints { get; } = new(StringComparer.OrdinalIgnoreCase);
    internal List<(string Path, IFileProvider Files)> Folders { get; } = [];

    public T Feature<T>() where T : IFeature => (T)_features[typeof(T)];

    /// <summary>Answers a path for signed-in players. The answer's properties become the members of the JSON object.</summary>
    public void Answer(string path, Func<Call, object?> answer) => Endpoints.Add(path, new Endpoint(answer, NeedsPlayer: true));

    /// <summary>Answers a path for everybody; a valid session still tells who is asking.</summary>
    public void AnswerAnyone(string path, Func<Call, object?> answer) => Endpoints.Add(path, new Endpoint(answer, NeedsPlayer: false));

    /// <summary>Serves the files of a folder below a path.</summary>
    public void Serve(string path, string folder) =>
        Folders.Add((path, new PhysicalFileProvider(Directory.CreateDirectory(folder).FullName)));

    /// <summary>Does some work again and again by the backend's clock, each time in a transaction of its own.</summary>
    public void Every(TimeSpan interval, Action work) => _schedule(interval, interval, work);

    /// <summary>Does some work once, after a while, in a transaction of its own.</summary>
    public void After(TimeSpan delay, Action work) => _schedule(delay, Timeout.InfiniteTimeSpan, work);

    internal JsonObject Settings()
    {
        var settings = new JsonObject();
        WritingSettings?.Invoke(settings);
        return settings;
    }

    internal JsonObject Heartbeat(Call call)
    {
        var heartbeat = new JsonObject { ["events"] = new JsonArray([.. _events.Select(find => find(call)?.ToJson()).OfType<JsonNode>()]) };
        WritingHeartbeat?.Invoke(call, heartbeat);
        return heartbeat;
    }

    internal sealed record Endpoint(Func<Call, object?> Answer, bool NeedsPlayer);
}
