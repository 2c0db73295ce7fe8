using Source.AssetManagement.Assets;
using Source.Features.RuvezezsChest.Components;
using Source.Features.RuvezezsChest.Network;
using Source.Features.RuvezezsChest.Network.Request;
using Source.Features.RuvezezsChest.Network.Response;
using Source.Features.RuvezezsChest.Network.Socket;

namespace Source.Features.RuvezezsChest;

/// <summary>The magpie's chest: three tasks open it, and it never ends.</summary>
public sealed class Feature() : BaseFeature<Feature>("ruvezezchest")
{
    /// <summary>Names the chest for requests that read or change it.</summary>
    internal const string State = "treasureHunt";

    private const string PushKey = "unknown_user_treasureHunt";

    private ChestSkins _skin = ChestSkins.NormalChest;
    private bool _isUpgrade;

    /// <summary>The chest has turned to gold, for the player has paid for it.</summary>
    public event Action? GoldChestPurchaseSuccess;

    public RuvezezsChest Chest { get; private set => Set(ref field, value); } = new();

    /// <summary>Jokers for another task before that is free.</summary>
    public int JokerPriceReRoll { get; private set => Set(ref field, value); }

    /// <summary>Jokers for the chest before its lock opens by itself.</summary>
    public int JokerPriceClaim { get; private set => Set(ref field, value); }

    /// <summary>Jokers for the red chest.</summary>
    public int JokerPriceIncrease { get; private set => Set(ref field, value); } = 1;
    public int TutorialStep { get; private set => Set(ref field, value); }

    /// <summary>Only then tasks can be swapped.</summary>
    public bool TutorialFinished { get; private set => Set(ref field, value); }

    /// <summary>What was in the last chest.</summary>
    public List<RewardHelper.Reward> Rewards { get; private set => Set(ref field, value); } = [];

    /// <summary>What the golden chest costs.</summary>
    public ChestResponse.UpgradeData? UpgradeChestData { get; private set; }

    /// <summary>The chest has become a better one, and nobody has shown that yet. Whoever asks shows it.</summary>
    public bool IsUpgrade
    {
        get
        {
            bool isUpgrade = _isUpgrade;
            _isUpgrade = false;
            return isUpgrade;
        }
    }

    /// <summary>Tasks whose keys the player has seen fly into their locks.</summary>
    internal HashSet<int> ShownKeys { get; } = [];

    // ---- its life

    protected override void OnCreate()
    {
        base.OnCreate();
        AssetManager.AddTextSheet("ruvezez_symbols");
    }

    public override string Room => "ruvezezchest";

    protected override System.Threading.Tasks.Task InitializeAsync()
    {
        App.Instance.Socket.AddParser(PushKey, new RuvezezParser());
        Learn(async () =>
        {
            if (await new TasksRequest().RequestAsync() is not { } answer) return false;
            OnRequestData(answer);
            return true;
        });
        return System.Threading.Tasks.Task.CompletedTask;
    }

    /// <summary>Before the first answer there is nothing to show.</summary>
    public void OnRequestData(ChestResponse response) => AddTeaser();

    protected override bool HasUserNotification() => Chest.CompletedTasksCount == 3;

    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "ruvezezchest/event/RuvezezGameViewTeaser", condition: () => IsUnlocked);
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "ruvezezchest/teaser/Tab Teaser", condition: () => IsUnlocked);
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "ruvezezchest/teaser/Bar Teaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "ruvezezchest/teaser/Feature Teaser");

    // ---- its screens

    public void OpenMainLayer(SceneParameter? parameters = null) => App.Instance.Scenes.ShowOverlayScene("ruvezezchest/Scenes/RuvezezsChestMain", parameters);
    public void OpenFAQLayer() => App.Instance.Scenes.ShowPopupScene("ruvezezchest/Scenes/RuvezezFAQLayer");
    public void OpenNoJokersPopup() => App.Instance.Scenes.ShowPopupScene("ruvezezchest/Scenes/NoJokersPopup");

    // ---- what the backend says; an answer without a part of it leaves that as it was

    public void SetChest(ChestResponse.Chest? chestData)
    {
        if (chestData == null) return;
        Chest.Fill(chestData);
        var skin = (ChestSkins)chestData.IsUpgraded;
        bool isNewGold = skin != _skin && skin == ChestSkins.GoldChest;
        _skin = skin;
        FollowLock();
        if (!isNewGold) return;
        _isUpgrade = true;
        GoldChestPurchaseSuccess?.Invoke();
    }

    /// <summary>Texts that tell how long the lock takes are right to the minute, and its end is news.</summary>
    private void FollowLock()
    {
        SetDirty();
        this.ClearDelayedActionWithId("lock");
        if (Chest.CanBeOpenedIn is var left && left > TimeSpan.Zero) this.DelayActionWithId("lock", FollowLock, left.TotalSeconds % 60 + 0.1);
    }

    public void SetPrices(ChestResponse.JokerPrices? priceData)
    {
        if (priceData != null) (JokerPriceClaim, JokerPriceReRoll) = (priceData.ChestClaim, priceData.TaskReroll);
    }

    /// <summary>Who needs no tutorial any more is told of none.</summary>
    public void SetTutorial(ChestResponse.ChestSequence? tutorialData)
    {
        if (tutorialData != null) TutorialStep = tutorialData.Step;
        TutorialFinished = tutorialData?.Finished ?? true;
    }

    public void SetRewards(SerializedReward[]? rewardData) => Rewards = [.. (rewardData ?? []).Select(reward => reward.ToReward())];

    public void SetUpgradeData(ChestResponse.UpgradeData? upData) => UpgradeChestData = upData ?? UpgradeChestData;

    /// <summary>Pays for the red chest.</summary>
    /// <returns>False when it stays as it was; then <paramref name="callback"/> isn't called.</returns>
    public async Task<bool> SendIncreaseRewardRequest(Action? callback = null)
    {
        if (await new RewardIncreaseRequest().RequestAsync() is not { User.Chest: not null }) return false;
        _isUpgrade = true;
        callback?.Invoke();
        return true;
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        SetDirty();
    }
}
