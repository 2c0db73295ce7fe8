using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Events.MegaFlashWin.Network;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.MegaFlashWin;

/// <summary>A storm brings games that are closed at other times. Jokers open them, for a day, for a week or all at once.</summary>
public sealed class Event() : BaseEvent<Event>("mega-flash-win")
{
    public const string BuyLayerPath = "megaflashwin/scenes/BuyLayer";
    private const string ParserKey = "_user_mega-flash-win", EndOfUnlock = "end of an unlock";

    /// <summary>By the games' slugs.</summary>
    public Dictionary<string, FlashWinSlotBuyOptions> AvailableSlots { get; private set; } = [];
    public Dictionary<string, UnlockedSlot>? UnlockedSlots { get; private set; }
    public EventStatus Status { get; private set; }
    public DateTime ExpireDate { get; private set; }

    /// <summary>For all games together.</summary>
    public int BundleJokerPrice { get; private set; }

    public List<Game> AvailableGames => Find(AvailableSlots.Keys);
    public List<Game> UnlockedGames => Find(UnlockedSlots?.Keys ?? Enumerable.Empty<string>());

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == "mega-flash-win";

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable);
        App.Instance.Socket.AddParser(ParserKey, new SocketParser());
        Learn(Load);
    }

    /// <summary>The lobby shows the games as soon as their prices are known.</summary>
    private static async Task<bool> Load()
    {
        if (await new GetRequest().RequestAsync() == null) return false;
        RebuildLobby();
        return true;
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Socket.RemoveParser(ParserKey);
        SetDirty();
        // At this moment the event still counts as running.
        this.DelayActionByFrame(RebuildLobby);
    }

    private static void RebuildLobby()
    {
        if (App.Instance.Scenes.AreBaseScenesLoaded) App.Instance.Scenes.LobbyScene?.RebuildGameList();
    }

    public void SetData(GetResponse.Root responseData)
    {
        Status = responseData.Status;
        ExpireDate = UnixTime.ToDateTime(responseData.Expired);
        BundleJokerPrice = responseData.BundleCosts?.Joker ?? 0;
        AvailableSlots = responseData.AvailableSlots ?? [];
        UnlockedSlots = [];
        foreach (var slot in responseData.UnlockedSlots ?? []) UnlockedSlots[slot.Slug] = slot;
        FollowUnlocks();
    }

    /// <summary>Locks come back when the time of their games is over.</summary>
    private void FollowUnlocks()
    {
        SetDirty();
        var ends = UnlockedSlots!.Values.Select(slot => slot.Expired - App.Instance.Data.ServerTime).Where(left => left > TimeSpan.Zero).ToList();
        if (ends.Count > 0) this.DelayActionWithId(EndOfUnlock, FollowUnlocks, ends.Min().TotalSeconds + 1);
    }

    // ---- its games

    public FlashWinSlotBuyOptions? GetSlotBuyOptions(Game game) => AvailableSlots.GetValueOrDefault(game.Slug);

    public bool IsGameUnlocked(Game game) => UnlockedSlots?.GetValueOrDefault(game.Slug)?.Expired > App.Instance.Data.ServerTime;

    public static void OpenBuyLayer(Game game) => App.Instance.Scenes.ShowPopupScene(BuyLayerPath, new SceneParameter("game", game));

    private static List<Game> Find(IEnumerable<string> slugs) => [.. slugs.Select(slug => slug.ToGame()).OfType<Game>().Where(game => game.IsValid)];

    /// <summary>The backend tells of these games in its answers; what it pushes besides is for others.</summary>
    private sealed class SocketParser : IMessageParser
    {
        public void ParseMessage(JObject data) { }
    }
}
