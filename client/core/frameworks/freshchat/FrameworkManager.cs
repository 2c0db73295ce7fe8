namespace Source.Core.Frameworks;

public sealed partial class FrameworkManager
{
    /// <summary>None until the player is signed in.</summary>
    public Freshchat.FreshChat? FreshChat { get; private set; }

    partial void InitFreshChat() => FreshChat = new Freshchat.FreshChat();
}
