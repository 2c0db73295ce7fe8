using Source.Features.SpinBot.Network;

namespace Source.Features.SpinBot;

/// <summary>A bot that plays rounds for the player while he does something else. The backend runs it; here he follows it.</summary>
public sealed class Feature() : BaseFeature<Feature>("spinbot")
{
    public const string LogTag = "spinbot", MainScene = "spinbot/scenes/SpinBotMainScene";

    private const string SummaryKey = "SpinBotShowSummary";

    /// <summary>None before the feature has begun.</summary>
    public SpinBotDataController? DataController { get; private set; }

    /// <summary>A run was started whose summary the player has not seen yet.</summary>
    public static bool ShowsSummary
    {
        get => LocalStorage.GetPlayerPref(SummaryKey, false);
        set => LocalStorage.SetPlayerPref(SummaryKey, value);
    }

    /// <summary>The backend has started or stopped the bot.</summary>
    public event Action<SpinBotStatus>? SpinBotUpdate;

    /// <summary>The player has changed something in the settings.</summary>
    public static event Action? OnConditionUpdate;

    protected override Task InitializeAsync()
    {
        DataController = new SpinBotDataController();
        App.Instance.Socket.AddParser("_user_idle-slot", new SpinBotParser());
        Log.Print($"Unlock level {UnlockLevel}, unlocked: {IsUnlocked}", LogTag);
        Learn(async () =>
        {
            if (!await DataController.RequestGet()) return false;
            AddTeaser(); // it tells how the bot stands
            return true;
        });
        return Task.CompletedTask;
    }

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "spinbot/teaser/Feature Teaser", -1);

    public void ShowHelp() => App.Instance.Scenes.ShowPopupScene("spinbot/scenes/SpinBotHelpScene");
    public void ShowSettings() => App.Instance.Scenes.ShowPopupScene("spinbot/scenes/SpinBotSettingsScene");

    public async void ShowHistory(bool loadStats)
    {
        Log.Print("ShowHistoryBefore", LogTag);
        if (loadStats && !await DataController!.RequestStats()) return;
        Log.Print("ShowHistoryAfter", LogTag);
        App.Instance.Scenes.ShowPopupScene("spinbot/scenes/SpinBotSummaryScene");
    }

    /// <summary>False when the backend refused.</summary>
    public Task<bool> StartSpinBot() => DataController!.StartSpinBot();

    internal void TellUpdate(SpinBotStatus status) => SpinBotUpdate.InvokeEach(status);

    internal static void TellConditions() => OnConditionUpdate.InvokeEach();
}
