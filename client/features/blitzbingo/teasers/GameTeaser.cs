/*
 * Picks what the panel shows from the event's state: the running view, the playable view or, once
 * a ticket is started or collectable, the bingo scene in the panel's place. An inactive event
 * leaves the view as it is.
 */
using Source.Events.BlitzBingo.Components;

namespace Source.Events.BlitzBingo;

/// <summary>The panel beside a running game: balls gather there, and with all of them the ticket waits.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    public RunningView? runningView;
    public PlayableView? playableView;

    private bool _isLeaving;

    public override void Activate()
    {
        base.Activate();
        BlitzBingoEvent.Instance.KeepInformed(this, OnUpdate);
        OnUpdate(BlitzBingoEvent.Instance);
    }

    private void OnUpdate(BlitzBingoEvent blitzBingoEvent)
    {
        if (_isLeaving || !blitzBingoEvent.IsActive) return;
        if (blitzBingoEvent.CollectableOrStarted)
        {
            // Set before the scene opens, so that an update arriving meanwhile does not open it
            // twice.
            _isLeaving = true;
            App.Instance.Scenes.ShowOverlayScene("blitzbingo/scenes/bingo");
            Close();
        }
        else if (blitzBingoEvent.Status == BlitzBingoEvent.BingoStatus.Playable) playableView?.Activate(false);
        else runningView?.Activate(false);
    }

    public void OnTapHelp() => App.Instance.Scenes.ShowOverlayScene("blitzbingo/scenes/help");
}
