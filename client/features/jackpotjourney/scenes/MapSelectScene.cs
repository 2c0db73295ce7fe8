/*
 * Lets the player pick a map and start, continue or buy a journey on it. Initialize takes a ready
 * list of maps or requests one; ShowMaps then loads the bundles and AddMap makes a button for each
 * usable map. SelectedMap is the shared state: its setter feeds the preview and shows the stops
 * only for the map that is under way. Taps and the arrow steps change it, and StartMap and the
 * buying methods act on it. News from Feature refreshes the question, the stops and the preview
 * while the scene is open.
 */
using Source.AssetManagement.DLC;
using Source.Core.L10n;
using Source.Features.JackpotJourney.Components;
using Source.Features.JackpotJourney.Network.Request;
using Source.Features.JackpotJourney.Network.Response;
using static Source.Features.JackpotJourney.Feature.Enums;
using static Source.Features.JackpotJourney.Network.Response.GetMapsResponse.Map;

namespace Source.Features.JackpotJourney.Scenes;

/// <summary>Where the next journey leads. The chosen map fills the window; the player's own one shows how far he is.</summary>
public sealed class MapSelectScene : SceneController
{
    /// <summary>
    /// Arrows appear only above this number of loaded bundles: 3 leave them as they are, 4 fade
    /// them in.
    /// </summary>
    private const int MapsInView = 3;

    public CanvasGroup? loader, chooseAmap;
    public LocalizedText? question;

    /// <summary>Says that no maps could be had.</summary>
    public SceneObject? failed;
    public MapSelectButton? buttonTemplate;
    public SceneObject? mapSelectionList, mapSelection;
    public MapPreview? mapPreview;

    /// <summary>Buys the chosen map for jokers.</summary>
    public DefaultButton? buyButton;
    public CanvasGroup[] scrollArrows = [];

    /// <summary>Where the stops of the player's journey lie.</summary>
    public SceneObject? mapHolder;

    private readonly List<MapSelectButton> _mapSelectButtons = [];
    private Map? _layout;

    public GetMapsResponse.Map? SelectedMap
    {
        get;
        private set
        {
            field = value;
            mapPreview!.Map = value;
            // Reads _layout, so the layout has to be set before the map is selected, as AddMap
            // does.
            mapHolder!.SetActive(value is { IsUnderWay: true } && _layout != null);
        }
    }

    public override void Initialize(SceneParameter parameter)
    {
        Feature.Instance.KeepInformed(this, OnJourneyChanged);
        Ask(Feature.Instance);
        // An opener that already holds the answer passes it in and saves the request.
        if (parameter.GetValueOrDefault("mapsList") is GetMapsResponse maps) ShowMaps(maps);
        else Load();
    }

    public void Load()
    {
        ShowLoading();
        new GetMapsRequest().Request(ShowMaps, _ => ShowFailure());
    }

    private void ShowLoading()
    {
        failed!.SetActive(false);
        chooseAmap!.Alpha = loader!.Alpha = 0;
        mapPreview!.SceneObject.SetActive(false);
        mapSelection!.SetActive(false);
        // The delay keeps the loader from flashing up when the maps are there at once.
        loader.FadeTo(1, 1).SetEase(Ease.InExpo).SetDelay(0.5);
    }

    private void ShowFailure()
    {
        if (!this.IsAlive()) return;
        HideLoader();
        failed!.SetActive(true);
    }

    private void HideLoader()
    {
        // The delayed fade-in may still be waiting and would bring the loader back after this
        // fade-out.
        Tween.KillAll(loader!);
        loader!.FadeTo(0, 1);
    }

    private async void ShowMaps(GetMapsResponse answer)
    {
        if (!this.IsAlive()) return;
        ShowLoading();
        // The list, and single entries in it, can be null. Filtering here lets the code below use
        // map and Slug without checks.
        var maps = (answer.Data?.Maps ?? []).FindAll(map => !string.IsNullOrEmpty(map?.Slug));
        // WhenAll keeps the order of the maps, on which the Zip below depends.
        var bundles = await System.Threading.Tasks.Task.WhenAll(maps.Select(map => DLCManager.GetAssetBundleAsync("jackpotjourney/" + map.Slug)));
        // Maps are as large as the window: the game would stop while it reads them.
        await System.Threading.Tasks.Task.Run(() =>
        {
            foreach (var bundle in bundles)
                foreach (var picture in (string[])["thumbnail", "map"]) bundle?.LoadAsset<Sprite>(picture);
        });
        // The player's own map comes first. One whose pictures can't be had stays away.
        foreach (var (map, bundle) in maps.Zip(bundles).OrderByDescending(pair => pair.First.Slug == Feature.Instance.CurrentMap))
        {
            // Sorting by a bool puts true last, so the descending order brings the current map to
            // the front; the sort is stable and leaves the others in the backend's order.
            if (bundle == null) continue;
            // The checks guard only AddMap. The loop itself runs on after the scene has closed, so
            // that the bundles fetched above are still released.
            if (this.IsAlive() && !IsClosing && map.Status != MapStatus.Blocked) AddMap(map, bundle);
            DLCManager.ReleaseBundle(bundle);
        }
        if (!this.IsAlive() || IsClosing) return;
        // Nothing was added: the list was empty, the bundles were missing or the maps were
        // blocked.
        if (SelectedMap == null)
        {
            ShowFailure();
            return;
        }
        if (bundles.Count(bundle => bundle != null) > MapsInView)
            foreach (var arrow in scrollArrows)
            {
                arrow.SceneObject.SetActive(true);
                arrow.FadeTo(1, 2);
            }
        HideLoader();
        chooseAmap!.FadeTo(1, 1);
        mapPreview!.SceneObject.SetActive(true);
        mapSelection!.SetActive(true);
        this.DelayAction(() => mapSelection.GetComponentInChildren<ScrollView>()!.ScrollToLeft(0.5, Ease.OutQuad), 0.5);
    }

    private void AddMap(GetMapsResponse.Map map, AssetBundle bundle)
    {
        map.Thumbnail = bundle.LoadAsset<Sprite>("thumbnail");
        map.Preview = bundle.LoadAsset<Sprite>("map");
        // Only the map under way gets its stops. Its layout is copied into mapHolder, and a bundle
        // without a usable prefab just leaves _layout as it was.
        if (map.IsUnderWay && bundle.LoadAsset<SceneObject>("map_prefab")?.Copy(mapHolder).GetComponentInChildren<Map>(includeInactive: true) is { } layout)
        {
            (_layout, layout.MapName, layout.NodeDatas) = (layout, map.Slug!, Feature.Instance.Nodes);
            layout.OnNodeSelected += GoToStop;
        }
        var button = buttonTemplate!.Copy(mapSelectionList);
        button.Map = map;
        button.OnMapSelected += MapSelected;
        _mapSelectButtons.Add(button);
        // The first map added becomes the selected one. The button has to be set before
        // SelectedMap is, or this test would be false for it as well.
        button.Selected = SelectedMap == null;
        SelectedMap ??= map;
    }

    /// <summary>A journey may begin or end while the player is looking.</summary>
    private void OnJourneyChanged(Feature journey)
    {
        Ask(journey);
        if (_layout != null && _layout.MapName == journey.CurrentMap) _layout.NodeDatas = journey.Nodes;
        // Assigning the value to itself runs the setter again, which renews the preview and the
        // visibility of the stops. In another display mode, such as buying, the preview is left
        // alone.
        if (mapPreview!.DisplayMode == MapPreview.Mode.PreviewMode) SelectedMap = SelectedMap;
    }

    /// <summary>When time runs out the stops vanish, and the player wants to know why.</summary>
    private void Ask(Feature journey) => question!.TranslationSlug = journey.Status == JourneyStatus.Failed ? "jackpotjourney.choose_late" : "jackpotjourney.choose";

    private void GoToStop(int index)
    {
        var journey = Feature.Instance;
        // Stops are found by their index field, not by their place in the list; an unknown index
        // is ignored.
        if (journey.Nodes.Find(node => node.index == index) is not { } stop) return;
        if (stop.Type == NodeType.Game) journey.Play(stop.Game);
        else if (stop.Type == NodeType.RewardMilestone) _ = Feature.CollectNode(index, Array.Find(_layout!.Nodes, node => node.nodeIndex == index)?.Transform);
        else if (stop.Type == NodeType.RewardFinal) App.Instance.Scenes.ShowPopupScene(Feature.Treasure);
    }

    private void MapSelected(GetMapsResponse.Map map)
    {
        // Clears the other buttons only. The chosen one has to be marked by whoever calls this, as
        // Step does.
        foreach (var button in _mapSelectButtons)
            if (button.Map!.Slug != map.Slug) button.Selected = false;
        SelectedMap = map;
    }

    public void Previous() => Step(-1);
    public void Next() => Step(1);

    private void Step(int by)
    {
        // With four buttons and the last one selected, 3 + 1 = 4 finds nothing and the step is
        // ignored; so is 0 - 1 = -1 at the left end.
        int next = _mapSelectButtons.FindIndex(button => button.Selected) + by;
        if (_mapSelectButtons.ElementAtOrDefault(next) is not { Map: { } map } button) return;
        button.Selected = true;
        MapSelected(map);
        mapSelection!.GetComponentInChildren<ScrollView>()!.ScrollToChild(button.Box, 0.3);
    }

    // ---- setting sail

    public void StartMap()
    {
        if (SelectedMap is not { } map) return;
        // The order matters. The player's own map is continued, any other asks first while a
        // journey runs, and only then does the price count: the first press on a map for sale
        // opens the buying mode, while a free map is activated at once.
        if (map.IsUnderWay) Feature.Instance.ContinueJourney();
        else if (Feature.Instance.IsUnderWay) AskWhetherReally(map);
        else if (map.IsForSale && mapPreview!.DisplayMode != MapPreview.Mode.JokerBuyMode) mapPreview.DisplayMode = MapPreview.Mode.JokerBuyMode;
        else ActivateMap(map.Slug!, map.JokerPrice);
    }

    public void BuyByJokerMap()
    {
        if (SelectedMap is not { } map) return;
        // True ends the purchase here and makes the button usable again; false goes on to the
        // activation.
        if (App.Instance.Data.User.TryJokerBailout(map.JokerPrice, () => { })) buyButton!.Interactable = true;
        else ActivateMap(map.Slug!, map.JokerPrice);
    }

    public void OnPressPurchase()
    {
        if (SelectedMap is not { } map) return;
        if (Feature.Instance.IsUnderWay) AskWhetherReally(map);
        else Feature.Instance.PurchaseMap(map);
    }

    /// <summary>
    /// JackpotJourneyNewStart reads the map under the same key, "data".
    /// </summary>
    private static void AskWhetherReally(GetMapsResponse.Map map) => App.Instance.Scenes.ShowPopupScene(Feature.NewStart, new SceneParameter("data", map));

    private async void ActivateMap(string mapSlug, int jokerPrice)
    {
        if (await Feature.Instance.ActivateMap(mapSlug, jokerPrice) && this.IsAlive()) CloseScene();
    }
}
