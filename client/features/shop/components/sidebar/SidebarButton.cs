/*
 * Drives one sidebar button: its highlight, its lock and the countdown of a multiplier. Initialize
 * places it, UpdateMultiplier starts or stops a one-second timer that UpdateRemaining ends on
 * expiry, and UpdateLayout reads the _hasExpireTime flag those two keep. A click goes through
 * ActualClick to OnTapItem, which raises the static OnTap event; ShopSidebar listens there and
 * answers with Select, Unselect and FlashHighlight.
 */
using Source.Features.Shop.Scenes;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.Shop.Components.Sidebar;

/// <summary>Leads to one shelf of the shop, and tells when something there is doubled.</summary>
public sealed class SidebarButton : DefaultButton
{
    private const string Remaining = "remaining";
    private const float RoomForTime = 5;

    public ShopCategory category;
    public CanvasGroup? highlight;
    public SkinableText? multiplierTxt, remainingTxt;
    public SceneObject? lockIcon;

    /// <summary>Where the factor and the time stand.</summary>
    public SceneObject? multiplierHolder, remainingHolder;
    public ImageFX? imageFx;
    public LayoutElement? layoutElement;

    private DateTime _expireDate;
    private bool _hasExpireTime;
    private Tween? _tweener;

    /// <summary>Of any of them.</summary>
    public static event Action<SidebarButton>? OnTap;

    public int Index { get; private set; }
    public ShopCategory Category => category;
    /// <summary>
    /// Computed on each read, so a change in the user's status counts at the next tap; the icon
    /// follows only when ShowLock runs.
    /// </summary>
    public bool IsLocked => category == ShopCategory.HighRoller && !App.Instance.Data.User.IsHighroller;

    /// <returns>Whether the player may not go there yet.</returns>
    public bool Initialize(int index)
    {
        SceneObject.SiblingIndex = Index = index;
        highlight!.Alpha = 0;
        ShowLock();
        return IsLocked;
    }

    /// <summary>It may fall while the player is looking.</summary>
    public void ShowLock() => lockIcon?.SetActive(IsLocked);

    public void UpdateMultiplier(HeartbeatResponse.Multiplier? multiplier)
    {
        // Stops the previous countdown first, so a multiplier that is gone or replaced leaves no
        // timer writing its old time.
        this.ClearDelayedActionWithId(Remaining);
        // Null, a factor of 1 or less, or a past expiry all count as no multiplier.
        _hasExpireTime = multiplier is { Value: > 1 } && multiplier.ExpireDate > App.Instance.Data.ServerTime;
        ShowMultiplier(_hasExpireTime);
        if (!_hasExpireTime) return;
        multiplierTxt!.Value = multiplier!.Value.ToFactorText();
        _expireDate = multiplier.ExpireDate;
        this.DelayActionWithId(Remaining, UpdateRemaining, 1, loops: -1, instant: true);
    }

    private void UpdateRemaining()
    {
        var left = _expireDate - App.Instance.Data.ServerTime;
        if (left > TimeSpan.Zero)
        {
            remainingTxt!.Value = left.Formatted(ClockFormat.Clock);
            return;
        }
        _hasExpireTime = false;
        ShowMultiplier(false);
        this.ClearDelayedActionWithId(Remaining);
    }

    private void ShowMultiplier(bool show)
    {
        multiplierHolder?.SetActive(show);
        remainingHolder?.SetActive(show);
    }

    public void UpdateLayout(string aspectRatio)
    {
        // An unknown or empty ratio gives 0 and leaves the height alone; 16:9 with a countdown
        // gives 80 + 5 = 85.
        float height = aspectRatio switch { "4:3" or "3:2" => 85, "16:9" => 80, "21:9" => 75, _ => 0 };
        if (height > 0) layoutElement!.PreferredHeight = height + (_hasExpireTime ? RoomForTime : 0);
    }

    public void Select(float delay, float duration) => Fade(0, 1, delay, duration);

    public void Unselect(float delay, float duration) => Fade(1, 0, delay, duration);

    private void Fade(float from, float to, float delay, float duration)
    {
        // The running fade is killed, or two tweens would pull at the same alpha. With delay and
        // duration both 0 the new one completes at once.
        _tweener?.Kill();
        highlight!.Alpha = from;
        _tweener = highlight.FadeTo(to, duration).SetDelay(delay);
        if (delay + duration <= 0) _tweener.Complete();
    }

    public void FlashHighlight(float delay) => this.DelayAction(() => imageFx?.Play(), delay);

    public void OnTapItem()
    {
        // A locked shelf triggers an offer instead of raising OnTap, so the sidebar's selection
        // stays.
        if (IsLocked) App.Instance.Offer.Trigger("highroller_loyaltypoints", forceOffer: true, null, null, null);
        else OnTap?.Invoke(this);
    }

    protected override void ActualClick() => OnTapItem();
}
