/*
 * Builds the booster shelves under one content object, refreshes them and scrolls to the wanted
 * one. Initialize must run first: it prepares the shared shelf, fills the shelves from the
 * response, puts them in order, then fades them in and starts the scroll. IsSpecialBooster decides
 * throughout whether a kind goes to the shared shelf or to a row of its own, kept under the key by
 * which UpdateView later finds it.
 */
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>All shelves: the great kinds of boosters have one each, the others share the first.</summary>
public sealed class CategoriesController : Component
{
    private const string AudioPath = "boosterinventoryv2/Audio/";
    private const double ScrollTime = 0.75;

    private static readonly HashSet<string> NotSpecialBoosters = [BoosterTypes.XpBooster, BoosterTypes.PjpBooster, BoosterTypes.JackpotBooster];

    public SpecialBoosterCategory? specialCategory;

    /// <summary>Turns until the shelves are there.</summary>
    public SceneObject? loader;

    /// <summary>Where the shelves go; the message stays below them.</summary>
    public SceneObject? content, headMessage;
    public BoostersCategory? categoryPrefab;
    public ScrollView? nestedScrollRect;

    private readonly Dictionary<string, BoostersCategory> _categories = [];
    private Jukebox? _jukebox;

    /// <summary>
    /// Null counts as special, so a scroll without a start category goes to the shared shelf, and
    /// the dictionary is not asked for a null key.
    /// </summary>
    public static bool IsSpecialBooster(string? type) => type == null || !NotSpecialBoosters.Contains(type);

    public void Initialize(DataResponse response, string? startCategoryType, Jukebox? jukebox)
    {
        _jukebox = jukebox;
        var view = content!.GetComponent<CanvasGroup>()!;
        view.Alpha = 0;
        specialCategory!.Initialize();
        GenerateCategories(response.DataByType);
        // Must follow GenerateCategories, where each new row takes index 0: now the message goes
        // last, and the shared shelf then moves above the rows.
        headMessage?.SiblingIndex = content!.Children.Count - 1;
        specialCategory.SceneObject.SiblingIndex = 0;
        loader?.Destroy();
        loader = null;
        view.FadeTo(1, 0.5);
        foreach (var row in _categories.Values) row.Generate(true);
        specialCategory.SceneObject.SetActive(specialCategory.Boosters.Count > 0);
        if (specialCategory.Boosters.Count > 0) specialCategory.PlayBoostersEnteringAnim();
        StartRoutine(ScrollToCategory(startCategoryType));
    }

    private void GenerateCategories(Dictionary<string, CategoryData> categories)
    {
        foreach (var (key, category) in categories)
        {
            if (!category.Enabled || category.Boosters is not { Count: > 0 }) continue;
            if (IsSpecialBooster(category.Type)) specialCategory!.GenerateCategory(category);
            else
            {
                var row = _categories[key] = categoryPrefab!.Copy(content!);
                row.Initialize(category);
                row.SceneObject.SiblingIndex = 0; // the highest one comes first, and ends below the others
            }
        }
        // One sound for each that enters; the shortest shelf sets the pace.
        _categories.Values.MinBy(row => row.Data!.Boosters!.Count)?.OnItemEnter += () => PlaySfx("intro", false);
    }

    public void UpdateView(Dictionary<string, CategoryData> categories, ModifiedBy modifiedBy)
    {
        foreach (var (key, category) in categories)
        {
            // The kind is read from the first booster, so a category without boosters is skipped
            // and its shelf keeps what it shows. A key without a row is passed over too, since
            // rows are made only in GenerateCategories.
            if (category.Boosters is not [{ Type: var type }, ..]) continue;
            if (IsSpecialBooster(type)) specialCategory!.UpdateView(category, modifiedBy);
            else _categories.GetValueOrDefault(key)?.UpdateView(category, modifiedBy);
        }
    }

    public IEnumerator<Wait> ScrollToCategory(string? categoryType, Action? completion = null)
    {
        nestedScrollRect!.NormalizedPosition = new(0, 1);
        yield return Wait.Frame; // until then the shelves have no places
        var target = IsSpecialBooster(categoryType) ? specialCategory : _categories.GetValueOrDefault(categoryType!);
        nestedScrollRect.ScrollToChild(target?.Box, ScrollTime, Ease.InOutQuad, onComplete: completion);
        // A kind on the shared shelf needs two scrolls: the outer one brings the shelf into view,
        // this one finds the kind within it.
        if (target == specialCategory) specialCategory?.ScrollTo(categoryType, ScrollTime);
    }

    public void PlaySfx(string name, bool loop)
    {
        if (_jukebox?.GetTrack(AudioPath + name) is not { } track) return;
        track.Loop = loop;
        // A loop that already plays goes on undisturbed; a single sound is played at each call.
        if (!loop || !track.IsPlaying) track.Play();
    }
}
