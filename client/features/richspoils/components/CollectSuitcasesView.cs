using Source.Events.RichSpoils.Network;
using Source.Events.RichSpoils.Notifications;

namespace Source.Events.RichSpoils.Components.Views;

/// <summary>The pile of collected suitcases. A new one falls onto it; with the last one the gate opens.</summary>
public sealed class CollectSuitcasesView : Component
{
    /// <summary>The suitcases in the order in which they come.</summary>
    public SceneObject? suitcases;

    /// <summary>While suitcases are collected, and when they are all there.</summary>
    public SceneObject? closed, opened;
    public LocalizedText? titleTxt;
    public SkinableText? amountTxt;
    public ProgressBar? progressBar;
    public ImageFX? imageFx;

    /// <summary>What the pile shows; it was there before the player looked.</summary>
    private int? _amount;
    private bool _isFull;

    private List<Suitcase> Suitcases => field ??= suitcases!.GetComponentsInChildren<Suitcase>(includeInactive: true);

    public void UpdateView(DataResponse data)
    {
        bool isCollecting = data.Status == GameStatus.Running;
        closed!.SetActive(isCollecting);
        opened!.SetActive(!isCollecting);
        titleTxt!.SetReplacements("amount", $"{data.Max}", "", "");
        progressBar!.Progress = data.Progress;
        if (data.Progress >= 1 && !_isFull) imageFx!.Play();
        _isFull = data.Progress >= 1;
        if (!isCollecting) return;
        amountTxt!.Value = CollectedSuitcasesNotification.Describe(data.Amount, data.Max);
        if (data.Amount != _amount) ShowPile(data, isNew: _amount != null);
        _amount = data.Amount;
    }

    private void ShowPile(DataResponse data, bool isNew)
    {
        foreach (var (i, suitcase) in Suitcases.Index())
        {
            suitcase.SceneObject.SetActive(i < data.Amount);
            if (!isNew || i != data.Amount - 1) continue;
            suitcase.Fall();
            imageFx!.Play();
            App.Instance.Notifications.ShowNotification(new CollectedSuitcasesNotification(data.Amount, data.Max));
        }
    }
}
