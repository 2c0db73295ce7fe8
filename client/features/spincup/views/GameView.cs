/*
 * Keeps one row per player, each sitting in a holder that stands for a place. Refresh compares the
 * rows with the service's players: if these have changed everything is rebuilt, otherwise Align
 * moves just the rows whose place is new. Holders are ordered by place, but entries are not, so a
 * row's holder is found through its player's Place. The clock runs beside this, once a second.
 */
using System.Numerics;
using Source.Components.SwitchView;
using Source.Events.Competition2Shared;
using Source.Events.SpinCup.Views.Components;

namespace Source.Events.SpinCup.Views;

/// <summary>The ranking of the running round, and its clock.</summary>
public sealed class GameView : SwitchViewController
{
    private const float LowHolderHeight = 50;
    private const double GlideTime = 0.5, LastSeconds = 5;

    public SkinableText? countDown;

    /// <summary>Turns once in a minute.</summary>
    public Transform? hand;

    /// <summary>Its content holds a place for each player.</summary>
    public ScrollView? scrollRect;
    public SceneObject? listHolder;

    /// <summary>For the player himself, and for the others: the first three places have rows of their own.</summary>
    public UserEntry? entryPlayerFirst, entryPlayerSecond, entryPlayerThird, entryPlayerLow, entryFirst, entrySecond, entryThird, entryLow;

    private readonly List<SceneObject> _holders = [];
    private List<UserEntry> _entries = [];
    private Service? _service;

    public void Activate(Service service)
    {
        // Stored before activating, because OnEnable does nothing without a service.
        _service = service;
        Activate(false);
    }

    protected override void OnEnable()
    {
        if (_service == null) return;
        Refresh();
        this.DelayAction(ShowTime, 1, loops: -1, instant: true);
    }

    /// <summary>
    /// With the rows gone, the next Refresh finds the counts unequal and builds them anew.
    /// </summary>
    protected override void OnDisable() => Clear();

    private void ShowTime()
    {
        if (_service!.FixedRoundEndTime is not { } end) return;
        // Measured against the server's time and held at zero once the round is over.
        var left = end - App.Instance.Data.ServerTime;
        if (left < TimeSpan.Zero) left = TimeSpan.Zero;
        countDown?.Value = left.Formatted(true, true);
        // Six degrees for each second: 15 seconds left put the hand at 90. Seconds runs from 0 to
        // 59, so whole minutes drop out.
        hand?.LocalRotation = new Vector3(0, 0, 6 * left.Seconds);
        // Sounds on each tick of the last five seconds, but not at zero.
        if (left.TotalSeconds is > 0 and <= LastSeconds) Play("spincup/sounds/last_seconds");
    }

    private static void Play(string sound) => _ = Jukebox.PlayOneShot(sound);

    // ---- the rows

    public void Refresh()
    {
        foreach (var entry in _entries) entry.UpdateLabels();
        var players = _service!.Players;
        // A start that had to wait names everybody once more.
        bool isSame = players.Count == _entries.Count && _entries.TrueForAll(entry => players.GetValueOrDefault(entry.Player.UserId) == entry.Player);
        if (!isSame) Rebuild();
        Align(!isSame);
    }

    private void Clear()
    {
        foreach (var holder in _holders) holder.Destroy();
        _holders.Clear();
        _entries.Clear();
    }

    private void Rebuild()
    {
        Clear();
        Player[] players = [.. _service!.Players.Values];
        for (int i = 0; i < players.Length; i++)
        {
            var holder = listHolder!.Copy(scrollRect!.Content!.SceneObject);
            holder.SetActive(true);
            // Holders 0 to 2 keep their height for the first three places; from the fourth on they
            // are low, like the rows they take.
            if (i > 2) holder.Box.SetSize(1, LowHolderHeight);
            _holders.Add(holder);
        }
        _entries = [.. players.Select(player => Create(player, HolderOf(player)))];
        AvatarDataCache.Load(players.Select(player => player.UserId), looks =>
        {
            foreach (var player in players)
                if (looks.GetValueOrDefault(player.UserId) is not { } look) Log.Error($"Avatar for {player.UserId} couldn't be loaded! (Spin Cup)", Event.LogTag);
                else
                {
                    player.Avatar = look;
                    // The looks may arrive after the rows were replaced or cleared, so the row is
                    // sought among the present ones and may be missing.
                    _entries.Find(entry => entry.Player == player)?.ShowAvatar();
                }
        });
    }

    /// <summary>Whoever stands beyond the list shares its end.</summary>
    private SceneObject HolderOf(Player player) => _holders[Math.Min(player.Place, _holders.Count) - 1];

    private UserEntry TemplateFor(Player player) => (player.IsUser, player.Place) switch
    {
        (true, 1) => entryPlayerFirst!,
        (true, 2) => entryPlayerSecond!,
        (true, 3) => entryPlayerThird!,
        (true, _) => entryPlayerLow!,
        (_, 1) => entryFirst!,
        (_, 2) => entrySecond!,
        (_, 3) => entryThird!,
        _ => entryLow!,
    };

    private UserEntry Create(Player player, SceneObject holder)
    {
        var template = TemplateFor(player);
        var entry = template.Copy(holder);
        // The template's name stays with the row, so that Align can tell when a new place calls
        // for another template.
        entry.Initialize(player, template.SceneObject.Name);
        return entry;
    }

    private void Align(bool reset)
    {
        for (int i = 0; i < _entries.Count; i++)
        {
            var (entry, player) = (_entries[i], _entries[i].Player);
            if (!reset && entry.LastPlace == player.Place) continue;
            // A smaller number is a better place: from 4 to 2 is up. LastPlace must still hold the
            // old place here, and a rebuild makes no sound.
            if (player.IsUser && !reset) Play(player.Place < entry.LastPlace ? "spincup/sounds/place_up" : "spincup/sounds/place_down");
            // Going from 5 to 4 keeps the row, from 4 to 3 replaces it. The new row starts in the
            // old one's holder and moves on from there like any other.
            if (entry.EntryName != TemplateFor(player).SceneObject.Name)
            {
                _entries[i] = Create(player, entry.SceneObject.Parent!);
                entry.SceneObject.Destroy();
                entry = _entries[i];
            }
            entry.LastPlace = player.Place;
            // Place 1 means holder 0. With 10 holders, place 12 ends up in the last, index 9.
            entry.SceneObject.SetParent(HolderOf(player));
            entry.Box.MoveTo(Vector2.Zero, GlideTime);
            // The holder is looked up again a frame later, so the list scrolls to the place the
            // player has by then.
            if (player.IsUser) this.DelayActionByFrame(() => scrollRect!.ScrollToChild(HolderOf(player).Box));
        }
    }
}
