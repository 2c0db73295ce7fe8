/*
 * Runs the side panel that switches between a start view, the map, a stop's tasks and a
 * milestone's reward. Activate subscribes to Feature and shows its present state; each change then
 * goes through OnDataChanged, which sets up the map or falls back to the start view. SetMap loads
 * a map's bundle and Build places it, after which a tap on a stop reaches SetCurrentNode. That
 * chooses the view, and the ActiveView setter fills it from _currentNode, so the node has to be
 * set before the view.
 */
using Source.AssetManagement.DLC;
using Source.Features.JackpotJourney.Components;
using Source.Features.JackpotJourney.Network.Request;
using static Source.Features.JackpotJourney.Feature.Enums;
using TaskCard = Source.Features.JackpotJourney.Components.Task;

namespace Source.Features.JackpotJourney.Teasers;

/// <summary>The panel beside a running game: the map with its stops, and for each stop its tasks or its reward.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    /// <summary>
    /// Ids of the delayed actions, by which the clock and the return to the map can be cancelled
    /// separately.
    /// </summary>
    private const string Timer = "time", Back = "back";

    /// <summary>Seconds in which the player sees that a stop is done.</summary>
    private const double BeforeSailingOn = 1.5;

    public enum View { Unset, StartView, MapView, TaskView, MilestoneView }

    public Image? bgImg;
    public SceneObject? mapTimer, startView, mapView, taskView, rewardView, mapHolder;

    public LocalizedText? startText;

    /// <summary>The map is wider than the panel.</summary>
    public ScrollView? mapScroll;
    public SkinableImage? videoIcon;
    public RemoteImage? gameIcon;
    public SkinableText? gameName;
    public SceneObject? startButton;
    public TaskCard[] tasks = [];
    public SkinableText? chipsAmount;

    private Map? _currentMap;
    private Feature.NodeData? _currentNode;
    private List<Feature.NodeData> _nodeDatas = [];
    private View _activeView;
    /// <summary>
    /// _mapName is the map the journey is on, and _loadingMap the one whose bundle is being
    /// fetched. _currentMap may lag behind both until Build has run.
    /// </summary>
    private string? _mapName, _loadingMap;

    /// <summary>
    /// False for a stop whose game is the one already being played, so no start button is offered
    /// there.
    /// </summary>
    private bool IsGameToStart => _currentNode is { Type: NodeType.Game, TasksFinished: false } node && node.Game != App.Instance.Scenes.PlayScene?.Game;

    public View ActiveView
    {
        get => _activeView;
        set
        {
            // Setting the same view again refreshes nothing, which is why FollowNode calls
            // ShowNode itself.
            if (_activeView == value) return;
            _activeView = value;
            foreach (var (view, name) in new[] { (startView, View.StartView), (mapView, View.MapView), (taskView, View.TaskView), (rewardView, View.MilestoneView) })
                view!.SetActive(name == value);
            if (value == View.TaskView)
            {
                // ShowNode needs a _currentNode.
                ShowNode();
                foreach (var card in tasks) card.Animator?.Tween?.Restart();
            }
            else if (value == View.MilestoneView) chipsAmount!.Value = _currentNode?.FirstReward?.AmountText ?? "";
            else if (value == View.MapView) ShowWhereThePlayerIs(Map.SailTime);
        }
    }

    public override void Activate()
    {
        base.Activate();
        var journey = Feature.Instance;
        journey.KeepInformed(this, OnDataChanged);
        // Comes before the search below, because setting up a new map clears the chosen stop.
        OnDataChanged(journey);
        // Who plays for a task wants to see that one.
        var game = App.Instance.Scenes.PlayScene?.Game;
        if (journey.Status == JourneyStatus.Running && journey.Nodes.Find(node => node.status == NodeStatus.Running && game != null && node.Game == game) is { } node)
            SetCurrentNode(node);
    }

    public void OnDataChanged(Feature journeyData)
    {
        // Stops the clock of the previous state; SetUpMap starts it again only for a running
        // journey.
        this.ClearDelayedActionWithId(Timer);
        mapTimer!.SetActive(false);
        if (journeyData.IsUnderWay) SetUpMap(journeyData);
        else
        {
            // Forgets the map and its name, so that a later journey on the same map is built anew.
            if (_currentMap != null) _currentMap.SceneObject.Destroy();
            (_currentMap, _currentNode, _mapName) = (null, null, null);
            startText!.TranslationSlug = journeyData.Status == JourneyStatus.Failed ? "jackpotjourney.panel_late" : "jackpotjourney.panel";
            ActiveView = View.StartView;
        }
    }

    private void SetUpMap(Feature journey)
    {
        if (journey.CurrentMap is not { } map) return;
        _nodeDatas = journey.Nodes;
        if (_mapName != map)
        {
            // What was chosen lies on another map.
            (_mapName, _currentNode) = (map, null);
            ActiveView = View.MapView;
        }
        // The same map only gets its new stops; loading it again would cost time and lose the
        // scroll position.
        if (_currentMap?.MapName == map) _currentMap.NodeDatas = _nodeDatas;
        else SetMap(map);
        // Ticks at once and then every second, until the id is cleared.
        if (journey.Status == JourneyStatus.Running) this.DelayActionWithId(Timer, ShowTime, 1, loops: -1, instant: true);
        // The new data may hold other objects for the same stops, so the chosen one is looked up
        // again by its index.
        if (_currentNode != null && _nodeDatas.Find(node => node.index == _currentNode.index) is { } now) FollowNode(now);
        if (ActiveView is View.Unset or View.StartView) ActiveView = View.MapView;
    }

    private void ShowTime()
    {
        var left = Feature.Instance.TimeLeft;
        // The clock disappears when no time is left. The text is searched among inactive objects
        // too, because the clock may be hidden.
        mapTimer!.SetActive(left > TimeSpan.Zero);
        mapTimer.GetComponentInChildren<SkinableText>(includeInactive: true)!.Value = left.Formatted(true, true);
    }

    /// <summary>With the last star of a stop the ship sails on, and the player sees where to.</summary>
    private void FollowNode(Feature.NodeData now)
    {
        // Compares the old with the new state, so it has to come before _currentNode is replaced.
        // Running to Finished counts as an end; Finished to Finished doesn't, and the panel stays.
        bool hasEnded = now.status == NodeStatus.Finished && _currentNode!.status != NodeStatus.Finished;
        _currentNode = now;
        if (ActiveView != View.TaskView) return;
        ShowNode();
        if (hasEnded) this.DelayActionWithId(Back, () => ActiveView = View.MapView, BeforeSailingOn);
    }

    private async void SetMap(string mapName)
    {
        // Data can change several times while the bundle loads; one request per map is enough.
        if (_loadingMap == mapName) return;
        _loadingMap = mapName;
        var bundle = await DLCManager.GetAssetBundleAsync("jackpotjourney/" + mapName);
        // If another map was asked for during the wait, this result is out of date and only its
        // bundle is released.
        if (this.IsAlive() && _loadingMap == mapName)
        {
            _loadingMap = null;
            if (bundle != null) Build(mapName, bundle);
        }
        if (bundle != null) DLCManager.ReleaseBundle(bundle);
    }

    private void Build(string mapName, AssetBundle bundle)
    {
        bgImg!.Sprite = bundle.LoadAsset<Sprite>("bg");
        bgImg.SetNativeSize();
        bgImg.SetAlpha(0);
        bgImg.FadeTo(1, 0.5);
        // Removes the previous map before the new one is copied into the same holder.
        mapHolder!.DestroyChildren();
        if (bundle.LoadAsset<SceneObject>("map_prefab")?.Copy(mapHolder) is not { } layout) return;
        layout.Name = mapName;
        _currentMap = layout.GetComponentInChildren<Map>(includeInactive: true)!;
        (_currentMap.MapName, _currentMap.NodeDatas) = (mapName, _nodeDatas);
        _currentMap.OnNodeSelected += NodeSelected;
        // Zero seconds: a freshly built map jumps to the stop, whereas a return to the map view
        // glides there in Map.SailTime.
        ShowWhereThePlayerIs(0);
    }

    private void ShowWhereThePlayerIs(double seconds)
    {
        // The panel may just be on its way in.
        if (_currentMap?.CurrentNode is { } node) this.DelayActionByFrame(() => mapScroll!.ScrollToChild(node.Box, seconds));
    }

    // ---- a stop

    private void NodeSelected(int nodeIndex)
    {
        if (_nodeDatas.Find(node => node.index == nodeIndex) is { } node) SetCurrentNode(node);
    }

    private async void SetCurrentNode(Feature.NodeData node)
    {
        // Set before the request, so that the answer can be compared with it: if the player has
        // chosen another stop meanwhile, the late tasks are dropped.
        _currentNode = node;
        // A return to the map planned for the previous stop must not take the player away from
        // this one.
        this.ClearDelayedActionWithId(Back);
        if (node.Type == NodeType.RewardMilestone) ActiveView = View.MilestoneView;
        else if (node.Type == NodeType.RewardFinal) App.Instance.Scenes.ShowPopupScene(Feature.Treasure);
        else if (node.HasTasks && await new GetNodeTasksRequest(node.index, tellsErrors: true).RequestAsync() is { Tasks: { } found }
            && this.IsAlive() && _currentNode?.index == node.index)
        {
            foreach (var (i, card) in tasks.Index())
            {
                // With three cards and two tasks, the third card is hidden and gets null as its
                // data.
                card.SceneObject.SetActive(i < found.Count);
                card.ParentNode = node.index;
                card.TaskData = found.ElementAtOrDefault(i);
            }
            ActiveView = View.TaskView;
        }
    }

    private void ShowNode()
    {
        var node = _currentNode!;
        bool isVideo = node.Type == NodeType.Video;
        videoIcon!.SceneObject.SetActive(isVideo);
        gameIcon!.SceneObject.SetActive(!isVideo);
        if (!isVideo) _ = gameIcon.LoadUrl(node.Game?.RoundThumbnailUrl);
        gameName!.Value = node.Game?.Name ?? "";
        startButton!.SetActive(IsGameToStart);
    }

    // ---- what the player taps

    public void SwitchToView(string view)
    {
        // Case doesn't matter, so "mapview" opens MapView; a text that is no view changes nothing.
        if (Enum.TryParse(view, ignoreCase: true, out View found)) ActiveView = found;
    }

    public void OpenMapSelection() => Feature.Instance.ShowMapSelection(null);
    public void OpenHelpPopup() => App.Instance.Scenes.ShowPopupScene(Feature.Help);

    public void StartTask()
    {
        if (_currentNode?.Type == NodeType.Video) Log.Error("Video Tasks not yet implemented!");
        else if (IsGameToStart) Feature.Instance.Play(_currentNode!.Game);
    }

    /// <summary>
    /// False if no stop is chosen; otherwise the result is that of Feature.CollectNode.
    /// </summary>
    public async Task<bool> CollectMilestoneReward() => _currentNode is { } node && await Feature.CollectNode(node.index, chipsAmount!.Transform);
}
