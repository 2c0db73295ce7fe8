namespace Source.Features.Loyalty.Components;

/// <summary>Shows how the player stands, and follows it while it is seen.</summary>
public abstract class LoyaltyView : Component
{
    protected override void OnCreate()
    {
        // Its places are in screens that are there without it, too.
        if (Feature.Instance is { } loyalty) UpdateUI(loyalty);
        else SceneObject.SetActive(false);
    }

    protected override void OnEnable()
    {
        if (Feature.Instance is not { } loyalty) return;
        loyalty.Updated += UpdateUI;
        // What happened while it was hidden.
        UpdateUI(loyalty);
    }

    protected override void OnDisable() => Feature.Instance?.Updated -= UpdateUI;

    public abstract void UpdateUI(Feature feature);
}
