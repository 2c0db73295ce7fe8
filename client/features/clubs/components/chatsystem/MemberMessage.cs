/*
 * Draws a member's message, with its author, time and pin buttons. SetAppearance fills in what the
 * message itself holds, then ShowAuthor adds the avatar and asks AvatarDataCache for the name,
 * which may arrive later. TogglePin only sends the request and leaves the look alone; that changes
 * when the row is given a message with another pinned value.
 */
using Source.Features.Clubs.Network.Request;

namespace Source.Features.Clubs.Components.ChatSystem;

/// <summary>What somebody says, as he typed it. The leader can pin it below the newest message.</summary>
public sealed class MemberMessage : MessagePrefabBase
{
    public Avatar? avatar;

    /// <summary>The player's own messages have a name line only while they are pinned.</summary>
    public SkinableText? memberName;
    public SkinableText? postedAt, message;
    public SkinableImage? onlineLamp, bubble;
    public SceneObject? pinButton, unpinButton;
    public Color pinnedHeaderColor = Color.White;

    private Color? _headerColor;
    private string _look = "";
    private bool _isBusy;

    protected override void SetAppearance(Message data)
    {
        // Colour and bubble are remembered at the first drawing, before they are overwritten;
        // taken later, they could be those of a pinned message and would stay after unpinning.
        _headerColor ??= postedAt!.Color;
        if (_look == "") _look = bubble!.Address;
        bubble!.Address = data.pinned ? "clubs/chat/bubble_pin_sliced" : _look;
        postedAt!.Color = data.pinned ? pinnedHeaderColor : _headerColor.Value;
        postedAt.Value = data.Created.TimeFormatted();
        message!.Value = (data.text ?? "").AsTyped();
        pinButton?.SetActive(Clubs.IsUserClubLeader && !data.pinned);
        unpinButton?.SetActive(Clubs.IsUserClubLeader && data.pinned);
        onlineLamp?.Address = "clubs/icons/" + (Clubs.GetClubMember(data.userId ?? "")?.OnlineState ?? Member.OnlineStatus.Offline).ToLowerString();
        ShowAuthor(data);
    }

    private void ShowAuthor(Message data)
    {
        if (data.pinned) memberName?.Value = App.Instance.Localization.GetTranslatedText("clubs.chat_pinned_message");
        else if (data.userId == null) memberName?.Value = Feature.SomeoneString;
        if (data.userId is not { } author) return;
        avatar?.ShowPlayer(author);
        AvatarDataCache.Load([author], found =>
        {
            // Checked when the name arrives: by then the row may be destroyed, or pinned, and a
            // pinned one keeps its heading instead of the name.
            if (this.IsAlive() && !MessageData.pinned) memberName?.Value = (found.GetValueOrDefault(author)?.Name ?? Feature.SomeoneString).AsTyped();
        });
    }

    public async void TogglePin()
    {
        if (_isBusy) return;
        _isBusy = true;
        int id = MessageData.messageId;
        await (MessageData.pinned ? (MessageListRequest)new UnpinMessageRequest(id) : new PinMessageRequest(id)).RequestAsync();
        _isBusy = false;
    }
}
