/*
 * Keeps the lock on a game's icon in step with the event: Initialize registers for its changes and
 * sets the first state itself, and a tap either plays the game or opens the buy layer.
 */
using Source.Components.GameIcons;

namespace Source.Events.MegaFlashWin.Components;

/// <summary>The lock on a game of the storm. A tap leads to the jokers that open it.</summary>
public sealed class MegaFlashWinGameIconOverlay : GameIconOverlayBase
{
    public SceneObject? locked;

    private Game? _game;

    public bool Unlocked
    {
        get;
        set
        {
            field = value;
            locked?.SetActive(!value);
        }
    }

    public override void Initialize(GameIcon parentGameIcon)
    {
        _game = parentGameIcon.Game;
        Event.Instance.KeepInformed(this, CheckLockedState);
        CheckLockedState(Event.Instance);
    }

    private void CheckLockedState(Event data) => Unlocked = data.IsGameUnlocked(_game!);

    public override void OnGameIconClicked()
    {
        // Asks the event again instead of reading Unlocked, because the answer depends on the
        // server's clock.
        if (Event.Instance.IsGameUnlocked(_game!)) GameIcon!.DefaultClickBehaviour();
        else Event.OpenBuyLayer(_game!);
    }
}
