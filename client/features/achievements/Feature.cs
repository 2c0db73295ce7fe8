/*
 * Connects the achievements with the rest of the client: it owns the data controller, listens for
 * reached goals on the socket and passes actions between the feature's views. A pushed message is
 * taken just as a sign that something changed; its content isn't read. ParseMessage drops the kept
 * categories and requests the summary, whose arrival calls SetDirty and feeds HasUserNotification.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.Achievements;

/// <summary>Goals that are reached by playing, and pay when the player collects them.</summary>
public class Feature() : BaseFeature<Feature>("achievements"), IMessageParser
{
    public const string LogTag = "achievements";

    public enum UiActionTypes { BackButton, InfoButton, General, GamesGeneral, GamesSpecific }

    public AchievementsDataController? DataController { get; private set; }

    public event Action? UpdateList;
    public event Action<UiActionTypes>? UiActionEvent;

    /// <summary>A category was chosen, by its slug.</summary>
    public event Action<string>? SwitchCategoryBySlug;

    protected override Task InitializeAsync()
    {
        // Must exist before the parser is added, since ParseMessage relies on it, and before the
        // summary is requested, so that SetDirty hears the first answer.
        DataController = new AchievementsDataController();
        DataController.UserSummaryDataReceived += SetDirty;
        App.Instance.Socket.AddParser("achievements_user_reached", this);
        AddTeaser();
        Learn(DataController.RequestUserSummary);
        return Task.CompletedTask;
    }

    /// <summary>A goal was reached.</summary>
    public void ParseMessage(JObject data)
    {
        // Views that look at a category afterwards find it unknown and request it with the new
        // progress.
        DataController!.ForgetCategories();
        _ = DataController.RequestUserSummary();
    }

    /// <summary>
    /// False until the first summary has come.
    /// </summary>
    protected override bool HasUserNotification() => DataController?.UserSummaryData?.User?.HasUpdates == true;

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "achievements/Prefabs/Feature Teaser");

    public virtual void FireUiActionEvent(UiActionTypes type) => UiActionEvent?.Invoke(type);
    public virtual void FireSwitchCategoryBySlug(string slug) => SwitchCategoryBySlug?.Invoke(slug);

    public virtual void UpdateListAction()
    {
        Log.Print("Feature - UpdateListAction", LogTag);
        UpdateList?.Invoke();
    }

    public void ShowHelpPopUp() => App.Instance.Scenes.ShowPopupScene("achievements/Scenes/HelpScene");
    public void ShowSortPopUp() => App.Instance.Scenes.ShowPopupScene("achievements/Scenes/SortScene");
    public void ShowFilterPopUp() => App.Instance.Scenes.ShowPopupScene("achievements/Scenes/FilterScene");
}
