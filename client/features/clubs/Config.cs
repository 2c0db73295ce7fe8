namespace Source.Features.Clubs;

/// <summary>What the backend allows.</summary>
public sealed class ClubsConfig
{
    /// <summary>Seconds after his last activity during which a member counts as online.</summary>
    public int userActiveOffset;
    public int userBlockedOffset;

    /// <summary>How many older messages come at once.</summary>
    public int messageReadLimit;

    /// <summary>The player level that founding a club takes.</summary>
    public int clubCreateLevelMin;
    public string? clubInviteLinkBase;

    public int ClubNameMinCharacters { get; set; } = 4;
    public int ClubNameMaxCharacters { get; set; } = 20;
    public int ClubDescriptionMaxCharacters { get; set; } = 100;
    public int ChatMaxCharacters { get; set; } = 300;
}
