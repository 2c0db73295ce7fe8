using Source.Core.L10n;

namespace Source.Events.CommunityEvent;

/// <summary>The way of the balloon, and where the player pays in.</summary>
public sealed class CommunityEventScene : SceneController
{
    public SceneObject? mainView, participateView;
    public SkinableText? participationAmount;

    private CommunityEventDataController _data = null!;

    public override void Initialize(SceneParameter parameter)
    {
        _data = Event.Instance.DataController;
        _data.GetDataReceived += UpdateUI;
        if (_data.GetData != null) UpdateUI();
        else _ = _data.RequestGet();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _data?.GetDataReceived -= UpdateUI;
    }

    private void UpdateUI()
    {
        Log.Print("CommunityEventScene - UpdateUI", Event.LogTag);
        participationAmount!.Value = App.Instance.Localization.GetTranslatedText(
            "communityevent.amount_participants", new TextReplacement("amount", _data.GetParticipantNumber().ToChipString()));
    }

    public void Info() => App.Instance.Scenes.ShowPopupScene("communityevent/scenes/infopopup");
    public void Participate() => Show(isPaying: true);
    public void Back() => Show(isPaying: false);

    private void Show(bool isPaying)
    {
        mainView!.SetActive(!isPaying);
        participateView!.SetActive(isPaying);
    }
}

/// <summary>Tells how the event works.</summary>
public sealed class CommunityEventInfoPopup : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}

/// <summary>A milestone is filled, and the player's reward waits.</summary>
public sealed class CommunityEventCollectPopup : SceneController
{
    public SkinableText? banner, stageText;
    public RewardItem? reward;
    public SkinableImage? stageBadge;
    public ChipsStream? chips;

    public SceneObject? collectButton;

    /// <summary>The chips are seen, and a second tap doesn't land on what lies behind.</summary>
    private const double TimeForChips = 0.6;

    private int _milestone;

    public override void Initialize(SceneParameter parameter) => Show();

    private void Show()
    {
        collectButton!.SetActive(true);
        var (won, milestone, stage) = Event.Instance.DataController.GetCollectableReward();
        if (milestone == 0 || !Event.Instance.IsActive)
        {
            CloseScene();
            return;
        }
        _milestone = milestone;
        reward!.Reward = won?.ToReward();
        var texts = App.Instance.Localization;
        banner!.Value = texts.GetTranslatedText("communityevent.goal_number", new TextReplacement("amount", $"{milestone}"));
        var (name, color) = stage switch
        {
            1 => ("bronze", new Color(209 / 255f, 133 / 255f, 88 / 255f)),
            2 => ("silver", new Color(161 / 255f, 173 / 255f, 180 / 255f)),
            3 => ("gold", new Color(234 / 255f, 189 / 255f, 70 / 255f)),
            _ => ("", Color.White),
        };
        stageBadge!.Address = name == "" ? "" : "communityevent/images/ico_" + name;
        stageText!.Value = name == "" ? "" : texts.GetTranslatedText($"communityevent.{name}_reward");
        stageText.Color = color;
    }

    public Task<bool> Collect() => Event.Instance.DataController.RequestCollect(_milestone);

    public void Celebrate()
    {
        collectButton!.SetActive(false);
        chips!.MakeItRain();
        _ = Jukebox.PlayOneShot("communityevent/sounds/collect");
        this.DelayAction(GoOn, TimeForChips);
    }

    /// <summary>Who was away for some islands takes one reward after the other.</summary>
    private void GoOn()
    {
        if (Event.Instance.DataController.HasCollectableReward()) Show();
        else CloseScene();
    }
}
