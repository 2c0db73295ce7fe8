/*
 * Holds the latest chips and jokers subscription records of one player. Each setter replaces its
 * record and then calls Dirty on the shared UserData; both properties are null until their setter
 * has run once.
 */
using Source.Core.Data;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Network.Endpoints.Shop;

/// <summary>What the player has subscribed to.</summary>
public sealed class UserSubscriptions(UserData user)
{
    public HeartbeatResponse.SubscriptionData? ChipsSubscription { get; private set; }
    public HeartbeatResponse.SubscriptionData? JokersSubscription { get; private set; }

    public void SetChipsSubscription(HeartbeatResponse.SubscriptionData data)
    {
        ChipsSubscription = data;
        user.Dirty();
    }

    public void SetJokersSubscription(HeartbeatResponse.SubscriptionData data)
    {
        JokersSubscription = data;
        user.Dirty();
    }
}
