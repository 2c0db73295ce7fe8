using Source.Core.L10n;
using Source.Events.TreasureQuest.Components;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>Names the treasure that the player is after now.</summary>
public sealed class NextStageLayer : SceneController
{
    /// <summary>Seconds until the chest touches the ground.</summary>
    private const double ChestFalls = 0.25;

    public SkinableText? nextTask;
    public SkinableImage? chest;

    /// <summary>The player is ready for it.</summary>
    public static event Action? OnTapNextEvent;

    public override void Initialize(SceneParameter parameter)
    {
        AudioController.PlayOneShot("nextstage");
        this.DelayAction(() => AudioController.PlayOneShot("treasurefall"), ChestFalls);
        int stage = Event.Instance?.Data?.Stage ?? 0;
        var texts = App.Instance.Localization;
        nextTask!.Value = texts.GetTranslatedText("treasurequest.next_task", new TextReplacement("type", texts.GetTranslatedText($"treasurequest.layer_goal_treasure_{stage}")));
        chest!.Address = $"treasurequest/boardgamev2default/next_stage_layer/treasure_{stage}";
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        OnTapNextEvent?.Invoke();
    }
}
