namespace Source.Events.Competition2Shared.Components;

/// <summary>Where a race is seen: everybody in it has a figure here, which runs along the way that lies in the template.</summary>
/// <param name="race">Its name in the log.</param>
public abstract class Track<T>(string race, string logTag) : Component where T : Runner
{
    /// <summary>Shown while the player rides: what the leaderboard covers at any other time would not come back.</summary>
    public SceneObject? leaderBoardButton;

    private readonly List<T> _faceless = [];
    private Service? _service;

    /// <summary>The first one first.</summary>
    public List<T> Racers { get; } = [];
    public T? UserRacer { get; private set; }

    protected Route Path => field ??= SceneObject.GetComponentInChildren<Route>(includeInactive: true)!;

    /// <summary>Shows who rides now, and whoever comes later.</summary>
    public virtual void Initialize(Service service)
    {
        _service = service;
        ClearRace();
        service.NewPlayerAdded = OnSpawnPlayer;
        foreach (var player in service.Players.Values) OnSpawnPlayer(player);
    }

    public virtual void ClearRace()
    {
        foreach (var racer in Racers) racer.SceneObject.Destroy();
        Racers.Clear();
        _faceless.Clear();
        UserRacer = null;
        leaderBoardButton?.SetActive(false);
    }

    public void OnSpawnPlayer(Player player)
    {
        // A start that had to wait names everybody once more.
        if (Racers.Find(racer => racer.Player.UserId == player.UserId) is { } known) Remove(known);
        var racer = Spawn(player);
        racer.Initialize(player, Path);
        Racers.Add(racer);
        Log.Print("new racer added:" + player.UserId, logTag);
        if (player.IsUser)
        {
            UserRacer = racer;
            leaderBoardButton?.SetActive(true);
        }
        _faceless.Add(racer);
    }

    private void Remove(T racer)
    {
        Racers.Remove(racer);
        _faceless.Remove(racer);
        if (racer == UserRacer) UserRacer = null;
        racer.SceneObject.Destroy();
    }

    protected abstract T Spawn(Player player);

    protected override void OnFrame()
    {
        if (Racers.Count == 0) return;
        if (_faceless.Count > 0) LoadAvatars();
        Racers.Sort(static (one, other) => other.Order.CompareTo(one.Order));
        for (int i = 0; i < Racers.Count; i++)
        {
            Racers[i].SetPlace(i + 1);
            Racers[i].Move((float)Time.Delta);
        }
        UpdateRace();
    }

    /// <summary>All have moved.</summary>
    protected abstract void UpdateRace();

    /// <summary>All who came in one frame together.</summary>
    private void LoadAvatars()
    {
        T[] racers = [.. _faceless];
        _faceless.Clear();
        AvatarDataCache.Load(racers.Select(racer => racer.Player.UserId), looks =>
        {
            foreach (var racer in racers.Where(racer => racer.IsAlive()))
                if (looks.GetValueOrDefault(racer.Player.UserId) is { } look) racer.SetAvatarData(look);
                else Log.Error($"Avatar for {racer.Player.UserId} couldn't be loaded! ({race})", logTag);
        });
    }

    protected override void OnDestroy() => _service?.NewPlayerAdded = null;
}
