using Source.Features.Shop.PaymentBar;
using Source.Network.Endpoints.Purchase.Response;

namespace Source.Features.Shop.Scenes;

/// <summary>Thanks for a purchase: what it brought, and how far the next gift is.</summary>
public sealed class PurchasedScene : SceneController
{
    /// <summary>More than these need more room.</summary>
    private const int Fitting = 7;

    private const float WithoutNextGift = 60;

    /// <summary>The way to the game, in the line of the way back. Without a next gift both stand in the middle together.</summary>
    private static readonly System.Numerics.Vector2 BesideBack = new(-107, -195);

    /// <summary>The way back, from the right edge to the middle: alone, and beside the way to the game.</summary>
    private const float InTheMiddle = -302, BesidePlay = -185;

    public SceneObject? rewards;
    public RewardPrefab? rewardItemPrefab;
    public SceneObject? paymentBarContent, nextContainer;

    /// <summary>Lower when there is no next gift to show.</summary>
    public Box? popup;
    public Box? paymentBarContainer, contentBackground;
    public Bar? paymentBar;
    public LocalizedText? nextRewardText;
    public RewardPrefab? nextRewardItem;
    public SkinableText? nextRewardItemName;
    public ChipsStream? chips;

    /// <summary>Leads to the game for which spins were bought.</summary>
    public SceneObject? play;

    /// <summary>The way back: golden, or plain beside the way to the game.</summary>
    public SceneObject? back, aside;

    /// <summary>Says where spins count that belong to no game: no icon shows them.</summary>
    public SceneObject? anywhere;

    private Game? _game;

    public override void Initialize(SceneParameter parameter)
    {
        var answer = parameter.GetValueAs<ClosePurchaseResponse>("purchaseResponse") ?? new ClosePurchaseResponse();
        var goods = answer.Goods.Select(good => good.ToReward()).ToArray();
        foreach (var good in goods) rewardItemPrefab!.Copy(rewards).Reward = good;
        if (goods.Length > Fitting)
        {
            contentBackground!.Size += new System.Numerics.Vector2((goods.Length - Fitting) * rewardItemPrefab!.Box.Size.X, 0);
            contentBackground.SetAnchorPosX(0);
        }
        chips?.HoldBack(goods);
        _game = goods.Where(good => good.IsFreeSpins).Select(good => good.SerializedReward.SubType?.ToGame()).FirstOrDefault(game => game is { IsValid: true });
        anywhere?.SetActive(goods.Any(good => good.IsFreeSpins && string.IsNullOrEmpty(good.SerializedReward.SubType)));
        play?.SetActive(_game != null);
        aside?.SetActive(_game != null);
        back?.SetActive(_game == null);
        _ = Jukebox.PlayOneShot("shop/sounds/purchased");
        ShowNextGift(answer.PaymentBar is { Enabled: true } bar ? bar : null);
    }

    /// <summary>Whoever is in the game already only goes back to it.</summary>
    public void PlayGame()
    {
        var (scenes, game) = (App.Instance.Scenes, _game!);
        CloseScene();
        if (scenes.IsPlaySceneActive && scenes.PlayScene?.Game == game) scenes.CloseCurrentOverlayScene(tryShowPreviousScene: false);
        else game.Play();
    }

    private void ShowNextGift(PaymentBarStatus? status)
    {
        paymentBarContent!.SetActive(status != null);
        nextContainer!.SetActive(status != null);
        if (status == null)
        {
            popup?.Size -= new System.Numerics.Vector2(0, WithoutNextGift);
            play?.Box.AnchoredPosition = BesideBack;
            aside?.Box.SetAnchorPosX(BesidePlay);
            back?.Box.SetAnchorPosX(InTheMiddle);
            return;
        }
        paymentBar!.Set(status);
        if (Bar.NextOf(status) is { } next)
        {
            var gift = next.Reward?.ToReward();
            nextRewardItemName!.Value = gift?.Name ?? "";
            nextRewardText!.SetReplacements("currencyAmount", Bar.MoneyText(status, next, next.Difference), "", "");
            nextRewardItem!.Reward = gift;
            return;
        }
        nextContainer.SetActive(false);
        paymentBarContainer!.SetAnchorPosY(-11);
        nextRewardItemName!.Value = "-";
        nextRewardItem!.SceneObject.SetActive(false);
        nextRewardText!.TranslationSlug = "paymentbar.bar_completed";
    }
}
