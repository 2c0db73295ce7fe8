/*
 * Shows one item of the wardrobe with its price and look, and hands a tap to the CosmeticsList.
 * Setting CosmeticData starts loading the look in the background. The item does not decide whether
 * it is selected; the list sets that after each choice.
 */
using Source.Network.Endpoints.CosmeticItems;

namespace Source.Features.Profile.Components;

/// <summary>Something to wear, on the shelf. A tap tries it on or takes it off.</summary>
public sealed class Cosmetic : DefaultButton
{
    public SceneObject? selected;
    public SkinableText? price;
    public Box? previewCenter;

    /// <summary>Light behind what the mirror shows.</summary>
    public SceneObject? glow;

    private AvatarCosmeticData _cosmeticData = new();
    /// <summary>
    /// Number of the latest load, by which an older one sees that it is outdated.
    /// </summary>
    private int _look;

    public CosmeticsList? CosmeticsList { get; set; }

    public AvatarCosmeticData CosmeticData
    {
        get => _cosmeticData;
        set
        {
            _cosmeticData = value;
            _ = UpdateAppearanceAsync();
        }
    }

    public bool Selected
    {
        get => selected!.ActiveSelf;
        set
        {
            selected!.SetActive(value);
            glow?.SetActive(value);
        }
    }

    private async Task UpdateAppearanceAsync()
    {
        int look = ++_look;
        price!.Value = _cosmeticData.JokerPrice == 0 ? "" : $"{_cosmeticData.JokerPrice.ToChipString()} {TextIcons.Joker}";
        var shown = await Avatar.InstantiateCosmeticAsync(_cosmeticData, null);
        // If the data is set twice quickly, the first load holds 1 while _look is 2, so its late
        // result is destroyed and cannot replace the newer look.
        if (!this.IsAlive() || look != _look)
        {
            shown.Destroy();
            return;
        }
        // The old look is removed only now, so the place is not empty during loading.
        previewCenter!.SceneObject.DestroyChildren();
        shown.SetParent(previewCenter.SceneObject, keepWorldPlace: false);
    }

    protected override void ActualClick() => CosmeticsList?.SelectCosmetic(_cosmeticData);
}
