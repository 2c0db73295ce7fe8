/*
 * Asks on the back of a missed day whether to pay jokers for it. OnTapYes asks the server and
 * raises OnUnlock, which BonusDayItem answers with the real unlock request; OnTapNo opens the
 * refusal layer. AssignData must bring the cost first, for without one OnTapYes does nothing.
 */
using Source.Features.DailyLoginBonus.Network.Responses;
using Source.Features.DailyLoginBonus.Scenes;

namespace Source.Features.DailyLoginBonus.Components.Items;

/// <summary>A day that was missed. On its back it asks whether the player buys it back.</summary>
public sealed class MissedState : DoubleFaceState
{
    private const string MissedBgAddress = "dailyloginbonus/sprites/tile_missed";

    public LocalizedText? missedJokerCost;

    private int? _jokerUnlockCost;

    /// <summary>The day may be bought back now.</summary>
    public event Action? OnUnlock;

    private static Feature Feature => Feature.Instance;

    public void AssignData(int? jokerUnlockCost) => _jokerUnlockCost = jokerUnlockCost;

    public override void SetFaceView()
    {
        FaceImage.Address = ForDay(MissedBgAddress);
        chipsIcon!.Address = TodayChipsAddress + Index;
        base.SetFaceView();
    }

    public override void SetBackView()
    {
        BackImage.Address = ForDay(MissedBgAddress);
        if (_jokerUnlockCost is { } cost) missedJokerCost!.AddReplacement("amount", $"{cost}");
        base.SetBackView();
    }

    public void OnTapYes()
    {
        if (_jokerUnlockCost is not { } cost || Feature.IsBusy) return;
        // The wallet is read when the answer arrives, not at the tap. With a cost of 3 and 2
        // jokers, a yes from the server opens the popup and leaves the tile as it is; a no also
        // turns it to its face. HomePage can call this without a flip, and then FlipFace has
        // nothing to do.
        _ = Feature.SendCanUnlockRequest(canUnlock =>
        {
            if (!this.IsAlive()) return;
            bool hasJokers = App.Instance.Data.User.WalletJoker >= cost;
            if (canUnlock && hasJokers) OnUnlock?.Invoke();
            else if (!canUnlock) FlipFace(null, null);
            if (!hasJokers) Feature.OpenNoJokerPopup(OnTapNo);
        }, MainLayer.TellTrouble);
    }

    public void OnTapNo()
    {
        if (Feature.IsBusy) return;
        // The first callback sends the refusal and reloads on success; the second just turns the
        // tile to its face.
        Feature.OpenRefuseUnlockLayer(() => _ = Feature.SendRefuseUnlockRequest(ReloadAndAutoCollect, MainLayer.TellTrouble), () => FlipFace(null, null));
    }

    public void ReloadAndAutoCollect(DataResponse response) => MainLayer.ReloadAndAutoCollect(response);
}
