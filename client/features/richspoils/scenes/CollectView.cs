/*
 * Shows the board together with the round and either the call to lock a suitcase or the number
 * still to open. GameScene calls UpdateView with each new state, while opening and closing drive
 * the board's falling in and hiding.
 */
using Source.Events.RichSpoils.Network;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews.Collect;

/// <summary>The suitcases on their crates, and what the player shall do with them.</summary>
public sealed class CollectView : CustomSwitchViewController
{
    public CollectableManager? manager;
    public LocalizedText? roundTxt, pickTxt;
    public SceneObject? lockTxt;

    private int _needed;

    protected override void OnActivated(bool wasInstant)
    {
        // Forgets the last number, so that the pick text animates again on reopening.
        _needed = 0;
        UpdateView(Event.Instance.Data!);
    }

    protected override void OnEnterComplete() => manager!.OnEnterView();

    protected override void OnExitComplete()
    {
        // Must precede the base call, which runs the callback that opens the next view.
        manager!.HideAllSuitcases();
        base.OnExitComplete();
    }

    public void UpdateView(DataResponse data)
    {
        if (!IsOpen) return;
        manager!.UpdateView(data);
        roundTxt!.SetReplacements("amount", $"{data.Round}", "", "");
        lockTxt!.SetActive(!manager.IsUserLockSuitcase && !data.IsOffer);
        bool showsNeeded = manager.IsUserLockSuitcase && !data.IsOffer;
        pickTxt!.SceneObject.SetActive(showsNeeded);
        if (!showsNeeded || data.Needed == _needed) return;
        _needed = data.Needed;
        pickTxt.SetReplacements("amount", $"{data.Needed}", "", "");
        PlayAnimations(pickTxt.SceneObject);
    }
}
