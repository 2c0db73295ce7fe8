/*
 * Runs the monthly gift from its fall to its collection. Initialize fills in the rewards or closes
 * the scene if there are none, and OnFrame waits until the box lies still and then glides it to
 * giftRays. DisplayRewards drops the box out of the picture and brings up the rewards and the
 * collect button in turn. ClaimGift books the gift with the server, and Celebrate shows the chips
 * and closes the scene, so it belongs after a successful claim.
 */
using System.Numerics;
using Source.Features.Loyalty.Components;
using Source.Features.Loyalty.Network;

namespace Source.Features.Loyalty.Scenes;

/// <summary>The monthly gift falls into the picture, and the player pulls it open.</summary>
public sealed class LoyaltyGiftScene : SceneController
{
    private const float Tumble = 140;

    public Jukebox? jukebox;
    public CanvasGroup? headline;
    public SkinableText? rankName;
    public SkinableImage? rankIcon;
    public RewardPrefab? reward1, reward2;
    public SceneObject? collectButton;

    /// <summary>Takes them to the purse.</summary>
    public ChipsStream? chips;
    public Gift? gift;

    /// <summary>Where the gift goes when it has come to rest.</summary>
    public SceneObject? giftRays;

    /// <summary>Floor and walls.</summary>
    public SceneObject? colliders;

    /// <summary>
    /// Kept for Celebrate, which then needn't read Feature.Gift after ClaimGift has called
    /// ForgetGift.
    /// </summary>
    private List<RewardHelper.Reward> _rewards = [];

    public override void Initialize(SceneParameter parameter)
    {
        var feature = Feature.Instance;
        // One pattern covers no gift, no reward list and an empty list; past it, rewards[0]
        // exists.
        if (feature.Gift is not { Rewards: { Count: > 0 } rewards })
        {
            Log.Error("You are trying to display monthly gift rewards, but the reward array is empty!");
            CloseScene();
            return;
        }
        headline!.Alpha = 0;
        headline.FadeTo(1, 0.5).SetDelay(1);
        rankName!.Value = feature.LevelName;
        rankIcon!.Address = feature.LevelIconAddress;
        reward1!.Reward = rewards[0];
        // Null when the gift holds a single reward; Display looks at this to choose its layout.
        reward2!.Reward = rewards.ElementAtOrDefault(1);
        _rewards = rewards;
    }

    protected override void OnStart() => jukebox?.PlayTrack("Found Something");

    protected override void OnFrame()
    {
        // The inactive giftRays also serves as the mark that this hasn't happened yet: switching
        // it on below makes the glide start just once. The gift counts as grounded after more than
        // ten physics steps in touch with something, and losing contact starts the count again.
        if (giftRays is not { ActiveSelf: false } || gift is not { IsGrounded: true }) return;
        giftRays.SetActive(true);
        // It glides there by itself, and takes no part in falling any more.
        gift.Rigidbody.Kind = BodyKind.Guided;
        gift.Transform.MoveWorldTo(giftRays.Transform.Position, 0.5).SetEase(Ease.InOutQuad);
        gift.Transform.ScaleTo(Vector3.One, 0.5).SetEase(Ease.InOutQuad);
        gift.Transform.RotateTo(Vector3.Zero, 0.5).SetEase(Ease.InOutQuad);
    }

    public void DisplayRewards() => StartRoutine(Display());

    private IEnumerator<Wait> Display()
    {
        jukebox?.PlayTrack("Holy");
        yield return Wait.Seconds(1.5);
        // The floor has to go before the box is free again, or it would land on it instead of
        // falling away. Setting the kind to Free undoes the Guided from OnFrame.
        colliders?.SetActive(false);
        gift!.Rigidbody.Kind = BodyKind.Free;
        gift.Rigidbody.Spin = Tumble;
        jukebox?.PlayTrack("Rewards Show");
        reward1!.SceneObject.SetActive(true);
        yield return Wait.Seconds(0.5);
        // A gift may be a single thing.
        if (reward2!.Reward != null) reward2.SceneObject.SetActive(true);
        else reward1.Box.MoveTo(reward1.Box.AnchoredPosition with { X = 0 }, 0.3);
        // The button comes 3 seconds after the start: 1.5, then 0.5, then 1.
        yield return Wait.Seconds(1);
        collectButton?.SetActive(true);
        jukebox?.PlayTrack("Pop");
    }

    public async Task<bool> ClaimGift()
    {
        // A null answer counts as not booked: the gift stays in Feature and the caller gets false.
        bool isBooked = await new ClaimSurpriseRequest().RequestAsync() != null;
        if (isBooked) Feature.Instance.ForgetGift();
        return isBooked;
    }

    public void Celebrate()
    {
        // Doesn't ask whether the gift was booked, so the caller must have had true from ClaimGift
        // first.
        chips?.MakeItRain(_rewards);
        CloseScene();
        App.Instance.Session.Reload(false);
    }
}
