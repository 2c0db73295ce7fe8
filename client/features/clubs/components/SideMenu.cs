/*
 * Marks chat and challenge tabs from the state of the clubs feature, on every update while enabled
 * and once on enabling, as updates are missed while it is disabled.
 */
namespace Source.Features.Clubs.Components;

/// <summary>Marks the tabs behind which something has happened.</summary>
public sealed class SideMenu : Component
{
    public SceneObject? overviewNotification, chatNotification, jackpotNotification, challengeNotification;

    protected override void OnEnable()
    {
        Feature.Instance.Updated += Refresh;
        Refresh(Feature.Instance);
    }

    protected override void OnDisable() => Feature.Instance.Updated -= Refresh;

    private void Refresh(Feature clubs)
    {
        chatNotification?.SetActive(clubs.HasNewMessages);
        // Without a challenge the comparison is null == true, which is false, so the mark goes
        // out.
        challengeNotification?.SetActive(clubs.Challenge?.HasCollectableRewards == true);
    }
}
