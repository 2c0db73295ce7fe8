/*
 * Shows a countdown to the calendar's end and, apart from it, the player's trophies. Reminder
 * works by polling: a one-second timer reads the server time again, picks the sign and sets the
 * button, and OnTap checks time and pass once more before it opens the layer. TrophyUpdater has no
 * timer and waits for the shop's notices.
 */
using Source.Features.TrophyShop;

namespace Source.Events.DailyBonusCalendar.Components;

/// <summary>How long the calendar still runs. In its last week it leads to the pass.</summary>
[Requires(typeof(DefaultButton))]
public sealed class Reminder : Component
{
    private const double LastWeek = 7;

    public LocalizedText? timerLabel;
    public SceneObject? normal, lastWeek;

    private SceneObject? _hidden;

    /// <summary>
    /// Zero also stands for no data, which would pass as the last week, so callers check Data too.
    /// </summary>
    private static TimeSpan Left => Event.Instance.Data is { } data ? data.Calendar.EndDateTime - App.Instance.Data.ServerTime : TimeSpan.Zero;

    protected override void OnEnable() => this.DelayActionWithId("tick", UpdateTime, 1, loops: -1, instant: true);

    public void UpdateTime()
    {
        if (Event.Instance.Data is not { } data) return;
        var left = Left;
        timerLabel!.SetReplacements("timeleft", left.ToTimeLeftText(), "", "");
        // With 7.0 days left the normal sign goes; with 7.1 it is lastWeek.
        Hide(left.TotalDays <= LastWeek ? normal : lastWeek);
        GetComponent<DefaultButton>()!.Interactable = !data.Plus.Bought;
    }

    /// <summary>The other one comes back when the next calendar begins while he looks on.</summary>
    private void Hide(SceneObject? sign)
    {
        if (_hidden == sign) return;
        _hidden?.SetActive(true);
        _hidden = sign;
        sign?.SetActive(false);
    }

    public void OnTap()
    {
        if (Left.TotalDays <= LastWeek && Event.Instance.Data is { Plus.Bought: false }) Event.Instance.ShowPlusLayer();
    }
}

/// <summary>The player's trophies.</summary>
public sealed class TrophyUpdater : Component
{
    private static Feature? Shop => Feature.Instance.IsAlive() ? Feature.Instance : null;

    protected override void OnCreate()
    {
        if (Shop is not { } shop) return;
        shop.KeepInformed(this, OnWalletUpdated);
        // Fills the label now, without waiting for a first notice.
        OnWalletUpdated(shop);
    }

    public void OnWalletUpdated(Feature shop) => GetComponent<Text>()!.Value = shop.Wallet.ToChipString();
}
