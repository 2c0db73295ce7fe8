/*
 * Holds the catalog of cosmetics, the shelf item for each, and the player's choice of at most one
 * hat, frame and effect. Load fetches the catalog, builds the shelf through CosmeticsData and
 * takes over what is worn. Each later choice goes through ShowSelection, which marks the shelf and
 * passes the chosen items to AvatarPreviewShop. The shop calls back after a purchase, so that the
 * changed items replace the old ones here.
 */
using Source.Network.Endpoints.CosmeticItems;
using GroupType = Source.Network.Endpoints.CosmeticItems.AvatarCosmeticData.GroupType;

namespace Source.Features.Profile.Components;

/// <summary>What the shelves show. The kinds have the values of the groups that they let through.</summary>
[Flags]
public enum CosmeticFilter { Bought = 1, Hats = 2, Frames = 4, Effects = 8, Tournament = 16 }

/// <summary>The wardrobe: everything there is to wear, and what the player has chosen, one of each kind.</summary>
public sealed class CosmeticsList : Component
{
    public AvatarPreviewShop? avatarPreviewShop;
    public Cosmetic? cosmeticsPrefab;

    /// <summary>Says that the wardrobe could not be had, and offers another try.</summary>
    public SceneObject? failed;
    public CosmeticFilter filter = CosmeticFilter.Hats | CosmeticFilter.Frames | CosmeticFilter.Effects;

    /// <summary>
    /// Shelf items with their scene objects; built and emptied together with the catalog.
    /// </summary>
    private readonly Dictionary<Cosmetic, SceneObject> _items = [];
    private AvatarCosmeticData? _selectedHat, _selectedFrame, _selectedEffect;
    private AvatarCosmeticData[] _cosmeticsData = [];

    public AvatarCosmeticData[] CosmeticsData
    {
        get => _cosmeticsData;
        set
        {
            // The objects must be destroyed before the dictionary is cleared, as they are found
            // through it.
            foreach (var item in _items.Values) item.Destroy();
            _items.Clear();
            _cosmeticsData = value;
            InstantiateCosmeticItems();
            // New copies know nothing of the filter, so it is applied again.
            SortCosmeticList(filter);
        }
    }

    public CosmeticFilter Filter
    {
        get => filter;
        set => SortCosmeticList(filter = value);
    }

    /// <summary>
    /// Hat, frame, effect in this order, without the kinds that are not chosen; empty when nothing
    /// is.
    /// </summary>
    public AvatarCosmeticData[] SelectedCosmetics => [.. new[] { _selectedHat, _selectedFrame, _selectedEffect }.OfType<AvatarCosmeticData>()];

    protected override void OnStart() => Load();

    /// <summary>Also the button of the message that it failed.</summary>
    public void Load()
    {
        failed?.SetActive(false);
        new AvatarItemsGetRequest().ForceRequest(answer =>
        {
            if (!this.IsAlive()) return;
            CosmeticsData = answer.CosmeticsCatalog;
            // Searches the new catalog, so CosmeticsData must be set first. Null when nothing of
            // the group is worn.
            AvatarCosmeticData? Worn(GroupType group) => Array.Find(_cosmeticsData, item => item.Equipped && item.Group == group);
            (_selectedHat, _selectedFrame, _selectedEffect) = (Worn(GroupType.Hat), Worn(GroupType.Frame), Worn(GroupType.Effect));
            ShowSelection();
        }, _ =>
        {
            if (this.IsAlive()) failed?.SetActive(true);
        });
    }

    private void InstantiateCosmeticItems()
    {
        foreach (var data in _cosmeticsData)
        {
            var item = cosmeticsPrefab!.Copy(SceneObject);
            item.SceneObject.Name = data.ItemSlug ?? "";
            (item.CosmeticsList, item.CosmeticData) = (this, data);
            _items[item] = item.SceneObject;
        }
    }

    /// <summary>
    /// Shows or hides items and leaves their order alone. With Hats and Bought the value is 2 + 1 =
    /// 3: a hat (2) passes the first test but must also be purchased, while a frame (4) gives 3
    /// &amp; 4 = 0 and is hidden. Without Bought the purchase does not matter.
    /// </summary>
    private void SortCosmeticList(CosmeticFilter shown)
    {
        foreach (var (item, place) in _items)
            place.SetActive(((int)shown & (int)item.CosmeticData.Group) != 0 && (!shown.HasFlag(CosmeticFilter.Bought) || item.CosmeticData.Purchased));
    }

    public void SetFilterHats(bool isOn) => SetFilter(CosmeticFilter.Hats, isOn);
    public void SetFilterFrames(bool isOn) => SetFilter(CosmeticFilter.Frames, isOn);
    public void SetFilterEffects(bool isOn) => SetFilter(CosmeticFilter.Effects, isOn);
    public void SetFilterBought(bool isOn) => SetFilter(CosmeticFilter.Bought, isOn);

    /// <summary>
    /// Goes through the property so that the shelf follows at once. From 2 + 4 + 8 = 14, switching
    /// frames off leaves 10, and switching them on again gives 14.
    /// </summary>
    private void SetFilter(CosmeticFilter flag, bool isOn) => Filter = isOn ? filter | flag : filter & ~flag;

    /// <summary>Puts it on in the mirror, in the place of another one of its kind; the same once more takes it off.</summary>
    public void SelectCosmetic(AvatarCosmeticData item)
    {
        // Nothing chosen yet differs from the item, so the item is taken. An item of a group that
        // is not named below leaves the choice as it was.
        AvatarCosmeticData? Choose(AvatarCosmeticData? now) => item.Equals(now) ? null : item;
        if (item.Group == GroupType.Hat) _selectedHat = Choose(_selectedHat);
        else if (item.Group == GroupType.Frame) _selectedFrame = Choose(_selectedFrame);
        else if (item.Group == GroupType.Effect) _selectedEffect = Choose(_selectedEffect);
        ShowSelection();
    }

    public void ClearSelection()
    {
        _selectedHat = _selectedFrame = _selectedEffect = null;
        ShowSelection();
    }

    private void ShowSelection()
    {
        MarkSelectedItemsWithCheckMark();
        PreviewCosmeticSelection();
    }

    public void MarkSelectedItemsWithCheckMark()
    {
        // Taken once before the loop, because each read of the property builds a new array.
        var selected = SelectedCosmetics;
        foreach (var item in _items.Keys) item.Selected = selected.Contains(item.CosmeticData);
    }

    /// <summary>
    /// The shop works out price and buttons from this array, so it must be called again when the
    /// chosen items change.
    /// </summary>
    public void PreviewCosmeticSelection() => avatarPreviewShop!.PreviewAvatar(SelectedCosmetics);

    /// <summary>What was bought has no price any more, neither on the shelf nor in the mirror.</summary>
    public void UpdateCosmeticsProperties(AvatarCosmeticData[] changed)
    {
        // Gives the changed version of an item, or the item itself when it is not among the
        // changed.
        AvatarCosmeticData New(AvatarCosmeticData old) => Array.Find(changed, old.Equals) ?? old;
        (_selectedHat, _selectedFrame, _selectedEffect) =
            (_selectedHat is { } hat ? New(hat) : null, _selectedFrame is { } frame ? New(frame) : null, _selectedEffect is { } effect ? New(effect) : null);
        // Sets the field and not the property, which would destroy and rebuild the whole shelf.
        _cosmeticsData = [.. _cosmeticsData.Select(New)];
        // Only changed items get new data, since setting it loads the look again.
        foreach (var item in _items.Keys)
            if (Array.Find(changed, item.CosmeticData.Equals) is { } data) item.CosmeticData = data;
        // A purchase can change what the Bought filter lets through.
        SortCosmeticList(filter);
    }
}
