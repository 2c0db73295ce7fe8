/*
 * Sets itself up once, on creation: hidden unless the clubs are there and unlocked, and showing
 * either the feature's logo or the player's club.
 */
namespace Source.Features.Clubs.Components;

/// <summary>Shows the player's club on his profile, or that there are clubs.</summary>
public sealed class ProfileClubsLink : Component
{
    public SceneObject? featureLogo, inClubView;
    public ClubLogo? clubLogo;
    public SkinableText? clubName;

    protected override void OnCreate()
    {
        var clubs = Feature.Instance;
        // The pattern is false for null too, so this must come before the return below.
        SceneObject.SetActive(clubs is { IsUnlocked: true });
        if (clubs == null) return;
        featureLogo?.SetActive(!clubs.IsUserInClub);
        inClubView?.SetActive(clubs.IsUserInClub);
        if (!clubs.IsUserInClub || clubs.MyClub is not { } club) return;
        clubLogo?.LogoSlug = club.LogoSlug;
        clubName?.Value = club.name.AsTyped();
    }

    public void OpenClubs() => Feature.OpenFeature();
}
