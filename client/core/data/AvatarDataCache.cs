using Source.Core.Data;
using Source.Network.Endpoints.User;

namespace Source.Data;

/// <summary>
/// Remembers how other players look, for the whole run of the program. Ids that are unknown are loaded together, and
/// nobody is asked for twice at the same time.
/// </summary>
public static class AvatarDataCache
{
    /// <summary>By player id; none when the backend knows nothing of him.</summary>
    private static readonly Dictionary<string, Avatar.AvatarData?> CachedAvatars = [];
    private static readonly HashSet<string> LoadingIDs = [], WantedSoon = [];
    private static readonly Dictionary<HashSet<string>, List<Action<Dictionary<string, Avatar.AvatarData?>>>> WaitingSetToAvatarCallbacks =
        new(HashSet<string>.CreateSetComparer());

    private static readonly WeakReference<App?> Asking = new(null);

    /// <summary>These players were loaded, also when that failed, or got other data.</summary>
    public static event Action<string[]>? AvatarDataChanged;

    /// <summary>Looks only into what is known.</summary>
    public static bool TryGet(string userId, out Avatar.AvatarData? avatarData) => CachedAvatars.TryGetValue(userId, out avatarData);

    /// <summary>Calls back once with all of them, at once when they are known. Those that cannot be had are none.</summary>
    public static void Load(IEnumerable<string?> userIDs, Action<Dictionary<string, Avatar.AvatarData?>>? onCached = null)
    {
        var ids = WithoutEmpty(userIDs);
        var missing = ids.Where(id => !CachedAvatars.ContainsKey(id)).ToArray();
        if (missing.Length == 0)
        {
            onCached.InvokeEach(Collect(ids));
            return;
        }
        Register(ids, onCached);
        _ = LoadAsync(missing);
    }

    /// <summary>The same, but asks the backend again also for those that are known.</summary>
    public static void Update(IEnumerable<string?> userIDs, Action<Dictionary<string, Avatar.AvatarData?>>? onCached = null)
    {
        var ids = WithoutEmpty(userIDs);
        if (ids.Count == 0)
        {
            onCached.InvokeEach([]);
            return;
        }
        Register(ids, onCached);
        _ = LoadAsync(ids);
    }

    /// <summary>An application object that was replaced finishes nothing that it began.</summary>
    private static void ForgetLostLoads()
    {
        if (Asking.TryGetTarget(out var asking) && asking == App.Instance) return;
        Asking.SetTarget(App.Instance);
        LoadingIDs.Clear();
        WantedSoon.Clear();
        WaitingSetToAvatarCallbacks.Clear();
    }

    /// <summary>Loads a player together with all others that are wanted in this frame; <see cref="AvatarDataChanged"/> tells when he is there.</summary>
    public static void LoadSoon(string userId)
    {
        ForgetLostLoads();
        if (userId == "" || CachedAvatars.ContainsKey(userId) || LoadingIDs.Contains(userId)) return;
        if (WantedSoon.Count == 0) MainThread.Post(LoadWanted);
        WantedSoon.Add(userId);
    }

    private static void LoadWanted()
    {
        var ids = WantedSoon.ToArray();
        WantedSoon.Clear();
        Load(ids);
    }

    /// <summary>Begins anew with other players; for tests.</summary>
    internal static void Forget() => CachedAvatars.Clear();

    /// <summary>Takes what was learned elsewhere.</summary>
    public static void AddOrReplace(string id, Avatar.AvatarData? data)
    {
        Cache(id, data);
        AvatarDataChanged.InvokeEach([id]);
    }

    /// <summary>The player himself has another name, picture or clothes: what is known of him follows, wherever it is shown.</summary>
    internal static void Follow(UserData user)
    {
        if (!CachedAvatars.TryGetValue(user.Id, out var known)) return;
        var picture = Avatar.FullAddress(user.Avatar);
        if (known != null && known.Name == user.UserName && (known.AvatarUrl ?? "") == picture
            && known.Level == user.Level && known.Cosmetics.SequenceEqual(user.EquippedCosmetics)) return;
        AddOrReplace(user.Id, new Avatar.AvatarData
        {
            Id = user.Id, Name = user.UserName, AvatarUrl = picture, Level = user.Level, Cosmetics = user.EquippedCosmetics, League = known?.League ?? new Avatar.League(),
        });
    }

    private static HashSet<string> WithoutEmpty(IEnumerable<string?> ids) => [.. ids.OfType<string>().Where(id => id != "")];

    private static void Register(HashSet<string> ids, Action<Dictionary<string, Avatar.AvatarData?>>? onCached)
    {
        ForgetLostLoads();
        if (onCached == null) return;
        if (!WaitingSetToAvatarCallbacks.TryGetValue(ids, out var callbacks)) WaitingSetToAvatarCallbacks[ids] = callbacks = [];
        callbacks.Add(onCached);
    }

    private static async Task LoadAsync(IEnumerable<string> userIDs)
    {
        var ids = userIDs.Where(LoadingIDs.Add).ToArray();
        // The loads that are under way will call back.
        if (ids.Length == 0) return;
        try
        {
            if (await new GetAvatarDataRequest(ids).RequestAsync() is { } answer)
                foreach (var id in ids) Cache(id, Read(answer.AvatarData?.GetValueOrDefault(id)));
            else Log.Error($"GetAvatarDataRequest() failed ({ids.Length} users).");
        }
        catch (Exception e)
        {
            Log.Error(e);
        }
        // First of all, or a listener that tries again would wait for ever.
        LoadingIDs.ExceptWith(ids);
        AvatarDataChanged.InvokeEach(ids);
        CallBack();
    }

    private static Avatar.AvatarData? Read(GetAvatarDataResponse.UserDetails? details) => details == null ? null : new Avatar.AvatarData
    {
        Id = details.ID,
        Name = details.Name,
        Cosmetics = details.Cosmetics ?? [],
        League = details.League ?? new Avatar.League(),
        AvatarUrl = details.AvatarUrl,
        Level = details.Level,
    };

    private static void Cache(string id, Avatar.AvatarData? data)
    {
        data?.AvatarUrl = Avatar.FullAddress(data.AvatarUrl);
        CachedAvatars[id] = data;
    }

    /// <summary>Calls whoever waits for nobody any more. After a failed load he gets none for the missing ones rather than no word at all.</summary>
    private static void CallBack()
    {
        foreach (var ids in WaitingSetToAvatarCallbacks.Keys.Where(ids => !ids.Overlaps(LoadingIDs)).ToArray())
        {
            if (!WaitingSetToAvatarCallbacks.Remove(ids, out var callbacks)) continue;
            var found = Collect(ids);
            foreach (var callback in callbacks) callback.InvokeEach(found);
        }
    }

    private static Dictionary<string, Avatar.AvatarData?> Collect(HashSet<string> ids) => ids.ToDictionary(id => id, CachedAvatars.GetValueOrDefault);
}
