/*
 * Keeps the player's identity, purses, level, avatar, inventory and shop bonus. Whole user blocks
 * come in through Set, single values through the property setters. An answer can arrive after a
 * newer push, so chips, jokers, level and shop bonus are stamped from the rising News counter when
 * they change, and an answer's value is skipped if its stamp is newer than the request. Callers
 * therefore read News before they send and hand it over as newsBefore; a Set without it takes
 * everything.
 */
using Source.Core.Data.Inventory;
using Source.Core.KpiManagement;
using Source.Network.Endpoints.Bonuses;
using Source.Network.Endpoints.CosmeticItems;
using Source.Network.Endpoints.Heartbeat;
using Source.Network.Endpoints.Heartbeat.Response;
using Source.Network.Endpoints.Inventory;
using Source.Network.Endpoints.Shop;

namespace Source.Core.Data;

/// <summary>The client's one picture of the signed-in player. Screens follow its <see cref="BaseUpdateableData{T}.Updated"/>.</summary>
public sealed class UserData : BaseUpdateableData<UserData>
{
    public enum UserStatus { Active, Banned, Pending }

    /// <summary>Accounts without an address get one of this domain from the backend.</summary>
    private const string PlaceholderMailDomain = "@guest.pellora.example";

    /// <summary>
    /// Names the one waiting balance change: ChangeWalletLater starts it and TakeChips cancels it,
    /// so both must use the same id.
    /// </summary>
    private const string LateWallet = "slot_win_wallet_update_delay";

    /// <summary>
    /// The value of News at the last change of each; 0 until then, so a first answer is taken.
    /// Example: a heartbeat leaves at News 5, then a push sets the chips and stamps them 6. The
    /// answer comes with newsBefore 5: 6 is newer, so its chips are skipped, while jokers stamped 3
    /// are taken.
    /// </summary>
    private int _chipsNews, _jokerNews, _levelNews, _shopBonusNews;
    private long _walletChips;
    private int _walletJoker, _walletReal, _level;
    private float _levelProgress;
    private bool _isMaxLevel;
    private string _localeLong = "", _avatar = "";
    private AvatarCosmeticData[] _equippedCosmetics = [];

    /// <summary>
    /// The inventory and the shop bonus keep this object and call its Dirty, so their changes reach
    /// the same listeners as the player's own.
    /// </summary>
    public UserData()
    {
        Inventory = new InventoryData(this);
        DailyShopBonus = new ShopBonus(this);
        Subscriptions = new UserSubscriptions(this);
    }

    public event Action<UserData>? AvatarChanged;
    public event Action? LevelChanged;

    public string Id { get; private set; } = "";
    /// <summary>
    /// False until the first user block has been taken, because nothing but Set writes the Id.
    /// </summary>
    public bool IsSet => Id.Length > 0;
    public string? DeviceId { get; set; }
    public string UserName { get; private set; } = "";
    public string Email { get; private set; } = "";
    public bool HasRealEmail => !Email.EndsWith(PlaceholderMailDomain, StringComparison.OrdinalIgnoreCase);
    public string Gender { get; private set; } = "";
    public UserStatus Status { get; private set; }
    public string GeoCountry { get; private set; } = "";
    public bool IsAdmin { get; private set; }
    public bool SupportBlock { get; private set; }
    public bool IsFacebookConnected { get; private set; }
    public bool IsSsoUser { get; private set; }
    public bool IsRegistered => IsFacebookConnected || IsSsoUser;

    /// <summary>He can come back from any device; a guest only from this one.</summary>
    public bool HasAccount => IsRegistered || HasRealEmail;
    public DateTime Created { get; private set; } = DateTime.UnixEpoch;
    public int Payments { get; private set; }
    public string PaymentsSum { get; private set; } = "";
    public bool IsPayUser { get; private set; }
    public int InterstitialGroup { get; private set; }
    public bool NewsletterOptIn { get; private set; }
    public int PurgeDateTimestamp { get; private set; }

    /// <summary>When the account will be deleted; none when it stays.</summary>
    public DateTime? PurgeDate => PurgeDateTimestamp == 0 ? null : UnixTime.ToDateTime(PurgeDateTimestamp);

    public string FreshDeskRecoveryId { get; private set; } = "";
    public string Casino { get; private set; } = "";
    public string Affiliate { get; private set; } = "";
    public string CoBrand { get; private set; } = "";
    public bool IsHighroller { get; private set; }
    public RewardHelper.LevelUpRewardParams[] LevelRewardCards { get; private set; } = [];
    public InventoryData Inventory { get; }
    public ShopBonus DailyShopBonus { get; }
    public UserSubscriptions Subscriptions { get; }

    public string LocaleLong { get => _localeLong; set => Set(ref _localeLong, value); }

    /// <summary>Counts what pushes and answers say about purses and level. A heartbeat that was sent before takes none of it back.</summary>
    internal int News { get; private set; }

    /// <summary>Something else that a heartbeat from before takes back no more.</summary>
    internal int NoteNews() => ++News;

    public long WalletChips
    {
        get => _walletChips;
        set
        {
            // Stamped even when the balance is the same, since an equal but newer balance still
            // outranks an older answer.
            _chipsNews = ++News;
            TakeChips(value);
        }
    }

    /// <summary>
    /// Writes the balance without a stamp. Set comes here directly, because an answer's balance
    /// that counted as news would shut out the chips of other answers already on their way.
    /// </summary>
    private void TakeChips(long value)
    {
        // Whoever knows the balance now knows better than a message that is still waiting.
        if (App.Instance.IsAlive()) App.Instance.ClearDelayedActionWithId(LateWallet);
        Set(ref _walletChips, value);
    }

    /// <summary>Jokers, the second currency.</summary>
    public int WalletJoker
    {
        get => _walletJoker;
        set
        {
            _jokerNews = ++News;
            Set(ref _walletJoker, value);
        }
    }

    public int WalletReal { get => _walletReal; set => Set(ref _walletReal, value); }

    public float LevelProgress
    {
        get => _levelProgress;
        set
        {
            _levelNews = ++News;
            Set(ref _levelProgress, value);
        }
    }

    public bool IsMaxLevel { get => _isMaxLevel; set => Set(ref _isMaxLevel, value); }
    public AvatarCosmeticData[] EquippedCosmetics { get => _equippedCosmetics; set => Set(ref _equippedCosmetics, value); }

    public string Avatar
    {
        get => _avatar;
        set
        {
            // Each user block writes the avatar, so only a real change may raise AvatarChanged.
            if (_avatar == value) return;
            _avatar = value;
            AvatarChanged.InvokeEach(this);
            Dirty();
        }
    }

    public int Level
    {
        get => _level;
        set
        {
            // Level and LevelProgress share one stamp: news of either keeps an older answer from
            // changing both, so they stay a matching pair.
            _levelNews = ++News;
            TakeLevel(value);
        }
    }

    private void TakeLevel(int value)
    {
        // Compared before the field is overwritten. Any difference counts, also the first step
        // from 0 to the loaded level; the field is written before LevelChanged, so listeners read
        // the new level.
        bool changed = _level != value;
        Set(ref _level, value);
        if (!changed) return;
        App.Instance.KpiManager.Track(KpiManager.KpiEvent.Level);
        LevelChanged.InvokeEach();
        // Unlocks and events depend on the level.
        App.Instance.Session.Reload(false);
    }

    /// <summary>Takes the user block of an answer. What the block leaves out stays as it is.</summary>
    /// <param name="newsBefore">What <see cref="News"/> was when the answer was asked for.</param>
    public void Set(UserResponseData userData, int newsBefore = int.MaxValue)
    {
        // Checked before anything is written, so a block without an id leaves the player as he
        // was.
        if (string.IsNullOrEmpty(userData.Id)) throw new InvalidDataException("Malformed SessionResponse.User");
        Id = userData.Id;
        UserName = userData.Name ?? "";
        Email = userData.Email ?? "";
        NewsletterOptIn = userData.Newsletter == 1;
        GeoCountry = userData.GeoCountry ?? "";
        // The clamp keeps the date between 1970 and January 2038, whatever number arrives; a
        // negative one gives 1970.
        Created = DateTime.UnixEpoch.AddSeconds(Math.Clamp(userData.Created, 0, int.MaxValue));
        PurgeDateTimestamp = userData.PurgeDate ?? 0;
        IsFacebookConnected = userData.IsFbUser;
        IsSsoUser = userData.IsSsoUser;
        IsPayUser = userData.IsPayUser;
        FreshDeskRecoveryId = userData.FreshDeskRecoveryId ?? "";
        Gender = userData.Gender ?? "";
        Casino = userData.Casino ?? "";
        Affiliate = userData.Affiliate ?? "";
        CoBrand = userData.CoBrand ?? "";
        IsAdmin = userData.UserGroup == "admin";
        SupportBlock = userData.SupportBlock == 1;
        // A missing or unknown status counts as active.
        Status = userData.Status switch
        {
            "pending" => UserStatus.Pending,
            "banned" => UserStatus.Banned,
            _ => UserStatus.Active,
        };
        // This setter calls Dirty even for an unchanged locale, which also covers the plain
        // properties above that have no such call.
        LocaleLong = userData.Locale ?? "";
        Avatar = userData.Avatar ?? "";
        // Missing texts above become empty, but a missing level, progress, chips or jokers keeps
        // the old value. Progress and IsMaxLevel go before the level, because TakeLevel raises
        // LevelChanged and its listeners should find all three in step. The fields are set past
        // their public setters so that no stamp is made.
        if (_levelNews <= newsBefore)
        {
            IsMaxLevel = userData.MaxLevel;
            if (userData.LevelProgress is { } progress) Set(ref _levelProgress, progress);
            if (userData.Level is { } level) TakeLevel(level);
        }
        if (_chipsNews <= newsBefore && userData.Wallet?.Chips is { } chips) TakeChips(chips);
        if (_jokerNews <= newsBefore && userData.JackpotJoker is { } jokers) Set(ref _walletJoker, jokers);
        // Null cards and those for chips are dropped; without a card list the former cards stay.
        if (userData.LevelUp?.Cards is { } cards) LevelRewardCards = [.. cards.OfType<RewardHelper.LevelUpRewardParams>().Where(card => card.slug != "chips")];
        if (PurgeDateTimestamp != 0)
            App.Instance.Scenes.Conductor.Suggest(Unasked.Warning, "support/scenes/DeleteAccount", new SceneParameter("revisit", true), () => PurgeDateTimestamp != 0);
    }

    public void SetCosmetics(AvatarCosmeticData[]? cosmetics) => EquippedCosmetics = cosmetics ?? [];

    /// <summary>
    /// For a bonus that is news in itself. The stamp makes the overload below refuse the bonus of a
    /// heartbeat sent earlier.
    /// </summary>
    public void SetDailyShopBonus(DailyShopBonusResponseData? shopBonus)
    {
        _shopBonusNews = ++News;
        DailyShopBonus.Set(shopBonus);
    }

    /// <param name="newsBefore">What <see cref="News"/> was when the answer was asked for.</param>
    internal void SetDailyShopBonus(DailyShopBonusResponseData? shopBonus, int newsBefore)
    {
        if (_shopBonusNews <= newsBefore) DailyShopBonus.Set(shopBonus);
    }

    public void SetInventory(InventoryResponseData? inventory) => Inventory.Set(inventory);
    public void SetHighroller(bool isActive) => IsHighroller = isActive;
    public void SetChipsSubscription(HeartbeatResponse.SubscriptionData data) => Subscriptions.SetChipsSubscription(data);
    public void SetJokersSubscription(HeartbeatResponse.SubscriptionData data) => Subscriptions.SetJokersSubscription(data);

    /// <summary>Shows a win when the game shows it. A newer balance or a newer win replaces it.</summary>
    public void ChangeWalletLater(Action change, double seconds)
    {
        // Stamped now, not when the change runs: otherwise the balance of an answer asked for
        // before the win would be taken, and TakeChips would cancel the waiting change.
        _chipsNews = ++News;
        App.Instance.DelayActionWithId(LateWallet, change, seconds);
    }

    /// <summary>True when the player has too few jokers and was offered more.</summary>
    public bool TryJokerBailout(int jokersNeeded, Action okButtonClickedCallback)
    {
        // Having exactly enough is enough: 5 jokers for 5 needed returns false and opens nothing.
        // The callback is only handed to the popup, not called here.
        if (WalletJoker >= jokersNeeded) return false;
        App.Instance.Scenes.ShowPopupScene("jokerbailout/scenes/JokerBailout", new SceneParameter("callback", okButtonClickedCallback));
        return true;
    }

    /// <summary>
    /// Does not compare, so writing an equal value calls Dirty too; TakeLevel and Avatar make their
    /// own comparison for their events.
    /// </summary>
    private void Set<T>(ref T field, T value)
    {
        field = value;
        Dirty();
    }
}
