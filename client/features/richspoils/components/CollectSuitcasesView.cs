using Source.Events.RichSpoils.Network;
using Source.Events.RichSpoils.Notifications;

namespace Source.Events.RichSpoils.Components.Views;

/// <summary>The suitcases that the player has collected. With the last one the gate opens.</summary>
public sealed class CollectSuitcasesView : Component
{
    public GameProgression? progression;
    public SuitcasesHandler? suitcasesHandler;
    public SkinableText? amountTxt;

    /// <summary>While suitcases are collected, and when they are all there.</summary>
    public SceneObject? closed, opened;

    /// <summary>What is shown; it was there before the player looked.</summary>
    private int? _amount;

    public void UpdateView(DataResponse data)
    {
        bool isCollecting = data.Status == GameStatus.Running;
        closed!.SetActive(isCollecting);
        opened!.SetActive(!isCollecting);
        progression!.UpdateProgression(data);
        if (!isCollecting) return;
        amountTxt!.Value = CollectedSuitcasesNotification.Describe(data.Amount, data.Max);
        if (data.Amount == _amount) return;
        bool isNew = _amount != null && data.Amount > 0;
        _amount = data.Amount;
        suitcasesHandler!.Show(data.Amount, isNew);
        if (!isNew) return;
        progression.PlayFx();
        App.Instance.Notifications.ShowNotification(new CollectedSuitcasesNotification(data.Amount, data.Max));
    }
}
