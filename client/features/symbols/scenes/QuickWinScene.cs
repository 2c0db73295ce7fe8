/*
 * Runs the quick-win popup as a cycle of three states, each with its own button object: ready to
 * spin, spinning, and ready to collect. The Spin methods switch between them, and Collect sends
 * the request whose answer either leads back to the first state or leaves the collect button in
 * place for another try.
 */
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Network.Request;

namespace Source.Features.Symbols.Scenes;

/// <summary>The quick-win machine: spin, collect, spin again.</summary>
public sealed class QuickWinScene : SceneController
{
    public QuickWinSlot? quickWinSlot;

    /// <summary>Keeps the pointer away while the prize is being collected.</summary>
    public SceneObject? collectRaycastBlocker;
    public SceneObject? spinButton, spinBusy, collectButton;
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter) { }

    protected override void OnStart() => this.DelayAction(quickWinSlot!.Begin, 1);

    public void SpinPressed() => Show(spinBusy);
    public void SpinFailed() => Show(spinButton);
    public void SpinComplete() => Show(collectButton);

    private void Show(SceneObject? shown)
    {
        // Comparing with the wanted button turns one on and the others off in a single pass, so
        // two states cannot show together.
        foreach (var button in new[] { spinButton, spinBusy, collectButton }) button?.SetActive(button == shown);
    }

    public void Collect()
    {
        // The active blocker doubles as the mark of a running request, so a second tap sends
        // nothing.
        if (collectRaycastBlocker is { ActiveSelf: true }) return;
        collectRaycastBlocker?.SetActive(true);
        new QuickWinCollectRequest().Request(_ => Collected(true), _ => Collected(false));
    }

    /// <summary>What was not collected is still there for the next tap.</summary>
    private void Collected(bool isPaid)
    {
        // The answer may arrive after the scene has gone.
        if (!this.IsAlive()) return;
        collectRaycastBlocker?.SetActive(false);
        if (!isPaid)
        {
            Feature.TellFailure();
            return;
        }
        // The prize is read for the chips before Init prepares the slot for the next spin.
        if (quickWinSlot!.Prize is { } prize) chips?.MakeItRain([prize]);
        Show(spinButton);
        quickWinSlot.Init();
    }

    public void OpenInfoView() => App.Instance.Scenes.ShowPopupScene("symbols/scenes/Info");
}

/// <summary>How quick wins work.</summary>
public sealed class SymbolsInfoScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}
