using Source.Core.Payment;

namespace Source.Features.Loyalty.Scenes;

/// <summary>How the player stands in the loyalty programme, and what all its levels bring.</summary>
public sealed class LoyaltyScene : SceneController
{
    /// <summary>Leads to a gift that still waits.</summary>
    public SceneObject? gift;

    public override void Initialize(SceneParameter parameter)
    {
        App.Instance.Payment.Success += OnPaid;
        Feature.Instance.KeepInformed(this, ShowGift);
        ShowGift(Feature.Instance);
    }

    private void ShowGift(Feature feature) => gift?.SetActive(feature.Gift != null);

    public void OpenGift() => Feature.Instance.OpenGift();

    /// <summary>Payments bring points.</summary>
    private static void OnPaid(StoreProduct product) => App.Instance.Session.Reload(false);

    protected override void OnDestroy()
    {
        base.OnDestroy();
        App.Instance?.Payment.Success -= OnPaid;
    }
}
