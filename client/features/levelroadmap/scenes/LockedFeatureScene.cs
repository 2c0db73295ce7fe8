/*
 * Fills the popup of a feature from the "feature" parameter: the level that opens it, then its
 * island on the roadmap, if there is one. ShowRoad swaps the popup for the roadmap.
 */
namespace Source.Features.LevelRoadmap;

/// <summary>Says from which level on a feature is open, and shows its island if it has one.</summary>
public sealed class LockedFeatureScene : SceneController
{
    public LocalizedText? level;
    public SkinableText? featureName, description;
    public SkinableImage? picture;
    public SceneObject? lockSign, toRoad;

    public override void Initialize(SceneParameter parameter)
    {
        // Without a feature there is nothing to tell, so the popup closes before any field is
        // touched.
        if (!parameter.TryGetValueAs("feature", out IFeature? feature))
        {
            CloseScene();
            return;
        }
        level!.AddReplacement("level", $"{feature.ActivateLevel}");
        // A missing controller counts as an inactive road without islands: only the level text
        // remains.
        var road = Feature.Instance?.DataController;
        toRoad!.SetActive(road?.IsRoadmapActive() == true);
        var island = road?.FindIsland(feature);
        featureName!.SceneObject.SetActive(island != null);
        description!.SceneObject.SetActive(island != null);
        lockSign!.SetActive(island != null);
        if (island == null) return;
        (featureName.Value, description.Value) = (island.Name ?? "", island.Description ?? "");
        picture!.Address = Components.MilestoneItem.Pictures + island.Slug;
    }

    public void ShowRoad()
    {
        CloseScene();
        Feature.Instance.OpenRoadmap();
    }
}
