using Source.Core.Data;
using Source.Network.Endpoints.CosmeticItems;
using GroupType = Source.Network.Endpoints.CosmeticItems.AvatarCosmeticData.GroupType;

namespace Source.Features.Profile.Components;

/// <summary>The mirror: shows what is tried on, and lets the player wear it, or buy first what is not his.</summary>
public sealed class AvatarPreviewShop : Component
{
    public Avatar? previewAvatar;
    public CosmeticsList? cosmeticsList;
    public SceneObject? hatCheck, frameCheck, effectCheck;
    public DefaultButton? saveButton, buyButton, resetButton;
    public SkinableText? buyText;

    /// <summary>For what is new in the wardrobe.</summary>
    public ParticleEmitter? confetti;

    private int _totalCost;
    private bool _isBusy;
    private UserData _userData = null!;
    private AvatarCosmeticData[]? _tried;

    protected override void OnCreate()
    {
        _userData = App.Instance.Data.User;
        // A new picture, or a popup that closes, must not undress the mirror: what it shows is what is bought.
        previewAvatar!.AvatarDataChanged += _ =>
        {
            if (_tried != null) previewAvatar.AvatarCosmetics = _tried;
        };
    }

    /// <summary>Before the wardrobe is open nobody knows what he would be wearing.</summary>
    protected override void OnStart()
    {
        if (_tried == null) saveButton!.Disabled = resetButton!.Disabled = true;
    }

    public void PreviewAvatar(AvatarCosmeticData[] items)
    {
        _totalCost = items.Where(item => !item.Purchased).Sum(item => item.JokerPrice);
        saveButton!.SceneObject.SetActive(_totalCost <= 0);
        buyButton!.SceneObject.SetActive(_totalCost > 0);
        if (_totalCost > 0) buyText!.Value = $"{_totalCost} {TextIcons.Joker} {App.Instance.Localization.GetTranslatedText("avatar.buy")}";
        hatCheck!.SetActive(items.Any(item => item.Group == GroupType.Hat));
        frameCheck!.SetActive(items.Any(item => item.Group == GroupType.Frame));
        effectCheck!.SetActive(items.Any(item => item.Group == GroupType.Effect));
        resetButton!.Disabled = items.Length == 0;
        saveButton.Disabled = cosmeticsList!.SelectedCosmetics.IsSameContent(_userData.EquippedCosmetics);
        previewAvatar!.AvatarCosmetics = _tried = items;
    }

    private string[] Slugs => [.. (previewAvatar!.AvatarCosmetics ?? []).Select(item => item.ItemSlug ?? "")];

    public void ActivateCosmetics() => Activate(Slugs);

    private void Activate(string[] slugs) => new AvatarItemsActivateRequest(slugs).Request(answer =>
    {
        if (!this.IsAlive()) return;
        _ = Jukebox.PlayOneShot("profile/sounds/wear");
        // He may have tried on something else meanwhile.
        cosmeticsList!.PreviewCosmeticSelection();
    }, _ => AvatarImageUpload.TellFailure());

    public void BuyCosmetics()
    {
        if (_isBusy || _userData.TryJokerBailout(_totalCost, () => { })) return;
        _isBusy = true;
        var slugs = Slugs;
        new AvatarItemsBuyRequest(slugs).ForceRequest(answer =>
        {
            _isBusy = false;
            if (this.IsAlive())
            {
                _ = Jukebox.PlayOneShot("profile/sounds/bought");
                confetti?.Play();
                cosmeticsList!.UpdateCosmeticsProperties(answer.CosmeticsUser);
                // From now on it is his, also if he cannot put it on.
                cosmeticsList.PreviewCosmeticSelection();
            }
            Activate(slugs);
        }, _ =>
        {
            _isBusy = false;
            AvatarImageUpload.TellFailure();
        });
    }
}
