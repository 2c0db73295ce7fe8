/*
 * Runs one painting of the shop: its flight to the hook, its turns, its purchase and its return as
 * a bought piece. Initialize must come before the rest, and PlayEnterAnimation keeps its start
 * point for the return. The object itself turns and comes forward, while its first child flies and
 * fades, so the two movements don't disturb each other. A purchase goes from
 * OnBuyConfirmButtonClicked through OnBought, Rotate and Leave to the exit and a second entrance;
 * _isBusy refuses turns and payments meanwhile.
 */
using System.Numerics;
using Source.Features.TrophyShop.Network.Request;
using Source.Features.TrophyShop.Network.Response;

namespace Source.Features.TrophyShop.Components;

/// <summary>How the paintings come to their places.</summary>
public struct EnterAnimationData
{
    /// <summary>Seconds, the least and the most; and opacities, at the start and at the end.</summary>
    public Vector2 delayRange, opacity;

    /// <summary>Seconds that the way takes.</summary>
    public float speed;
    public Ease ease;

    /// <summary>
    /// Spreads the starts evenly over the range: from 0.2 to 0.6, a random 0.5 gives 0.4 seconds.
    /// </summary>
    public readonly float GetDelay() => float.Lerp(delayRange.X, delayRange.Y, Random.Shared.NextSingle());
}

/// <summary>A painting for sale. It turns about its upright middle: on its back it asks whether it is wanted, or tells what it is.</summary>
public sealed class TrophyShopItem : Component
{
    /// <summary>
    /// Seconds for 90 degrees; a whole turn to the other side takes two of these, 0.5 seconds.
    /// </summary>
    private const double HalfTurn = 0.25;

    /// <summary>What stands on the backs is written for a painting of this size; smaller ones come forward while they show it.</summary>
    private const float FullSize = 316;

    public Front? front;
    public BackInfo? backInfo;
    public BackBuy? backBuy;
    public Image? canvas;

    /// <summary>On what moves, scales and fades: the card's first child.</summary>
    public ImageFX? imageFx;

    private EnterAnimationData _animationData;
    private RewardHelper.Reward? _reward;
    private Camera? _layerCamera;
    /// <summary>
    /// A point in the world, from which the painting comes back after a purchase.
    /// </summary>
    private Vector3 _startPosition;
    private bool _isBusy;

    public event Action<BuyItemResponse>? OnBuyItem;
    public event Action? BuyConfirmationScreenActivated, InfoScreenActivated;

    public int ItemId { get; private set; }
    public bool BuyConfirmationScreenActive => backBuy!.IsActive;

    /// <summary>Turning, flying or being paid: a tap would come at the wrong time.</summary>
    public bool IsBusy => _isBusy;

    /// <summary>
    /// The first child has to carry the CanvasGroup; another child in its place would break flying
    /// and fading.
    /// </summary>
    private SceneObject HolderObject => SceneObject.Children[0];
    private Box Holder => HolderObject.Box;
    private CanvasGroup Group => HolderObject.GetComponent<CanvasGroup>()!;

    public void Initialize(int userTrophyAmount, GetItemsResponse.Info trophyInfo, EnterAnimationData enterAnimData, Camera? layerCamera)
    {
        (_animationData, _layerCamera, ItemId) = (enterAnimData, layerCamera, trophyInfo.Id);
        // Unseen until PlayEnterAnimation sets the first opacity; otherwise the painting would
        // already stand at its place before it flies in.
        Group.Alpha = 0;
        _reward = trophyInfo.Rewards.FirstOrDefault()?.ToReward();
        if (SceneObject.Parent?.GetComponent<Hook>()?.canvas is { } ground) canvas?.Sprite = ground;
        // Undoes the growth of the card while a back is shown: at a width of 158 the card grows by
        // 316 / 158 = 2, so the backs are set to 0.5 and end up at their written size.
        foreach (var back in new Component[] { backInfo!, backBuy! }) back.Transform.LocalScale = new Vector3(1 / Forward);
        front!.Initialize(userTrophyAmount, trophyInfo);
        backInfo!.Set(trophyInfo.Description);
        backInfo.title?.Value = trophyInfo.Title.AsTyped();
        backBuy!.Set(userTrophyAmount, trophyInfo);
        front.InfoClicked += OnFrontInfoButtonClicked;
        front.Clicked += OnFrontClicked;
        backInfo.Close += OnCloseInfoButtonClicked;
        backBuy.Confirm += OnBuyConfirmButtonClicked;
        backBuy.Cancel += OnBuyCancelButtonClicked;
    }

    public void Refresh(int userTrophyAmount, GetItemsResponse.Info trophyInfo, bool bought)
    {
        front!.Refresh(userTrophyAmount, trophyInfo, bought);
        backBuy!.Refresh(userTrophyAmount, trophyInfo);
    }

    // ---- turning

    public void OnFrontClicked()
    {
        // The event is raised as the turn begins, and only if it was free to begin; a tap on a
        // busy painting tells listeners nothing.
        if (Rotate(backBuy!.Show, front!.Hide, null, showBack: true)) BuyConfirmationScreenActivated?.Invoke();
    }

    public void OnFrontInfoButtonClicked()
    {
        if (Rotate(backInfo!.Show, front!.Hide, null, showBack: true)) InfoScreenActivated?.Invoke();
    }

    public void OnCloseInfoButtonClicked() => Rotate(front!.Show, backInfo!.Hide, null, showBack: false);
    public void OnBuyCancelButtonClicked() => Rotate(front!.Show, backBuy!.Hide, null, showBack: false);

    /// <summary>
    /// Does nothing if the front is showing. A busy painting refuses the turn and keeps its side.
    /// </summary>
    public void ResetToFrontView()
    {
        if (BuyConfirmationScreenActive) OnBuyCancelButtonClicked();
        else if (backInfo!.SceneObject.ActiveSelf) OnCloseInfoButtonClicked();
    }

    /// <summary>Turns the painting over; at its edge, when nobody sees it, one side takes the place of the other.</summary>
    /// <returns>Whether it was free to turn.</returns>
    public bool Rotate(Action show, Action hide, Action? complete, bool showBack)
    {
        if (_isBusy) return false;
        _isBusy = true;
        // Puts the hook last among its siblings, so that the neighbours don't cover the painting
        // when it grows beyond its place.
        SceneObject.Parent!.SiblingIndex = SceneObject.Parent.Parent!.Children.Count - 1;
        ComeForward(showBack);
        _ = Jukebox.PlayOneShot("premiumshop/sounds/turn");
        new Sequence()
            .Append(TurnTo(90).SetEase(Ease.InSine))
            .AppendCall(() =>
            {
                show();
                hide();
            })
            .Append(TurnTo(showBack ? 180 : 0).SetEase(Ease.OutSine))
            .AppendCall(() =>
            {
                // Cleared before complete is called, because Leave runs there and sets it again
                // for the flight; the other order would undo that.
                _isBusy = false;
                complete?.Invoke();
            });
        return true;
    }

    private Tween TurnTo(float degrees) => Transform.RotateTo(new Vector3(0, degrees, 0), HalfTurn);

    private float Forward => FullSize / Box.Size.X;

    private void ComeForward(bool isForward)
    {
        // Takes as long as both halves of the turn together, so size, place and rotation arrive at
        // the same time.
        Transform.ScaleTo(isForward ? Forward : 1, 2 * HalfTurn).SetEase(Ease.InOutSine);
        Box.MoveTo(isForward ? WayIntoSight() : Vector2.Zero, 2 * HalfTurn).SetEase(Ease.InOutSine);
    }

    /// <summary>The way from the hook to where all of a large painting is seen.</summary>
    private Vector2 WayIntoSight()
    {
        var wall = SceneObject.GetComponentInParent<ScrollView>(includeInactive: true)?.Box;
        if (wall == null) return Vector2.Zero;
        var hook = SceneObject.Parent!.Transform;
        var place = wall.ToLocal(new Vector2(hook.Position.X, hook.Position.Y));
        // Half of what the wall has left around a full-size painting and its margin. A wall of
        // 1000 by 600 gives (322, 77), so with the middle at -25 a hook may lie from -322 to 322
        // across and from -102 to 52 upright. A hook at (400, 100) is clamped to (322, 52), and
        // the way is (-78, -48).
        var room = (wall.Size - new Vector2(FullSize + 40, FullSize + 130)) / 2;
        var middle = new Vector2(0, -25);
        return Vector2.Clamp(place, middle - room, middle + room) - place;
    }

    // ---- buying

    public void OnBuyConfirmButtonClicked()
    {
        if (_isBusy) return;
        // Held until the answer comes, so that a second tap can't send a second purchase. A failed
        // request only calls Free, which leaves the question open for another try.
        _isBusy = true;
        backBuy!.ShowBusy(true);
        new BuyItemRequest(ItemId).Request(OnBought, _ => Free());
    }

    private void Free()
    {
        if (!this.IsAlive()) return;
        _isBusy = false;
        backBuy!.ShowBusy(false);
    }

    private void OnBought(BuyItemResponse answer)
    {
        // Stands before the check for life, so the session is reloaded even if the shop was closed
        // while the request ran.
        if (_reward?.Key.Contains("matchthree") == true) App.Instance.Session.Reload(false);
        if (!this.IsAlive()) return;
        // Has to come before Rotate, which refuses a busy painting; the reward would then never be
        // shown or flown.
        Free();
        // At the edge of the turn the front is reduced to the reward first, and only then do
        // listeners hear of the purchase. Leave follows once the front is fully turned to the
        // player.
        Rotate(() =>
        {
            front!.ShowOnlyReward();
            OnBuyItem?.Invoke(answer);
        }, backBuy!.Hide, Leave, showBack: false);
    }

    private void Leave()
    {
        _isBusy = true;
        _ = Jukebox.PlayOneShot("premiumshop/sounds/bought");
        if (_reward != null) App.Instance.Purse.Fly(front!.itemIcon?.Transform, [_reward]);
        PlayExitAnimation(() =>
        {
            // The painting has faded out by now, so the change to its bought look is not seen
            // until it flies in again.
            front!.SetAsPurchased();
            _ = Jukebox.PlayOneShot("premiumshop/sounds/dot");
            PlayEnterAnimation(_startPosition, () => _isBusy = false, rotate: true, runImmediately: true);
        });
    }

    // ---- flying

    /// <param name="startPos">A point in the world.</param>
    public void PlayEnterAnimation(Vector3 startPos, Action? onComplete, bool rotate, bool runImmediately)
    {
        _startPosition = startPos;
        var (holder, seconds) = (Holder, _animationData.speed);
        double delay = runImmediately ? 0 : _animationData.GetDelay();
        Group.Alpha = _animationData.opacity.X;
        // Turns the world point into an offset from the card, so that moving to zero brings the
        // holder to its place on the hook.
        holder.AnchoredPosition = startPos.CalculateRelativeAnchoredPos(Box, _layerCamera);
        holder.LocalScale = Vector3.Zero;
        if (rotate)
        {
            holder.LocalRotation = new Vector3(0, 0, 90);
            holder.RotateTo(Vector3.Zero, seconds);
        }
        Group.FadeTo(_animationData.opacity.Y, seconds).SetEase(Ease.Linear).SetDelay(delay);
        // Only this tween reports the end; fading and scaling share its delay and length, so they
        // are done with it.
        holder.MoveTo(Vector2.Zero, seconds).SetEase(_animationData.ease).SetDelay(delay).OnComplete(() => onComplete?.Invoke());
        holder.ScaleTo(1, seconds).SetEase(_animationData.ease).SetDelay(delay);
    }

    public void PlayExitAnimation(Action onComplete)
    {
        var holder = Holder;
        Group.Alpha = 1;
        (holder.AnchoredPosition, holder.LocalScale) = (Vector2.Zero, Vector3.One);
        // The fade ends after 0.25 + 0.5 = 0.75 seconds, while the dip and rise below take 0.25 +
        // 0.75 = 1 second; onComplete therefore finds the painting invisible.
        Group.FadeTo(0, 0.5).SetDelay(0.25);
        imageFx?.Play();
        new Sequence().Append(holder.MoveTo(new Vector2(0, -50), 0.25)).Append(holder.MoveTo(new Vector2(0, 150), 0.75)).AppendCall(onComplete);
    }
}
