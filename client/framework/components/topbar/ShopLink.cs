using Engine;
using Source.Components.Common;
using Source.Core;

namespace Source.Components.TopBar;

/// <summary>Leads to the shop, and is left out while there is none.</summary>
public sealed class ShopLink : DefaultButton
{
    protected override void OnCreate()
    {
        base.OnCreate();
        SceneObject.SetActive(App.Instance.Scenes.Helper.HasShop);
    }

    protected override void ActualClick() => App.Instance.Scenes.Helper.ShowShop();
}
