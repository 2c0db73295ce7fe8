/*
 * Ties the achievement screens to the shared data controller. Entering the hall makes the
 * controller forget its categories. The filter popup copies the filters into its buttons when it
 * opens and writes them back only when it is closed, while the sort popup applies a choice at the
 * tap and closes itself. Both then call UpdateListAction to announce the change.
 */
using Source.Components.Touch;
using static Source.Features.Achievements.AchievementsDataController;

namespace Source.Features.Achievements.Scenes;

/// <summary>The hall of honours.</summary>
public sealed class AchievementScene : SceneController
{
    /// <summary>The player may have played since he was last here.</summary>
    public override void Initialize(SceneParameter parameter) => Feature.Instance.DataController!.ForgetCategories();
}

/// <summary>Which goals the player wants to see.</summary>
public sealed class FilterScene : SceneController
{
    public SwapButton? notStartedSwapButton, inProgressSwapButton, rewardAvailableSwapButton, unlockedSwapButton;

    private (SwapButton? Button, UiFilterTypes Filter)[] Choices =>
    [
        (notStartedSwapButton, UiFilterTypes.NotStarted), (inProgressSwapButton, UiFilterTypes.InProgress),
        (rewardAvailableSwapButton, UiFilterTypes.AvailableRewards), (unlockedSwapButton, UiFilterTypes.Unlocked),
    ];

    public override void Initialize(SceneParameter parameter)
    {
        foreach (var (button, filter) in Choices) button?.Active = Feature.Instance.DataController!.IsFilterActive(filter);
    }

    protected override void OnRequestCloseScene()
    {
        // Once the scene is closing, another request must not write the filters and announce them
        // again; the base call runs either way.
        if (!IsClosing)
        {
            // A button that the scene lacks leaves its filter as it was.
            foreach (var (button, filter) in Choices)
                if (button != null) Feature.Instance.DataController!.SetFilter(filter, button.Active);
            Feature.Instance.UpdateListAction();
        }
        base.OnRequestCloseScene();
    }
}

/// <summary>In which order they stand.</summary>
public sealed class SortScene : SceneController
{
    public SwapButton? defaultButton, alphabetButton, progressButton, newButton;

    public override void Initialize(SceneParameter parameter)
    {
        SwapButton?[] buttons = [defaultButton, alphabetButton, progressButton, newButton];
        foreach (var sortType in Enum.GetValues<UiSortTypes>())
        {
            // The enum value is the index, so the array above must keep the order of UiSortTypes.
            // Four buttons cover the values 0 to 3; a larger one would run past the end.
            var button = buttons[(int)sortType]!;
            button.Active = Feature.Instance.DataController!.ActiveSortType == sortType;
            button.Clicked += () => Choose(sortType);
        }
    }

    private void Choose(UiSortTypes sortType)
    {
        Feature.Instance.DataController!.SetSortTyp(sortType);
        Feature.Instance.UpdateListAction();
        CloseScene();
    }
}
