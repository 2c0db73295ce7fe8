/*
 * Builds the road once from the first answer that has one, then plays the token's way over the
 * levels gained. Load sends the request, and OnGetDataReceived works out the levels and calls
 * CreateRoadmap, which fills _itemList with an island or a stone for each level. CreatePlayer
 * follows a step later, as it needs the stands in place, and starts the hops if the player has
 * risen. From then on OnLateFrame hides what is out of view, and a repeating check shows the
 * button that leads back to the token.
 */
using System.Numerics;

namespace Source.Features.LevelRoadmap.Components;

/// <summary>The road from level 1 to the last milestone. The token hops along the levels that the player has gained since he was last here.</summary>
public sealed class RoadmapList : Component
{
    private const string LastLevelKey = "RoadmapLastLevelShown";
    private const double HopTime = 0.5, ScrollTime = 1;
    private const float HopHeight = 40;

    public MilestoneItem? milestonePrefab;
    public DotItem? dotPrefab;
    public Player? playerPrefab;
    public ScrollView? scrollRect;

    /// <summary>Brings the token back into view.</summary>
    public DefaultButton? toPlayerBtn;
    public Jukebox? jukebox;

    /// <summary>Stand in for the road while nothing is known of it.</summary>
    public SceneObject? loader, failed;

    private readonly Dictionary<int, RoadStop> _itemList = [];
    private Player? _player;
    private Box? _playerRect;
    private int _lastLevelShown, _userLevel;
    private Camera? _layerCamera;
    /// <summary>
    /// NaN equals nothing, so the first comparison in OnLateFrame fails and the first pass is sure
    /// to run.
    /// </summary>
    private float _seenAt = float.NaN;

    private static LevelRoadmapDataController? Data => Feature.Instance.DataController;

    public Camera? LayerCamera => _layerCamera ??= SceneObject.GetComponentInParent<SceneController>()?.Camera;

    protected override void OnCreate()
    {
        Log.Print("[RoadmapList] created", "roadmap");
        toPlayerBtn?.SceneObject.SetActive(false);
        // Whether something is known already or not: the fresh answer builds the road.
        if (Data is { } data) data.GetDataReceived += OnGetDataReceived;
    }

    protected override void OnDestroy()
    {
        if (Feature.Instance?.DataController is { } data) data.GetDataReceived -= OnGetDataReceived;
    }

    public async void Load()
    {
        loader?.SetActive(true);
        failed?.SetActive(false);
        // Success needs nothing here, since the event has already built the road. The road may
        // have been closed during the wait, hence the last check.
        if (Data == null || await Data.RequestGet() || !this.IsAlive()) return;
        loader?.SetActive(false);
        failed?.SetActive(true);
    }

    public void OnGetDataReceived()
    {
        Log.Print("[RoadmapList] OnGetDataReceived", "roadmap");
        if (!Data!.IsRoadmapActive()) return;
        // Taken off before building, because a second answer would add the same levels again and
        // Add throws on a known key. An answer without a road returns above and leaves the handler
        // waiting.
        Data.GetDataReceived -= OnGetDataReceived;
        loader?.SetActive(false);
        // The token stops at the last milestone: with the last at 50, a player of level 63 stands
        // on 50.
        _userLevel = Math.Min(Data.LastMilestoneLevel(), App.Instance.Data.User.Level);
        // Without a stored level the token starts where it belongs and does not hop. A stored 60
        // with _userLevel 50 becomes 50. The inner Max keeps the upper bound at 1 or more, as
        // Clamp throws when it lies below the lower one.
        _lastLevelShown = Math.Clamp(LocalStorage.GetPlayerPref(LastLevelKey, _userLevel), 1, Math.Max(1, _userLevel));
        // Stored before the hops play, so leaving halfway does not bring them again next time.
        LocalStorage.SetPlayerPref(LastLevelKey, _userLevel);
        CreateRoadmap();
    }

    public void CreateRoadmap()
    {
        Log.Print("[RoadmapList] CreateRoadmap", "roadmap");
        int last = Data!.LastMilestoneLevel();
        for (int level = 1; level <= last; level++)
        {
            RoadStop item;
            if (Data.Milestones!.GetValueOrDefault(level)?.Items is [{ } feature, ..])
            {
                var milestone = milestonePrefab!.Copy(scrollRect!.Content!.SceneObject);
                // Comes before Activate below, which reads the item to choose the button.
                milestone.SetData(feature);
                item = milestone;
            }
            else item = dotPrefab!.Copy(scrollRect!.Content!.SceneObject);
            _itemList.Add(level, item);
            item.Level = level;
            // With 5 shown last and the player at 8, stones 1 to 5 are lit now; 6 to 8 stay dark
            // until the token lands on them.
            item.Activate(level <= _lastLevelShown);
            if (level > _lastLevelShown && level <= _userLevel) (item as DotItem)?.Prepare();
        }
        this.DelayActionNextFixedUpdate(CreatePlayer);
        this.DelayAction(UpdateToPlayerBtn, 0.5, loops: -1, instant: true);
    }

    // ---- the token

    private Vector3 StandOf(int level) => new(scrollRect!.Content!.ToLocal(Flat(_itemList[level].stand!.Position)), 0);

    private static Vector2 Flat(Vector3 place) => new(place.X, place.Y);

    public void CreatePlayer()
    {
        Log.Print("[RoadmapList] CreatePlayer", "roadmap");
        // An empty road has no stand for the token.
        if (!_itemList.ContainsKey(_lastLevelShown)) return;
        _player = playerPrefab!.Copy(scrollRect!.Content!.SceneObject);
        _playerRect = _player.Box;
        _playerRect.LocalPosition = StandOf(_lastLevelShown);
        MinimizeItem(_lastLevelShown);
        if (_lastLevelShown < _userLevel) this.DelayAction(StartMovePlayer, 0.5);
        this.DelayActionNextFixedUpdate(ScrollToPlayerPositionInstant);
    }

    public void StartMovePlayer() => MovePlayer(_lastLevelShown, _userLevel);

    public void MovePlayer(int fromIndex, int toIndex)
    {
        Log.Print("[RoadmapList] MovePlayer", "roadmap");
        // From 5 to 8 the hops to 6, 7 and 8 start after 0, 0.5 and 1, and the scroll below takes
        // 1.5, so view and token arrive together.
        for (int level = fromIndex + 1; level <= toIndex; level++) Hop(level, (level - fromIndex - 1) * HopTime);
        ScrollToCurrentItem((float)((toIndex - fromIndex) * HopTime));
    }

    private void Hop(int level, double delay)
    {
        // Filled when the hop starts, not when it is planned, so the stands are measured at that
        // moment; the step function reads the same two variables.
        Vector3 start = default, goal = default;
        Tween.Count(0f, 1f, HopTime, part => _playerRect!.LocalPosition = new Vector3(float.Lerp(start.X, goal.X, part), HeightAt(part, start.Y, goal.Y), 0))
            .SetEase(Ease.Linear).SetUnscaled().SetDelay(delay)
            .OnStart(() =>
            {
                (start, goal) = (StandOf(level - 1), StandOf(level));
                jukebox?.PlayTrack("hop");
                UnminimizeItem(level - 1);
                MinimizeItem(level);
            })
            .OnComplete(() =>
            {
                // The landing may come after the road has been closed.
                if (!this.IsAlive()) return;
                _itemList[level].Activate(true);
                jukebox?.PlayTrack(_itemList[level] is MilestoneItem ? "island" : "stone");
            });
    }

    /// <summary>Up to above the higher of both places, and down again.</summary>
    private static float HeightAt(float part, float from, float to)
    {
        // From 0 to 20 the top is 60. At part 0.5 the first half has just reached 60 and the
        // second starts there, so the curve has no jump.
        float top = Math.Max(from, to) + HopHeight;
        return part < 0.5f ? float.Lerp(from, top, Ease.OutQuad.At(part * 2)) : float.Lerp(top, to, Ease.InQuad.At(part * 2 - 1));
    }

    /// <summary>
    /// A stone or an unknown level gives null here, and nothing happens.
    /// </summary>
    public void MinimizeItem(int index) => (_itemList.GetValueOrDefault(index) as MilestoneItem)?.Minimize();
    public void UnminimizeItem(int index) => (_itemList.GetValueOrDefault(index) as MilestoneItem)?.Unminimize();

    // ---- the view

    protected override void OnLateFrame()
    {
        // Runs through the items only when the content has moved since the last pass, so a resting
        // road costs one comparison a frame.
        if (_itemList.Count == 0 || scrollRect!.Content!.AnchoredPosition.X == _seenAt) return;
        _seenAt = scrollRect.Content.AnchoredPosition.X;
        // In the road's own space nothing moves, so that the many that are far away need no place in the world.
        float middle = scrollRect.Content.ToLocal(Flat(scrollRect.Transform.Position)).X, view = scrollRect.Box.Size.X;
        foreach (var item in _itemList.Values)
            item.body!.SetActive(Math.Abs(item.Transform.LocalPosition.X - middle) < (view + item.Box.Size.X) / 2);
    }

    public void UpdateToPlayerBtn()
    {
        // Until CreatePlayer has run there is no token to lead back to, and the button stays
        // hidden as OnCreate left it.
        if (_playerRect != null && LayerCamera is { } camera) toPlayerBtn?.SceneObject.SetActive(!_playerRect.IsFullyVisibleFrom(camera));
    }

    public void ScrollToPlayerPosition() => scrollRect!.ScrollToChild(_playerRect, ScrollTime);
    public void ScrollToPlayerPositionInstant() => scrollRect!.ScrollToChild(_playerRect, 0);
    public void ScrollToItem(int index) => scrollRect!.ScrollToChild(_itemList.GetValueOrDefault(index)?.Box, ScrollTime);
    public void ScrollToLastShownItem() => ScrollToItem(_lastLevelShown);
    public void ScrollToCurrentItem(float scrollTime) => scrollRect!.ScrollToChild(_itemList.GetValueOrDefault(_userLevel)?.Box, scrollTime, Ease.Linear);
}
