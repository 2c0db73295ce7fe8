using System.Numerics;

namespace Source.Features.LobbyGameSearch;

/// <summary>The card catalogue: all games in two orders, those that fit a query, and their icons as far as they are seen.</summary>
public sealed class GameList2 : Component
{
    /// <summary>Icons that a new list shows at once, and how many of them move.</summary>
    private const int ScreenAmount = 15, AnimatedAmount = 12;

    public RectGameIcon? gameIconPrefab;

    /// <summary>Carries the <see cref="SearchGameGrid"/>.</summary>
    public SearchGameGrid? content;
    public ScrollView? scrollView;
    public SceneObject? noResultMsg;

    /// <summary>Holds the icons that are not seen.</summary>
    public SceneObject? offScreenParent;

    /// <summary>From here the recommended games come.</summary>
    public Box? recommendedAnimationPos;

    /// <summary>Half the height of the window, in rows.</summary>
    public float viewRange = 4.5f;

    private readonly GameMatrix _screenIcons = new();
    private readonly List<GameInfo> _recommendedOrder = [];
    private List<GameInfo> _displayedIcon = [], _alphabetOrder = [];
    private (List<GameInfo> Games, RectIconAnimations Animation)? _next;
    private GameOrder _currentOrder;

    private List<GameInfo> TargetIconList => _currentOrder == GameOrder.Alphabet ? _alphabetOrder : _recommendedOrder;

    public void Initialize()
    {
        _currentOrder = GameOrder.Alphabet;
        CreateInfo();
        scrollView!.ValueChanged.Add(OnScroll);
        ShowGames(TargetIconList, RectIconAnimations.OnEnter);
    }

    public void CreateInfo()
    {
        var data = App.Instance.Data;
        foreach (var slug in data.ContentControl.GetGameSlugsFromCluster("all") ?? [])
            if (data.Games.GetGame(slug) is { } game) _recommendedOrder.Add(new GameInfo(game, content!.SceneObject, offScreenParent));
        _alphabetOrder = [.. _recommendedOrder.OrderBy(info => info.GameData.Name, StringComparer.Create(App.Instance.Localization.CultureInfo, false))];
    }

    /// <param name="gameName">In capitals; empty for all games.</param>
    public void FilterList(string gameName, GameOrder order)
    {
        _currentOrder = order;
        var games = gameName.Length == 0 ? TargetIconList : TargetIconList.FindAll(info => info.Contains(gameName));
        noResultMsg?.SetActive(games.Count == 0);
        ShowGames(games, order == GameOrder.Recommended ? RectIconAnimations.OnRecommended : RectIconAnimations.OnSearch);
    }

    /// <summary>Shows another list from the next frame on. Several keys in one frame build it once.</summary>
    public void ShowGames(List<GameInfo> inputList, RectIconAnimations anim)
    {
        bool isWaiting = _next != null;
        _next = (inputList, anim);
        if (!isWaiting) this.DelayActionByFrame(Rebuild);
    }

    private void Rebuild()
    {
        var (games, animation) = _next!.Value;
        _next = null;
        content!.Clear();
        _screenIcons.Update(games);
        content.Initialize(_screenIcons.Dimension.Y, offScreenParent);
        _displayedIcon = games.GetRange(0, Math.Min(games.Count, ScreenAmount));
        Place(_displayedIcon, animation == RectIconAnimations.OnEnter);
        scrollView!.NormalizedPosition = Vector2.One;
        PlayRectIconAnimation(animation);
    }

    private void Place(List<GameInfo> games, bool isFirstOpen)
    {
        foreach (var info in games)
        {
            if (info.GameIcon == null) info.SetGameIcon(InstantiateGameIcon(info.GameData));
            info.Show(isFirstOpen);
            content!.AddIcon(info);
        }
    }

    public void OnScroll(Vector2 contentNormalizedPos)
    {
        // The old list has nothing more to say.
        if (_next != null) return;
        _displayedIcon = _screenIcons.GetVisibleIconInfo(contentNormalizedPos.Y, viewRange) ?? [];
        Place(_displayedIcon, false);
    }

    public RectGameIcon InstantiateGameIcon(Game gameData)
    {
        var icon = gameIconPrefab!.Copy(content!.SceneObject);
        icon.Game = gameData;
        icon.Visible = true;
        icon.Animation.RecommendedStartPos = recommendedAnimationPos!.Position;
        return icon;
    }

    public void PlayRectIconAnimation(RectIconAnimations kind)
    {
        for (int i = 0; i < Math.Min(AnimatedAmount, _displayedIcon.Count); i++) _displayedIcon[i].PlayAnimation(kind, i);
    }

    /// <summary>Windows of another shape have another height.</summary>
    protected override void OnBoxResized()
    {
        if (_screenIcons.Count > 0) content?.Refresh();
    }
}
