/*
 * Keeps at most one child view open by listening to the views themselves. Whoever activates a
 * view, its event leads to OnSubViewActivated, which records it and sends the others away. The
 * history's top is the view shown last, and going back pops it and activates the one beneath.
 * Public methods call Init first, since they may be used before OnCreate.
 */
namespace Source.Components.SwitchView;

/// <summary>Shows one of the views that are its direct children and remembers the way back.</summary>
public class SwitchViewManager : Component
{
    public SwitchViewController? initialActiveView;

    private readonly Stack<SwitchViewController> _viewHistory = [];
    private bool _initialized;

    public event Action<SwitchViewController>? SubViewActivated;

    public SwitchViewController? InitialActiveView { get => initialActiveView; set => initialActiveView = value; }
    public IEnumerable<SwitchViewController> Views => SceneObject.Children.Select(c => c.GetComponent<SwitchViewController>()).OfType<SwitchViewController>();
    public SwitchViewController? ActiveView => Views.FirstOrDefault(v => v.IsActive);

    protected override void OnCreate() => Init();

    public void Init()
    {
        if (_initialized) return;
        // Set first: the views that this shows ask their manager for things.
        _initialized = true;
        foreach (var view in Views.ToArray())
        {
            view.Activated += OnSubViewActivated;
            // Hides without an exit: no animation and no events.
            view.SceneObject.SetActive(false);
        }
        if (initialActiveView == null) return;
        // A view already showing would ignore Activate and raise no event, so it is recorded by
        // hand.
        if (initialActiveView.IsActive) _viewHistory.Push(initialActiveView);
        else initialActiveView.Activate(false);
    }

    public void OnSubViewActivated(SwitchViewController view, bool instant)
    {
        // On the way back the view is already on top and isn't pushed twice: from A, B, C the pop
        // leaves A, B, and activating B keeps it so.
        if (!_viewHistory.TryPeek(out var top) || top != view) _viewHistory.Push(view);
        foreach (var other in Views.ToArray())
            if (other != view && other.IsActive) other.Deactivate(instant);
        SubViewActivated?.Invoke(view);
    }

    public void ActivateViewByName(string viewName) => ActivateViewByName(viewName, false);

    public void ActivateViewByName(string viewName, bool instant)
    {
        Init();
        if (Views.FirstOrDefault(v => v.SceneObject.Name.Equals(viewName, StringComparison.OrdinalIgnoreCase)) is { } view) view.Activate(instant);
        else Log.Error($"The SwitchViewController \"{viewName}\" doesn't exist under this SwitchViewManager!");
    }

    public bool ActivatePreviousView()
    {
        Init();
        // The top is the current view, so a way back needs a second entry.
        if (_viewHistory.Count < 2) return false;
        _viewHistory.Pop();
        _viewHistory.Peek().Activate(false);
        return true;
    }

    /// <summary>The same for listeners of scene files.</summary>
    public void ActivatePreviousViewVoid() => ActivatePreviousView();

    public void ClearViewHistory()
    {
        Init();
        _viewHistory.Clear();
        // The shown view stays as the base, so the next one opened can lead back to it.
        if (ActiveView is { } active) _viewHistory.Push(active);
    }

    public void DeactivateAllActiveViews(bool instant)
    {
        // The history is kept: after A, B, going back from here opens A.
        Init();
        foreach (var view in Views.ToArray())
            if (view.IsActive) view.Deactivate(instant);
    }
}
