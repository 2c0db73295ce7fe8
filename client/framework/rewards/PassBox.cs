using Source.Components.Touch;

namespace Source.Components.Common;

/// <summary>A pass that is sold.</summary>
public abstract class PassOffer
{
    public string? Slug { get; set; }

    /// <summary>In cents.</summary>
    public int MobileUsdPrice { get; set; }
    public List<SerializedReward> Details { get; set; } = [];

    /// <summary>Chips without those that come with something else.</summary>
    public long ChipsOnlyTotal { get; set; }
    public long ChipsTotal { get; set; }
}

/// <summary>A pass on sale: one side tells what it is about and what it costs, the other lists all that it brings.</summary>
public abstract class PassBox : Component
{
    private const int ShortInARow = 2;
    private const float Faded = 0.5f;

    /// <summary>It stands alone, and has a picture of its own.</summary>
    public bool singleOffer;
    public BuyButton? buyButton;
    public SkinableImage? checkmark, rewardTeaser;
    public LocalizedText? title, subTitle;

    /// <summary>Something to wear that comes with it.</summary>
    public RewardItem? avatarAnimation;
    public SceneObject? info, details, content, rowPrefab;
    public RewardRow? rewardLongPrefab, rewardShortPrefab;

    private PassOffer? _offer;

    /// <param name="chips">All of them, as the title tells it.</param>
    /// <param name="isDisabled">The player can't buy it, or not any more.</param>
    protected void Show(PassOffer offer, string chips, string picture, bool isBought, bool isDisabled)
    {
        _offer = offer;
        title!.SetReplacements("amount", chips, "", "");
        subTitle!.SetReplacements("chipsOnly", offer.ChipsOnlyTotal.ToChipString(), "otherChips", (offer.ChipsTotal - offer.ChipsOnlyTotal).ToChipString());
        checkmark!.SceneObject.SetActive(isBought);
        bool isOffered = !isBought && !isDisabled;
        buyButton!.SceneObject.SetActive(isOffered);
        if (isOffered) buyButton.SetBaseDataAndRetrievePrice(offer.MobileUsdPrice, offer.Slug, null);
        rewardTeaser!.Address = picture;
        var worn = offer.Details.Find(reward => reward.Type == "Cosmetic");
        avatarAnimation?.SceneObject.SetActive(worn != null);
        if (worn != null) avatarAnimation?.Reward = worn.ToReward();
        GetComponent<CanvasGroup>()?.Alpha = isDisabled && !isBought ? Faded : 1;
    }

    public void ShowDetails()
    {
        CreateDetails();
        info!.SetActive(false);
        details!.SetActive(true);
    }

    public void HideDetails()
    {
        info!.SetActive(true);
        details!.SetActive(false);
    }

    /// <summary>Two short entries share a row, long ones have one each.</summary>
    public void CreateDetails()
    {
        content!.DestroyChildren();
        SceneObject? row = null;
        int inRow = 0;
        foreach (var reward in _offer!.Details.Select(reward => reward.ToReward()))
        {
            var key = reward.Key.ToLowerInvariant();
            bool isLong = key == "cosmetic" || key.StartsWith("dbcurrency", StringComparison.Ordinal) || key.StartsWith("paymentbox", StringComparison.Ordinal);
            if (isLong || row == null || inRow == ShortInARow) (row, inRow) = (rowPrefab!.Copy(content), 0);
            (isLong ? rewardLongPrefab! : rewardShortPrefab!).Copy(row).Initialize(reward);
            inRow++;
            if (isLong) row = null;
        }
    }
}

/// <summary>Sells a pass: one, or a larger one beside it.</summary>
public abstract class PassScene<T> : SceneController where T : PassBox
{
    public SwapButton? showDetailsButton;
    public T? box1, box2;

    public override void Initialize(SceneParameter parameter)
    {
        showDetailsButton!.Activated += OnShowDetailsButtonOnActivated;
        showDetailsButton.Deactivated += OnShowDetailsButtonOnDeactivated;
    }

    public void OnShowDetailsButtonOnActivated()
    {
        box1!.ShowDetails();
        box2?.ShowDetails();
    }

    public void OnShowDetailsButtonOnDeactivated()
    {
        box1!.HideDetails();
        box2?.HideDetails();
    }
}

/// <summary>One kind of reward that a pass brings.</summary>
public class RewardRow : Component
{
    public RewardItem? rewardItem;

    public virtual void Initialize(RewardHelper.Reward reward) => rewardItem!.Reward = reward;
}
