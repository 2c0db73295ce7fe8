namespace Engine;

public enum LoadStatus { Loading, Succeeded, Failed, Unloaded }

/// <summary>Something that a sample gives to the screen's controller.</summary>
/// <param name="Type">What the value is; none for a text and what looks like a number.</param>
public sealed record SampleParameter(string Name, string Value, string? Type);

/// <summary>A scene on its way in. It is read in the background and built between two frames.</summary>
public sealed class SceneLoad
{
    private readonly string? _sample;
    private Action<SceneLoad>? _completed;
    private Blueprint? _blueprint;

    private SceneLoad(string address, string? sample) => (Address, _sample) = (address, sample);

    public string Address { get; }
    public LoadStatus Status { get; private set; }
    public bool IsDone => Status != LoadStatus.Loading;

    /// <summary>Empty until the load succeeded; its roots can be listed while its create hooks run.</summary>
    public Scene? Scene { get; private set; }
    public Exception? Exception { get; private set; }

    /// <summary>Raised once, after success or failure. Who comes late is told in the next frame.</summary>
    public event Action<SceneLoad> Completed
    {
        add
        {
            if (IsDone) MainThread.Post(() => value(this));
            else _completed += value;
        }
        remove => _completed -= value;
    }

    /// <summary>Values for the screen's controller, when the scene was opened with a sample.</summary>
    public IEnumerable<SampleParameter> Parameters => _sample == null ? [] : SceneFiles.ReadParameters(Address, _sample);

    /// <summary>Loads a scene beside those that are there.</summary>
    /// <param name="activate">False: the scene stays empty until <see cref="Activate"/> is called.</param>
    /// <param name="ready">Something to wait for first, like the download of the scene's content.</param>
    /// <param name="sample">The sample data that fills it.</param>
    public static SceneLoad Start(string address, bool activate = true, Task? ready = null, string? sample = null)
    {
        var load = new SceneLoad(address, sample);
        _ = load.Run(activate, ready);
        return load;
    }

    /// <summary>Builds the objects of a scene that was loaded without them.</summary>
    public void Activate()
    {
        if (_blueprint is not { } blueprint || Scene is not { IsLoaded: true } scene) return;
        _blueprint = null;
        blueprint.Fill(scene);
    }

    /// <summary>Takes the scene away, or stops it on its way in.</summary>
    public void Unload()
    {
        if (Status == LoadStatus.Failed) return;
        Status = LoadStatus.Unloaded;
        Scene?.Unload();
    }

    private async Task Run(bool activate, Task? ready)
    {
        try
        {
            if (ready != null) await ready;
            // Never inside the caller's own step, even when the reading is done that fast.
            _blueprint = await SceneFiles.GetReadyAsync(Address, _sample).ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.ForceYielding);
            if (Status == LoadStatus.Unloaded) return;
            Scene = Scene.Open(Address[(Address.LastIndexOf('/') + 1)..]);
            if (activate) Activate();
            if (Status == LoadStatus.Loading) Status = LoadStatus.Succeeded;
        }
        catch (Exception e)
        {
            Scene?.Unload();
            (Status, Exception) = (LoadStatus.Failed, e);
        }
        var completed = _completed;
        _completed = null;
        foreach (var listener in Delegate.EnumerateInvocationList(completed))
        {
            try
            {
                listener(this);
            }
            catch (Exception e)
            {
                LogConsole.Error(e, Address);
            }
        }
    }
}
