/*
 * Switches the mega jackpots on while the event is active and off afterwards. Activate and
 * Deactivate meet in Switch, which changes the game data first and rebuilds the lobby's list
 * second, so that the list is built from the new state.
 */
using Source.Core.Data;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.MegaJackpot;

/// <summary>For a while the mega jackpots can be won, and the lobby shows it.</summary>
public sealed class Event() : BaseEvent<Event>("mega-jackpot")
{
    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == "mega-jackpot";

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable);
        Switch(true);
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        Switch(false);
    }

    private static void Switch(bool isActive)
    {
        App.Instance.Data.Games.SetJackpotsActive(JackpotType.MegaJackpot, isActive);
        if (App.Instance.Scenes.AreBaseScenesLoaded) App.Instance.Scenes.LobbyScene?.RebuildGameList();
    }
}
