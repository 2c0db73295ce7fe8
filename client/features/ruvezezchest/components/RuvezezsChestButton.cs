/*
 * Shows the finished tasks as a text such as 2/3 and as lit indicators, and opens the main layer
 * on a click. It listens to Feature.Updated only between OnEnable and OnDisable.
 */
namespace Source.Features.RuvezezsChest.Components;

/// <summary>Leads to the chest, and shows how many of its locks are open.</summary>
public sealed class RuvezezsChestButton : DefaultButton
{
    public SceneObject[] indicators = [];
    public SkinableText? label;

    protected override void OnEnable()
    {
        if (Feature.Instance is not { } feature) return;
        feature.Updated += DataUpdated;
        // Draws the present state at once, since the next update may be long in coming.
        DataUpdated(feature);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Feature.Instance?.Updated -= DataUpdated;
    }

    private void DataUpdated(Feature data)
    {
        label?.Value = $"{data.Chest.CompletedTasksCount}/3";
        foreach (var (lit, isDone) in indicators.Zip(data.Chest.CompletedTasksOrdered)) lit.SetActive(isDone);
    }

    protected override void ActualClick() => Feature.Instance?.OpenMainLayer();
}
