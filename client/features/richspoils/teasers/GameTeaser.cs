using Source.Events.RichSpoils.Components.Views;

namespace Source.Events.RichSpoils.Teasers;

/// <summary>The panel beside a running game: suitcases pile up before the gate, which opens when they are all there.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    public CollectSuitcasesView? collectSuitcasesView;

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Event.Instance is not { } deal) return;
        deal.Updated += OnDataChanged;
        OnDataChanged(deal);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Event.Instance?.Updated -= OnDataChanged;
    }

    private void OnDataChanged(Event deal)
    {
        if (deal.Data is { } data) collectSuitcasesView!.UpdateView(data);
    }

    public void OnTapInfo() => Event.Instance.OpenInfoScene();
    public void OnTapCollect() => Event.Instance.OpenGameScene();
}
