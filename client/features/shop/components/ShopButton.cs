/*
 * Opens the shop without a category and switches between a plain and a sale view. Enabling the
 * button and updates of the shop's Feature both lead to Refresh, which starts one routine while a
 * multiplier is active. The routine restyles the button on each turn and restores the plain view
 * once none is left.
 */
using System.Numerics;
using Source.AssetManagement.Assets;
using Source.Components.SwitchView;
using Source.Features.Shop.Scenes;

namespace Source.Features.Shop.Components;

/// <summary>Leads to the shop. During a happy hour it tells of what is doubled, one kind after the other.</summary>
public sealed class ShopButton : DefaultButton
{
    private const int RotationDelay = 20;

    public SwitchViewController? defaultView, saleView;
    public Image? saleButtonGraphic;
    public SkinableImage? arrow, extraIcon;
    public SkinableText? multi;
    public ParticleEmitter? particles;

    private Routine? _displayRoutine;

    protected override void OnCreate()
    {
        base.OnCreate();
        SceneObject.SetActive(App.Instance.Scenes.Helper.HasShop);
    }

    protected override void OnEnable()
    {
        if (Feature.Instance is not { } shop) return;
        shop.Updated += Refresh;
        Refresh(shop);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Feature.Instance?.Updated -= Refresh;
        // Forgotten here so that Refresh starts a new routine when the button is enabled again.
        _displayRoutine = null;
    }

    protected override void ActualClick() => Feature.OpenShop(ShopCategory.None);

    public void SetButtonToNormal() => defaultView!.Activate(true);

    private void Refresh(Feature shop)
    {
        // A routine that still runs is left alone, since it reads the active kinds itself on its
        // next turn.
        if (!shop.AnyPaymentMultisActive) SetButtonToNormal();
        else if (_displayRoutine is not { IsRunning: true }) _displayRoutine = StartRoutine(Rotate(shop));
    }

    private IEnumerator<Wait> Rotate(Feature shop)
    {
        for (int turn = 0; shop.AnyPaymentMultisActive; turn++)
        {
            // Read anew each turn, because a heartbeat or an expiry can change the set during the
            // wait.
            var kinds = shop.ActivePaymentMultipliers.Keys.ToArray();
            // With chips, jokers and spins, turn 2 lands on spins and moves on to 3, which is
            // chips again; with spins alone, the remainder is 0 both times and spins stay.
            var kind = kinds[turn % kinds.Length];
            // Spins have their turn only when there is nothing else.
            if (kind == PaymentMultipliers.FreeSpins) kind = kinds[++turn % kinds.Length];
            SetButtonStyle(kind, shop.ActivePaymentMultipliers[kind].Value);
            yield return Wait.Seconds(RotationDelay);
        }
        _displayRoutine = null;
        SetButtonToNormal();
    }

    private void SetButtonStyle(PaymentMultipliers kind, float factor)
    {
        // Jokers becomes "jokers", which completes both picture addresses below, so renaming an
        // enum member changes which pictures are loaded.
        var name = kind.ToString().ToLowerInvariant();
        saleView!.Activate(true);
        this.DelayActionByFrame(() => particles?.Play());
        saleButtonGraphic.Shine(1, 0.5f);
        extraIcon!.Address = "shop/side-nav-bar/booster_icon_" + name;
        // Two loops there and back bring the icon to its former size after 0.6 seconds.
        extraIcon.Transform.ScaleTo(1.2f, 0.3).SetEase(Ease.InOutSine).SetLoops(2, LoopKind.Yoyo);
        extraIcon.Glow(0.2);
        arrow!.Address = "shop/side-nav-bar/booster_arrow_" + name;
        arrow.Transform.ScaleTo(new Vector3(-0.6f, 0.6f, 0.6f), 0.2).SetDelay(0.3).SetLoops(2, LoopKind.Yoyo).OnStart(() => arrow.Glow(0.2, 0.2f));
        multi!.Value = factor.ToFactorText();
    }
}
