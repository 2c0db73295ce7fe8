namespace Source.Features.SupportChat.Network;

/// <summary>Asks how many messages wait for the player.</summary>
public sealed class UnreadRequest() : GenericRequest<UnreadResponse>("support-chat/unread", handleBadConnection: false);

public sealed class UnreadResponse : BaseResponse
{
    public int Unread { get; set; }
}

/// <summary>The whole conversation; with it everything counts as read.</summary>
public sealed class ReadRequest() : GenericRequest<ChatResponse>("support-chat/read", handleBadConnection: false);

public sealed class WriteRequest : GenericRequest<ChatResponse>
{
    public WriteRequest(string text) : base("support-chat/write", showResponseErrorToUser: true) => AddField("text", text);
}

public sealed class ChatResponse : BaseResponse
{
    public ChatMessage[] Messages { get; set; } = [];
}

public sealed record ChatMessage
{
    /// <summary>What the player wrote; the support's own words come by the name of a text.</summary>
    public string? Text { get; set; }
    public string? Slug { get; set; }
}
