/*
 * Draws a row for a category or a game and reports a tap together with the Category it shows. The
 * presence of a game name and game slug decides which texts and pictures are used.
 */
using Source.Features.Achievements.Network.Model;

namespace Source.Features.Achievements.Components;

/// <summary>A category, or a game with its own goals.</summary>
public sealed class CategoryItem : DefaultButton
{
    public SkinableImage? categoryIcon;
    public SkinableText? categoryName, categoryTotalPoints, categoryProgress;
    public RemoteImage? remoteImage;
    public SceneObject? news;

    /// <summary>All that is seen of it. Rows outside the view do without.</summary>
    public SceneObject? body;

    private Category? _category;

    public event Action<Category>? PressCategoryItemEvent;

    public Category? Category
    {
        get => _category;
        set
        {
            if ((_category = value) == null) return;
            // A game's own name wins; without one the category's slug is translated, "Slots" by
            // way of "achievements.slots".
            categoryName?.Value = !string.IsNullOrEmpty(value!.GameName) ? value.GameName
                : App.Instance.Localization.GetTranslatedText("achievements." + value.CategorySlug.ToLowerInvariant());
            categoryTotalPoints?.Value = value!.UserAchievementPoints.ToChipString();
            categoryProgress?.Value = $"{value!.UserAchievementAmount.ToChipString()} / {value.TotalAchievementAmount.ToChipString()}";
            // The menu icon is for rows without a game. Those with one load its thumbnail below,
            // provided that ToGame finds the game.
            if (string.IsNullOrEmpty(value!.GameSlug)) categoryIcon?.Address = "achievements/images/menu/icons/nav_menu_ico_" + value.CategorySlug.ToLowerInvariant();
            if (value!.GameSlug?.ToGame() is { } game) _ = remoteImage?.LoadUrl(game.RoundThumbnailUrl);
            news?.SetActive(value.HasUpdates);
        }
    }

    protected override void ActualClick()
    {
        // A row that was never given a category stays silent when tapped.
        if (_category != null) PressCategoryItemEvent?.Invoke(_category);
    }
}
