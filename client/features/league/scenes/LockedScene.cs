/*
 * Fills its two texts once on opening: the level from the Feature's ActivateLevel and a fixed
 * amount of 200.
 */
namespace Source.Features.League.Scenes;

/// <summary>Says from which level the league opens.</summary>
public sealed class LockedScene : SceneController
{
    public LocalizedText? headline, line2;

    public override void Initialize(SceneParameter parameter)
    {
        headline?.AddReplacement("level", Feature.Instance.ActivateLevel.ToString());
        line2?.AddReplacement("amount", "200");
    }
}
