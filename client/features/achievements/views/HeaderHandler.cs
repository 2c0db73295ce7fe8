namespace Source.Features.Achievements.Views;

/// <summary>The buttons above the views; each is there where it does something.</summary>
public sealed class HeaderHandler : Component
{
    public DefaultButton? backButton, infoButton, filterButton, sortButton;
    public MainView? mainView;
    public GamesView? gamesView;

    protected override void OnFrame()
    {
        bool isGame = gamesView!.IsVisible && gamesView.ShowsGame;
        backButton!.SceneObject.SetActive(isGame);
        sortButton!.SceneObject.SetActive(!mainView!.IsVisible);
        // Of games that he has not looked at the client doesn't know enough to filter them.
        filterButton!.SceneObject.SetActive(!mainView.IsVisible && (isGame || !gamesView.IsVisible));
    }

    public void OnPressInfoButton()
    {
        Log.Print("OnPressInfoButton", Feature.LogTag);
        Feature.Instance.ShowHelpPopUp();
    }

    public void OnPressFilterButton()
    {
        Log.Print("OnPressFilterButton", Feature.LogTag);
        Feature.Instance.ShowFilterPopUp();
    }

    public void OnPressSortButton()
    {
        Log.Print("OnPressSortButton", Feature.LogTag);
        Feature.Instance.ShowSortPopUp();
    }

    public void OnPressBackButton()
    {
        Log.Print("OnPressBackButton", Feature.LogTag);
        Feature.Instance.FireUiActionEvent(Feature.UiActionTypes.BackButton);
    }
}
