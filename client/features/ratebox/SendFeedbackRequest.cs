namespace Source.Features.RateBox.Network;

/// <summary>Tells the house what the player thinks of the game.</summary>
public sealed class SendFeedbackRequest : GenericRequest<BaseResponse>
{
    /// <param name="origin">The screen on which he wrote it.</param>
    public SendFeedbackRequest(string feedback, string origin) : base("feedback")
    {
        AddField("feedback", feedback);
        AddField("origin", origin);
    }
}
