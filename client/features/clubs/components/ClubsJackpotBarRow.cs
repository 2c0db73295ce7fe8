using Source.Features.Play.Components;

namespace Source.Features.Clubs.Components;

/// <summary>The club's jackpot above the game in which it falls; a tap leads to the cauldron.</summary>
public sealed class ClubsJackpotBarRow : JackpotBarRow
{
    protected override string RestSlug => Feature.Instance.IsUserInClub ? base.RestSlug : "clubs.jackpot_members";

    public override void OnTap() => App.Instance.Scenes.ShowOverlayScene(Feature.MainScene, new SceneParameter("goto", "jackpot"));
}
