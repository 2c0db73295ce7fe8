using Source.Components.SwitchView;

namespace Source.Events.Competition2Shared.Views;

/// <summary>Something was won; the player goes on when he has seen it.</summary>
public sealed class CollectableView : SwitchViewController
{
    private Action? _continueCallback;

    public void Activate(Action onContinue)
    {
        _continueCallback = onContinue;
        Activate(false);
    }

    public void OnTapContinue() => _continueCallback?.Invoke();
}
