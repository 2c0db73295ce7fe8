using System.Numerics;
using Newtonsoft.Json;
using Source.AssetManagement.DLC;
using Source.Core.Data;
using Source.Network.Endpoints.CosmeticItems;
using GroupType = Source.Network.Endpoints.CosmeticItems.AvatarCosmeticData.GroupType;

namespace Source.Components.Common;

/// <summary>A player's picture with what he wears: the signed-in player, whose changes it follows, or anybody else.</summary>
public sealed class Avatar : Component
{
    /// <summary>Shows the signed-in player.</summary>
    public bool userAvatar = true;

    /// <summary>Follows what the signed-in player puts on.</summary>
    public bool autoUpdateCosmetics = true;
    public RemoteImage? remoteImg;

    /// <summary>Shown while there is no picture, and when it cannot be had.</summary>
    public Sprite? fallbackAvatar;

    /// <summary>The same for the signed-in player, who finds himself by it in lists of others.</summary>
    public Sprite? ownFallbackAvatar;

    /// <summary>The air around the fallback picture, as a part of the whole: photographs fill the ring, motifs need room.</summary>
    public float fallbackMargin;

    /// <summary>Each holds what is worn there as its first child.</summary>
    public Box? hat, frame, effect;

    /// <summary>When it is not given, the label of the plate "level", if there is one.</summary>
    public SkinableText? levelText;

    private UserData? _userData;
    private AvatarCosmeticData[]? _avatarCosmetics;
    private string _playerId = "", _pictureAddress = "";
    private int _refresh;

    /// <summary>Another appearance shows; none after a reset.</summary>
    public event Action<AvatarData?>? AvatarDataChanged;

    /// <summary>How the backend describes a player's appearance.</summary>
    public sealed class AvatarData
    {
        [JsonProperty("_id")] public string? Id { get; set; }
        public AvatarCosmeticData[] Cosmetics { get; set; } = [];
        public string? AvatarUrl { get; set; }
        public string? Name { get; set; }
        public League League { get; set; } = new();

        /// <summary>0 when it is not known.</summary>
        public int Level { get; set; }
    }

    public sealed class League
    {
        public int Division { get; set; }
    }

    public bool IsUserAvatar => userAvatar;
    public AvatarData? CurrentAvatarData { get; set; }

    /// <summary>What is worn, one thing of each group.</summary>
    public AvatarCosmeticData[]? AvatarCosmetics
    {
        get => _avatarCosmetics;
        set
        {
            if (value != null && _avatarCosmetics != null && value.SequenceEqual(_avatarCosmetics)) return;
            _avatarCosmetics = value;
            _ = DressAsync(value ?? [], ++_refresh);
        }
    }

    public string? AvatarImageUrl { set => SetAvatarImage(value); }

    // ---- whom it shows

    protected override void OnCreate()
    {
        if (userAvatar) _userData = App.Instance.Data.User;
        levelText ??= SceneObject.Find("level/label")?.GetComponent<SkinableText>();
        remoteImg?.OnLoaded += OnPictureLoaded;
        if (_pictureAddress == "") ShowFallback();
    }

    /// <summary>The picture hides itself when it is made, after its parents.</summary>
    protected override void OnStart()
    {
        if (remoteImg is { IsLoaded: false }) remoteImg.Show();
    }

    protected override void OnEnable()
    {
        if (_userData != null)
        {
            _userData.Updated += OnUserUpdated;
            _userData.AvatarChanged += OnUserAvatarChanged;
            CurrentAvatarData ??= new AvatarData();
            CurrentAvatarData.League.Division = -1;
            (CurrentAvatarData.AvatarUrl, CurrentAvatarData.Cosmetics) = (_userData.Avatar, _userData.EquippedCosmetics);
            UpdateAppearance(CurrentAvatarData);
            return;
        }
        AvatarDataCache.AvatarDataChanged += OnPlayersChanged;
        if (_playerId != "") ShowPlayer(_playerId);
    }

    protected override void OnDisable()
    {
        AvatarDataCache.AvatarDataChanged -= OnPlayersChanged;
        if (_userData == null) return;
        _userData.Updated -= OnUserUpdated;
        _userData.AvatarChanged -= OnUserAvatarChanged;
    }

    protected override void OnDestroy() => remoteImg?.OnLoaded -= OnPictureLoaded;

    private void OnUserUpdated(UserData user)
    {
        if (!autoUpdateCosmetics || CurrentAvatarData == null) return;
        CurrentAvatarData.Cosmetics = user.EquippedCosmetics;
        UpdateAppearance(CurrentAvatarData);
    }

    private void OnUserAvatarChanged(UserData user)
    {
        if (CurrentAvatarData == null) return;
        CurrentAvatarData.AvatarUrl = user.Avatar;
        UpdateAppearance(CurrentAvatarData);
    }

    /// <summary>Shows somebody of whom only the id is known. All avatars that ask in one frame share one request.</summary>
    public void ShowPlayer(string userId)
    {
        _playerId = userId;
        if (AvatarDataCache.TryGet(userId, out var data))
        {
            UpdateAppearance(data);
            return;
        }
        UpdateAppearance(null);
        AvatarDataCache.LoadSoon(userId);
    }

    private void OnPlayersChanged(string[] ids)
    {
        if (_playerId != "" && ids.Contains(_playerId) && AvatarDataCache.TryGet(_playerId, out var data)) UpdateAppearance(data);
    }

    public void SetFromAvatarData(AvatarData playerAvatar)
    {
        _playerId = "";
        UpdateAppearance(playerAvatar);
    }

    /// <summary>Nobody: the fallback picture, and nothing worn.</summary>
    public void Reset()
    {
        _playerId = "";
        UpdateAppearance(null);
    }

    private void UpdateAppearance(AvatarData? data)
    {
        CurrentAvatarData = data;
        SetAvatarImage(data?.AvatarUrl);
        AvatarCosmetics = data?.Cosmetics;
        if (data is { Level: > 0 }) levelText?.Value = data.Level.ToChipString();
        AvatarDataChanged.InvokeEach(data);
    }

    // ---- the picture

    /// <summary>Addresses that are not absolute belong to the web site.</summary>
    public static string? FullAddress(string? address) =>
        string.IsNullOrEmpty(address) || address.StartsWith("http", StringComparison.OrdinalIgnoreCase)
            ? address
            : $"{StaticUrlsConfig.Current.websiteUrl.TrimEnd('/')}/{address.TrimStart('/')}";

    private void SetAvatarImage(string? address)
    {
        address = FullAddress(address) ?? "";
        if (address != "" && address == _pictureAddress) return;
        _pictureAddress = address;
        // Until the new one is there, nobody else's face.
        remoteImg?.urlPath = "";
        ShowFallback();
        if (address != "") _ = remoteImg?.LoadUrl(address);
    }

    private bool ShowsUser => userAvatar || CurrentAvatarData?.Id is { Length: > 0 } id && id == App.Instance.UserId;

    private void ShowFallback()
    {
        if (remoteImg == null) return;
        remoteImg.Texture = null;
        remoteImg.Sprite = ShowsUser && ownFallbackAvatar != null ? ownFallbackAvatar : fallbackAvatar;
        Fit(fallbackMargin);
        remoteImg.Show();
    }

    private void OnPictureLoaded(bool isPicture)
    {
        if (isPicture) Fit(0);
        else ShowFallback();
    }

    private void Fit(float margin)
    {
        if (fallbackMargin > 0) (remoteImg!.Box.AnchorMin, remoteImg.Box.AnchorMax) = (new Vector2(margin), new Vector2(1 - margin));
    }

    // ---- what is worn

    private Box? AnchorOf(GroupType group) => group switch
    {
        GroupType.Hat => hat,
        GroupType.Frame => frame,
        GroupType.Effect => effect,
        _ => null,
    };

    /// <summary>Puts things on one after the other. A newer call takes over, and what cannot be had is left out until it comes.</summary>
    private async Task DressAsync(AvatarCosmeticData[] cosmetics, int refresh)
    {
        if (!this.IsAlive() || refresh != _refresh) return;
        var worn = new HashSet<GroupType>();
        foreach (var item in cosmetics)
        {
            if (AnchorOf(item.Group) is not { } anchor) continue;
            try
            {
                var address = GetCosmeticAddress(item);
                if (await DLCManager.GetAssetBundleAsync(address) is not { } bundle)
                {
                    DLCManager.WhenComes(address, () => _ = DressAsync(cosmetics, refresh));
                    continue;
                }
                try
                {
                    if (!this.IsAlive() || refresh != _refresh) return;
                    if (bundle.LoadAsset<SceneObject>("cosmetic") is not { } template) continue;
                    TakeOff(anchor);
                    template.Copy(anchor.SceneObject).Name = address;
                    worn.Add(item.Group);
                }
                finally
                {
                    DLCManager.ReleaseBundle(bundle);
                }
            }
            catch (Exception e)
            {
                Log.Error(e, this, null);
            }
        }
        if (!this.IsAlive() || refresh != _refresh) return;
        foreach (var group in (GroupType[])[GroupType.Hat, GroupType.Frame, GroupType.Effect])
            if (!worn.Contains(group)) TakeOff(AnchorOf(group));
    }

    private static void TakeOff(Box? anchor)
    {
        if (anchor is { SceneObject.Children: [var worn, ..] }) worn.Destroy();
    }

    public static string GetCosmeticAddress(AvatarCosmeticData cosmeticData)
    {
        var address = "avatar-cosmetics/" + cosmeticData.ItemSlug;
        Log.Breadcrumb($"Requested Cosmetic: '{address}' of type '{cosmeticData.Group}'");
        return address;
    }

    /// <summary>Something to wear as an object of its own, for shops and rewards. When it cannot be had, the object is empty.</summary>
    public static async Task<SceneObject> InstantiateCosmeticAsync(AvatarCosmeticData cosmeticData, SceneObject? parent)
    {
        if (await DLCManager.GetAssetBundleAsync(GetCosmeticAddress(cosmeticData)) is { } bundle)
            try
            {
                if (bundle.LoadAsset<SceneObject>("cosmetic") is { } template) return template.Copy(parent);
            }
            catch (Exception e)
            {
                Log.Error(e);
            }
            finally
            {
                DLCManager.ReleaseBundle(bundle);
            }
        return new SceneObject("cosmetic", parent);
    }
}
