/*
 * Shows one shared chip reward in the chat and leads it through its states by the clock. Setting
 * MessageData calls SetAppearance, which shows the block that fits the status and then starts
 * CountDown. For a blocked or collectable reward, CountDown runs CountBlock or CountRest, and when
 * the time is up these hand the next status to Become, which sets MessageData and so draws the row
 * again. Collect sends the request and celebrates only if the row has turned to Collected by then.
 */
using Source.Features.Clubs.Network.Request;

namespace Source.Features.Clubs.Components.ChatSystem;

/// <summary>Somebody has bought something, and everybody in the club gets a share: first it is wrapped, then it waits for a while.</summary>
public sealed class ChipsShareMessage : MessagePrefabBase
{
    private const string Countdown = "countdown", Nothing = "—";

    public LocalizedText? text1, text2, unInteractableButtonText;
    public DefaultButton? collectButton;
    public SceneObject? collectable, blocked, expired;
    public SkinableText? chipsAmount, messageCountdown, blockedButtonText;
    public ChipsStream? chips;

    /// <summary>
    /// True from the click until the answer, so that a second click sends no second request.
    /// </summary>
    private bool _isBusy;

    protected override void OnCreate() => collectButton!.Clicked += Collect;

    protected override void SetAppearance(Message data)
    {
        // Must come first: only two states start a new countdown. If CountBlock were still running
        // once the reward had expired or been collected, its next turn would change the status
        // again.
        this.ClearDelayedActionWithId(Countdown);
        chipsAmount!.Value = (data.Rewards.Find(reward => reward.Key == "chips")?.Amount ?? 0).ToChipString(true);
        text1!.TranslationSlug = SystemMessageTranslationSlug;
        ReplaceUsername(text1);
        text2!.TranslationSlug = "clubs.chat_system_message_bonus_given_desc";
        foreach (var state in new[] { collectable, blocked, expired }) state!.SetActive(false);
        switch (data.RewardStatus)
        {
            case Message.MessageRewardStatus.Unauthorized:
                text2.TranslationSlug = "clubs.chat_system_message_bonus_given";
                messageCountdown!.Value = Nothing;
                break;
            case Message.MessageRewardStatus.Blocked:
                blocked!.SetActive(true);
                break;
            case Message.MessageRewardStatus.Collectable:
                collectable!.SetActive(true);
                break;
            // Takes whatever the cases above leave, null among them; null gets the text of
            // Expired.
            case var status:
                expired!.SetActive(true);
                unInteractableButtonText!.TranslationSlug = "clubs.chat_reward_" + (status ?? Message.MessageRewardStatus.Expired).ToLowerString();
                messageCountdown!.Value = Nothing;
                break;
        }
        CountDown();
    }

    protected override void OnEnable() => CountDown();

    /// <summary>Runs only while the row is seen, so it begins anew whenever the chat is opened.</summary>
    private void CountDown()
    {
        // A row can be drawn while it is hidden, since ClubMessages calls Show before it sets the
        // row active. OnEnable then starts the countdown later.
        if (!IsActiveAndEnabled) return;
        Action? count = MessageData.RewardStatus switch
        {
            Message.MessageRewardStatus.Blocked => CountBlock,
            Message.MessageRewardStatus.Collectable => CountRest,
            _ => null,
        };
        if (count != null) this.DelayActionWithId(Countdown, count, 1, loops: -1, instant: true);
    }

    /// <summary>
    /// Measured against the server's time, so a wrong clock on the device does not shift the end.
    /// </summary>
    private static TimeSpan TimeTo(DateTime time) => time - App.Instance.Data.ServerTime;

    /// <summary>One that names no end waits until the backend says otherwise.</summary>
    private void CountRest()
    {
        if (MessageData.RewardExpired is not { } end) messageCountdown!.Value = "";
        else if (TimeTo(end) is var left && left > TimeSpan.Zero) messageCountdown!.Value = left.Formatted(true, true);
        else Become(Message.MessageRewardStatus.Expired);
    }

    private void CountBlock()
    {
        // Example: blocked until 12:00 and expiring at 12:30. At 11:59 a minute is shown, at 12:10
        // the reward becomes Collectable, and a row first seen at 12:40 goes straight to Expired.
        // Without a RewardBlocked time the block is over at once.
        if (MessageData.RewardBlocked is { } end && TimeTo(end) is var left && left > TimeSpan.Zero) blockedButtonText!.Value = left.Formatted(true, true);
        else Become(MessageData.RewardExpired is { } last && TimeTo(last) <= TimeSpan.Zero ? Message.MessageRewardStatus.Expired : Message.MessageRewardStatus.Collectable);
    }

    private void Become(Message.MessageRewardStatus status) => MessageData = MessageData with { RewardStatus = status };

    public async void Collect()
    {
        if (_isBusy) return;
        _isBusy = true;
        bool isCollected = await new CollectMessageRewardRequest(MessageData).RequestAsync() != null;
        // The row may have been destroyed during the request; then nothing of it may be touched.
        if (!this.IsAlive()) return;
        _isBusy = false;
        // A null answer counts as failure. MessageData is read again after the wait, so the sound
        // and the chips need a row that is Collected by now, not just an answer.
        if (!isCollected) Feature.ShowPopup(Scenes.PopupLayouts.NotificationNotSent());
        else if (MessageData.RewardStatus == Message.MessageRewardStatus.Collected)
        {
            _ = Jukebox.PlayOneShot("clubs/sounds/gift");
            chips?.MakeItRain();
        }
    }
}
