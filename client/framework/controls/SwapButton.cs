/*
 * Keeps one on/off state and shows one of two child objects for it. A click, a group or a page dot
 * all go through Active, which swaps the faces and then tells the listeners. Without two living
 * faces the state cannot change.
 */
namespace Source.Components.Touch;

/// <summary>A button with two faces, one for each state.</summary>
public class SwapButton : DefaultButton
{
    public bool useSwapping = true;
    public SceneObject? defaultSwap, activeSwap;
    public bool activateOnClick = true;
    public bool allowToggleBack = true;
    public Listeners onActivated = new(), onDeactivated = new();

    private bool _active;

    public event Action? Activated, Deactivated;

    public bool AllowToggleBack { get => allowToggleBack; set => allowToggleBack = value; }
    public bool WillToggle => useSwapping && defaultSwap.IsAlive() && activeSwap.IsAlive();

    public bool Active
    {
        get => _active;
        set
        {
            if (!WillToggle) return;
            defaultSwap!.SetActive(!value);
            activeSwap!.SetActive(value);
            // The faces are set even when the state stays the same, which corrects wrongly
            // authored ones; listeners hear real changes only.
            if (_active == value) return;
            _active = value;
            (value ? onActivated : onDeactivated).Invoke();
            (value ? Activated : Deactivated)?.Invoke();
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // A state set before creation keeps its face.
        if (WillToggle && !_active) activeSwap!.SetActive(false);
    }

    protected override void ActualClick()
    {
        if (activateOnClick && (!_active || allowToggleBack)) Active = !_active;
    }
}
