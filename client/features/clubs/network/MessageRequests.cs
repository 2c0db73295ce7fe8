using Source.Features.Clubs.Network.Response;

namespace Source.Features.Clubs.Network.Request;

/// <summary>Loads messages from before a time.</summary>
public sealed class GetMessagesRequest : ClubsRequest<MessagesResponse>
{
    private readonly bool _add;

    /// <param name="add">They come before those that are there already, instead of in their place.</param>
    public GetMessagesRequest(DateTime createdBefore, bool add, string[]? typeFilters = null) : base(ApiEndpoints.GETMessages)
    {
        _add = add;
        AddField("createdBefore", UnixTime.ToTimestamp(createdBefore));
        AddField("limit", Clubs.Config.messageReadLimit);
        if (typeFilters != null) AddField("typeFilters", typeFilters);
    }

    protected override void HandleResponse(MessagesResponse answer)
    {
        if (!_add) Clubs.Messages = answer.Data;
        else if (answer.Data.Length > 0) Clubs.AddOlderMessages(answer.Data);
    }
}

/// <summary>The player has seen everything up to this message; only the backend knows that after a restart.</summary>
public sealed class ReadMessagesRequest : ClubActionRequest<BaseResponse>
{
    public ReadMessagesRequest(int newest) : base(ApiEndpoints.ReadMessages) => AddField("messageId", newest);
}

/// <summary>The message itself arrives as everybody else's, by push.</summary>
public sealed class PostMessageRequest : ClubsRequest<NestedMessagesResponse>
{
    public PostMessageRequest(string text, bool pinned) : base(ApiEndpoints.PostMessage)
    {
        AddField("text", text);
        AddField("pinned", pinned);
    }
}

/// <summary>A call about one message that is answered with all.</summary>
public abstract class MessageListRequest : ClubActionRequest<NestedMessagesResponse>
{
    protected MessageListRequest(string path, int messageId) : base(path) => AddField("messageId", messageId);

    protected override void HandleResponse(NestedMessagesResponse answer)
    {
        if (answer.Data != null) Clubs.Messages = answer.Data.Messages;
    }
}

public sealed class PinMessageRequest(int messageId) : MessageListRequest(ApiEndpoints.PinMessage, messageId);

public sealed class UnpinMessageRequest(int messageId) : MessageListRequest(ApiEndpoints.UnpinMessage, messageId);

/// <summary>Takes the chips that somebody shares.</summary>
public sealed class CollectMessageRewardRequest : ClubActionRequest<MessageResponse>
{
    public CollectMessageRewardRequest(Message message) : base(ApiEndpoints.MessageRewardCollect) => AddField("messageId", message.messageId);

    protected override void HandleResponse(MessageResponse answer)
    {
        if (answer.Data is { } message) Clubs.ReplaceMessage(message.messageId, message, sendMessagesChangedEvent: true);
    }
}

/// <summary>Tells the club of a purchase.</summary>
public sealed class PurchasePostRequest : ClubsRequest<BaseResponse>
{
    public PurchasePostRequest(string transactionId, bool anonymize, bool remember) : base(ApiEndpoints.PurchasePost)
    {
        AddField("transactionId", transactionId);
        AddField("anonymize", anonymize ? 1 : 0);
        AddField("remember", remember);
    }
}
