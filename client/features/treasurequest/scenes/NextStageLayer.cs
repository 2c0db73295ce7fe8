/*
 * Presents the chest and the name of the current stage's treasure, with the sound of its fall
 * timed to the landing. OnTapNextEvent is raised when the layer is destroyed, so every way of
 * closing it lets the listeners go on.
 */
using Source.Events.TreasureQuest.Components.Audio;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>Names the treasure that the player is after now.</summary>
public sealed class NextStageLayer : SceneController
{
    /// <summary>Seconds until the chest touches the ground.</summary>
    private const double ChestFalls = 0.25;

    public LocalizedText? nextTask;
    public SkinableImage? chest;

    /// <summary>The player is ready for it.</summary>
    public static event Action? OnTapNextEvent;

    /// <summary>
    /// Picks both the text key and the picture: stage 2 ends in treasure_2 for each. It is 0
    /// without an event or data.
    /// </summary>
    private static int Stage => Event.Instance?.Data?.Stage ?? 0;

    public override void Initialize(SceneParameter parameter)
    {
        AudioController.PlayOneShot("nextstage");
        this.DelayAction(PlayTreasureFallSfx, ChestFalls);
        nextTask!.SetReplacements("type", GetTreasureText(), "", "");
        chest!.Address = GetTreasureGraphic();
    }

    private static void PlayTreasureFallSfx() => AudioController.PlayOneShot("treasurefall");
    private static string GetTreasureText() => App.Instance.Localization.GetTranslatedText($"treasurequest.layer_goal_treasure_{Stage}");
    private static string GetTreasureGraphic() => $"treasurequest/boardgamev2default/next_stage_layer/treasure_{Stage}";

    protected override void OnDestroy()
    {
        base.OnDestroy();
        OnTapNextEvent?.Invoke();
    }
}
