using Engine;

namespace Source.Features.Loyalty.Components;

/// <summary>Shows how the player stands, and follows it while it is seen.</summary>
public abstract class LoyaltyView : Component
{
    protected override void OnCreate()
    {
        if (Feature.Instance is { } feature) UpdateUI(feature);
        else SceneObject.SetActive(false); // there is nothing to tell without it
    }

    protected override void OnEnable()
    {
        if (Feature.Instance is not { } feature) return;
        feature.Updated += UpdateUI;
        // What happened while it was hidden.
        UpdateUI(feature);
    }

    protected override void OnDisable() => Feature.Instance?.Updated -= UpdateUI;

    public abstract void UpdateUI(Feature feature);
}
