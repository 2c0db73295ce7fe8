using Source.Core.L10n;

namespace Source.Events.CommunityEvent;

/// <summary>Shows which island is next, and what the player gets there.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public SkinableText? goal;
    public LocalizedText? button;
    public RewardItem? reward;

    private CommunityEventDataController? _data;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        _data = Event.Instance.DataController;
        _data.GetDataReceived += UpdateUI;
        _data.ParticipateDataReceived += UpdateUI;
        _data.CollectDataReceived += UpdateUI;
        if (_data.GetData != null) UpdateUI();
    }

    private void UpdateUI()
    {
        goal!.Value = App.Instance.Localization.GetTranslatedText("communityevent.goal_number", new TextReplacement("amount", $"{_data!.CurrentMilestone()}"));
        button!.TranslationSlug = "communityevent." + (_data.HasCollectableReward() ? "collect" : Event.Instance.TimeUntilEnd > TimeSpan.Zero ? "join_in" : "event_over");
        if (_data.GetCurrentRewardStage()?.Reward is not { } expected || reward == null) return;
        reward.Reward = expected.ToReward();
        reward.SetNameText(Event.Describe(expected));
    }

    protected override void ClickedInLobbyScene() => Event.Instance.ShowMainView();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _data?.GetDataReceived -= UpdateUI;
        _data?.ParticipateDataReceived -= UpdateUI;
        _data?.CollectDataReceived -= UpdateUI;
    }
}
