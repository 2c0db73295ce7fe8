/*
 * Takes a view through entry, showing, exit and hiding. Activate switches the object on and tells
 * listeners before the entry animation plays; Deactivate plays the exit first and switches the
 * object off at the end. Each direction has a finishing method, reached when the animations are
 * over, when the change is instant, or when the opposite call interrupts. The routine fields tell
 * the methods what is still under way, so the finishing methods clear them.
 */
namespace Source.Components.SwitchView;

/// <summary>One of several views that share a place, with animations for its entry and exit.</summary>
/// <remarks>Its routines run on the application object, so that they go on while the view is being hidden.</remarks>
[Requires(typeof(CanvasGroup))]
public class SwitchViewController : Component
{
    public string entryAnimationId = "entry", exitAnimationId = "exit";

    /// <summary>
    /// Set only while there is something to interrupt. A set exit routine also makes IsActive
    /// false, although the object is still switched on.
    /// </summary>
    private Routine? _activationRoutine, _entryRoutine, _exitRoutine;
    private Tween[] _entryTweens = [], _exitTweens = [];

    public event Action<SwitchViewController, bool>? Activated, Deactivated;
    public event Action<SwitchViewController>? EntryAnimationFinished, ExitAnimationStarted;

    public CanvasGroup CanvasGroup => field ??= GetComponent<CanvasGroup>()!;
    public SwitchViewManager? Manager => SceneObject.GetComponentInParent<SwitchViewManager>(includeInactive: true);
    public bool IsActive => SceneObject.ActiveSelf && _exitRoutine == null;

    public virtual void Activate(bool instant)
    {
        if (IsActive) return;
        if (_exitRoutine != null)
        {
            // The interrupted exit is completed in full, so listeners get Deactivated before the
            // new Activated.
            _exitRoutine.Stop();
            FinishDeactivation(false);
        }
        SceneObject.SetActive(true);
        CanvasGroup.BlocksInput = true;
        Activated?.Invoke(this, instant);
        OnActivated(instant);
        // Whoever heard of it may have gone on to another view.
        if (!IsActive) return;
        if (instant)
        {
            PlayEntry();
            FinishActivation();
        }
        else _activationRoutine = Started(App.Instance.StartRoutine(ActivationRoutine()));
    }

    public virtual void Deactivate(bool instant)
    {
        if (!IsActive) return;
        if (_activationRoutine != null || _entryRoutine != null)
        {
            _activationRoutine?.Stop();
            _entryRoutine?.Stop();
            // Brings the entry to its end state before the exit begins, so EntryAnimationFinished
            // is raised for a cut-off entry as well.
            FinishActivation();
        }
        if (instant)
        {
            BeginExit();
            FinishDeactivation(true);
        }
        else App.Instance.StartRoutine(DeactivationRoutine());
    }

    protected virtual void OnActivated(bool wasInstant) { }
    protected virtual void OnDeactivated(bool wasInstant) { }

    /// <summary>A routine may already be over when its start returns.</summary>
    private static Routine? Started(Routine? routine) => routine is { IsRunning: true } ? routine : null;

    private IEnumerator<Wait> ActivationRoutine()
    {
        // The object can be switched on under a hidden parent; the entry animation waits until it
        // can be seen.
        while (!SceneObject.ActiveInHierarchy)
        {
            Log.Print("Wait for activation. " + SceneObject.Name);
            yield return Wait.Frame;
            if (this.IsAlive() && SceneObject.ActiveSelf) continue;
            // Hidden again without an exit: there is nothing left to wait for.
            _activationRoutine = null;
            yield break;
        }
        CanvasGroup.BlocksInput = true;
        PlayEntry();
        if (_entryTweens.Length > 0)
        {
            _entryRoutine = App.Instance.StartRoutine(_entryTweens.WaitForTweensToComplete());
            yield return Wait.Until(_entryRoutine);
        }
        FinishActivation();
    }

    /// <summary>
    /// Animations under the joined id, "entryexit" by default, are played for the entry and for the
    /// exit.
    /// </summary>
    private void PlayEntry() => _entryTweens =
        [.. SceneObject.PlayChildrenAnimations(entryAnimationId), .. SceneObject.PlayChildrenAnimations(entryAnimationId + exitAnimationId)];

    private void FinishActivation()
    {
        // The routine runs on the application object and can outlive the view.
        if (!this.IsAlive()) return;
        foreach (var tween in _entryTweens) tween.Complete();
        _activationRoutine = _entryRoutine = null;
        EntryAnimationFinished?.Invoke(this);
    }

    private void BeginExit()
    {
        // No exit routine is set yet, so IsActive still reads true for these listeners.
        ExitAnimationStarted?.Invoke(this);
        CanvasGroup.BlocksInput = false;
        _exitTweens = [.. SceneObject.PlayChildrenAnimations(exitAnimationId), .. SceneObject.PlayChildrenAnimations(entryAnimationId + exitAnimationId, true)];
    }

    private IEnumerator<Wait> DeactivationRoutine()
    {
        BeginExit();
        if (_exitTweens.Length > 0)
        {
            _exitRoutine = App.Instance.StartRoutine(_exitTweens.WaitForTweensToComplete());
            // When the wait ends, the field may be empty or hold a newer exit; the copy tells them
            // apart.
            var exit = _exitRoutine;
            yield return Wait.Until(exit);
            // Somebody showed the view again and has already finished this exit.
            if (_exitRoutine != exit) yield break;
        }
        FinishDeactivation(false);
    }

    private void FinishDeactivation(bool instant)
    {
        if (!this.IsAlive()) return;
        foreach (var tween in _exitTweens) tween.Complete();
        _exitRoutine = null;
        // Undoes the exit's changes, so that the next showing doesn't start from a faded or moved
        // view. The routine field is cleared before listeners are called, which lets them activate
        // the view again.
        foreach (var tween in _exitTweens) tween.Rewind();
        SceneObject.SetActive(false);
        CanvasGroup.BlocksInput = false;
        Deactivated?.Invoke(this, instant);
        OnDeactivated(instant);
    }
}
