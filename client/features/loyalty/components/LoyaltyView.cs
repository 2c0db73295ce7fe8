using Engine;

namespace Source.Features.Loyalty.Components;

/// <summary>Shows how the player stands, and follows it while it is seen.</summary>
public abstract class LoyaltyView : Component
{
    protected override void OnCreate() => UpdateUI(Feature.Instance);

    protected override void OnEnable()
    {
        Feature.Instance.Updated += UpdateUI;
        // What happened while it was hidden.
        UpdateUI(Feature.Instance);
    }

    protected override void OnDisable() => Feature.Instance?.Updated -= UpdateUI;

    public abstract void UpdateUI(Feature feature);
}
