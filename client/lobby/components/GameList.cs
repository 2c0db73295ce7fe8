using Source.AssetManagement.Assets;
using Source.Components.GameIcons;
using Source.Components.Touch;

namespace Source.Features.Lobby.Components;

/// <summary>All games of the lobby in one row: titles, columns of two icons, and buttons that unfold long categories.</summary>
public partial class GameList : Component
{
    private const string Tag = "lobby";

    /// <summary>Games that a folded category shows.</summary>
    private const int FoldedLength = 4;

    private const double GlideTime = 0.35, GlideStep = 0.06;
    private const float GlideWay = 90;

    /// <summary>Shows every game at once and is never folded.</summary>
    private const string CategoryOfAll = "all";

    public LobbyScrollRect? scrollRect;

    /// <summary>Never active; holds what is made but out of view.</summary>
    public SceneObject? offscreenContainer;
    public GameListCategory? categoryPrefab;

    /// <summary>Takes the place of a special title while that loads.</summary>
    public SceneObject? categoryHolderPrefab;
    public SceneObject? gameListDuoColumnPrefab;
    public SwapButton? expanderPrefab;
    public GameIcon? gameIconPrefab, bigJackpotGameIconPrefab;

    /// <summary>Shown while there is nothing to play.</summary>
    public SceneObject? emptyHint;

    /// <summary>Leads back to the beginning; shown to whoever has left that behind.</summary>
    public SceneObject? homeButton;

    private List<CategoryElement> _categoryElements = [];

    /// <summary>The list shows what the lobby has.</summary>
    public event Action? Created;

    /// <summary>Makes anew only the categories that changed; the others keep their icons.</summary>
    public void RebuildGameList()
    {
        Log.Breadcrumb("RebuildGameList()");
        if (!IsActiveAndEnabled) return;
        scrollRect!.StopMovement();
        var before = _categoryElements.ToDictionary(element => element.CategoryName);
        _categoryElements = [];
        foreach (var category in App.Instance.Data.ContentControl.CategorizedLobbyGames)
        {
            if (before.Remove(category.Name, out var built))
            {
                if (built.Category.ContentsEqual(category))
                {
                    _categoryElements.Add(built);
                    continue;
                }
                Destroy(built);
            }
            Log.Print((built == null ? "New Category " : "Replace Category ") + category.Name, Tag);
            _categoryElements.Add(BuildCategory(category, built?.IsExpanded == true));
        }
        foreach (var gone in before.Values) Destroy(gone);
        emptyHint?.SetActive(_categoryElements.Count == 0);
        UpdateLayout();
        Created?.Invoke();
    }

    private void Destroy(CategoryElement element)
    {
        foreach (var entry in element.Elements)
        {
            _shown.Remove(entry);
            entry.Object?.Destroy();
        }
        Log.Print("Removed Category " + element.CategoryName, Tag);
    }

    // ---- what a category consists of

    private CategoryElement BuildCategory(GamesCategory category, bool isExpanded)
    {
        var element = new CategoryElement(category) { IsExpanded = isExpanded };
        element.Elements.Add(new Index(element, categoryPrefab!.Box.Size.X, () => CreateTitle(category)));
        bool isExpandable = category.Name != CategoryOfAll, folds = false;
        foreach (var (games, position) in GetColumns(category))
        {
            var column = new Index(element, gameListDuoColumnPrefab!.Box.Size.X, () => CreateColumn(games, category))
            {
                Games = games, IsFoldable = isExpandable && position >= FoldedLength,
            };
            element.Elements.Add(column);
            folds |= column.IsFoldable;
        }
        if (folds && expanderPrefab != null) element.Elements.Add(new Index(element, expanderPrefab.Box.Size.X, () => CreateExpander(element)));
        return element;
    }

    /// <summary>Pairs of games, with the position of the last one; a game with several jackpots stands alone.</summary>
    internal static List<(List<Game> Games, int Position)> GetColumns(GamesCategory category)
    {
        var columns = new List<(List<Game> Games, int Position)>();
        bool isOpen = false;
        for (int i = 0; i < category.Games.Count; i++)
        {
            if (App.Instance.Data.Games.GetGame(category.Games[i]) is not { } game) continue;
            bool isTall = game.Jackpots.Count > 1;
            if (isOpen && !isTall)
            {
                columns[^1].Games.Add(game);
                columns[^1] = (columns[^1].Games, i);
            }
            else columns.Add(([game], i));
            isOpen = !isOpen && !isTall;
        }
        return columns;
    }

    private GameIcon IconFor(Game game) => game.Jackpots.Count == 3 ? bigJackpotGameIconPrefab! : gameIconPrefab!;

    private SceneObject CreateColumn(List<Game> games, GamesCategory category)
    {
        var column = gameListDuoColumnPrefab!.Copy(SceneObject);
        foreach (var game in games)
        {
            var icon = IconFor(game).Copy(column);
            icon.SceneObject.Name = game.Slug;
            icon.Category = category;
            icon.Game = game;
        }
        return column;
    }

    private SceneObject CreateTitle(GamesCategory category)
    {
        if (category.CustomPrefabAddress is { } address && categoryHolderPrefab != null && AssetManager.DoesAddressableExist(address))
        {
            var holder = categoryHolderPrefab.Copy(SceneObject);
            _ = FillTitleAsync(holder, category, address);
            return holder;
        }
        return CreateDefaultTitle(SceneObject, category);
    }

    private SceneObject CreateDefaultTitle(SceneObject parent, GamesCategory category)
    {
        var title = categoryPrefab!.Copy(parent);
        Initialize(title, category);
        return title.SceneObject;
    }

    private static void Initialize(GameListCategory title, GamesCategory category)
    {
        title.Initialize(category.Name);
        title.IsExpandable = category.Name != CategoryOfAll;
    }

    private async Task FillTitleAsync(SceneObject holder, GamesCategory category, string address)
    {
        var title = await AssetManager.InstantiateSkinnedAssetAsync(address, holder, this);
        // The category may have changed while its title was on the way; then both are gone.
        if (!holder.IsAlive()) return;
        if (title == null)
        {
            Log.Error($"Custom Category Prefab load error '{address}'", Tag);
            CreateDefaultTitle(holder, category);
        }
        else if (title.GetComponent<GameListCategory>() is { } component) Initialize(component, category);
    }

    private SceneObject CreateExpander(CategoryElement element)
    {
        var expander = expanderPrefab!.Copy(SceneObject);
        expander.Active = element.IsExpanded;
        expander.Activated += () => SetExpanded(element, true);
        expander.Deactivated += () =>
        {
            SetExpanded(element, false);
            ScrollToCategory(element.CategoryName, 0.5f);
        };
        element.Expander = expander;
        return expander.SceneObject;
    }

    private void SetExpanded(CategoryElement element, bool isExpanded)
    {
        element.IsExpanded = isExpanded;
        UpdateLayout();
        if (isExpanded) GlideIn([.. _shown.Where(entry => entry.CategoryElement == element && entry.IsFoldable).OrderBy(entry => entry.Left)]);
    }

    /// <summary>New columns come one after the other, as if drawn out of the button that was pressed.</summary>
    private static void GlideIn(Index[] columns)
    {
        for (int i = 0; i < columns.Length; i++)
        {
            var column = columns[i].Object!;
            var group = column.GetComponent<CanvasGroup>() ?? column.AddComponent<CanvasGroup>();
            group.Alpha = 0;
            group.FadeTo(1, GlideTime).SetDelay(i * GlideStep);
            float place = column.Box.AnchoredPosition.X;
            column.Box.MoveXTo(place, GlideTime).From(place - GlideWay).SetEase(Ease.OutCubic).SetDelay(i * GlideStep);
        }
    }

    // ---- travelling

    public void ScrollToBeginning() => scrollRect!.ScrollToLeft(1, Ease.InOutQuad);

    public void InstantlyJumpToBeginning() => scrollRect!.ScrollToLeft(0, Ease.InOutQuad);

    public void CollapseAllCategories()
    {
        foreach (var element in _categoryElements.Where(element => element.IsExpanded).ToArray()) Turn(element, false);
    }

    /// <summary>Its button, once there is one, shows what it did.</summary>
    private void Turn(CategoryElement element, bool isExpanded)
    {
        if (element.Expander is { } expander) expander.Active = isExpanded;
        else SetExpanded(element, isExpanded);
    }

    /// <summary>Brings a category's title to the middle of the view.</summary>
    /// <param name="speed">Seconds that the way takes.</param>
    public void ScrollToCategory(string category, float speed)
    {
        if (_categoryElements.Find(element => element.CategoryName == category) is not { } found) return;
        var title = Show(found.Elements[0]);
        // Who stands in the middle of the row sees it where he is, and means where it begins.
        found.Elements[0].Place();
        scrollRect!.ScrollToChild(title.Box, speed, Ease.InOutQuad, TextAnchor.MiddleCenter);
        UpdateOcclusion();
    }

    /// <summary>Jumps to a game in its category; without one, to where all games stand.</summary>
    public void ScrollToGame(Game game, GamesCategory? gamesCategory, TextAnchor anchor)
    {
        var places = _categoryElements.SelectMany(element => element.Elements).Where(entry => entry.Games.Exists(other => other.Slug == game.Slug)).ToList();
        var wanted = gamesCategory?.Name ?? CategoryOfAll;
        var place = places.Find(entry => entry.CategoryElement.CategoryName == wanted) ?? (gamesCategory == null ? places.FirstOrDefault() : null);
        if (place == null) return;
        if (!place.IsUnfolded) Turn(place.CategoryElement, true);
        scrollRect!.ScrollToChild(Show(place).Box, 0, Ease.InOutQuad, anchor);
    }

    /// <summary>One category as it stands in the list.</summary>
    private sealed class CategoryElement(GamesCategory category)
    {
        public GamesCategory Category => category;
        public string CategoryName => category.Name;

        /// <summary>The title, the columns, and the button that unfolds them.</summary>
        public List<Index> Elements { get; } = [];
        public SwapButton? Expander { get; set; }
        public bool IsExpanded { get; set; }
    }
}
