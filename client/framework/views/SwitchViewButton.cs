/*
 * Ties a button's active look to a view. Taps only ask the view to open or close; the look follows
 * from the view's events, so it is also right when something else switches the view.
 */
using Source.Components.Touch;

namespace Source.Components.SwitchView;

/// <summary>Opens a view and looks active while that view shows.</summary>
public class SwitchViewButton : SwapButton
{
    public SwitchViewController? switchViewToActivate;

    /// <summary>A tap on the button of the shown view closes it.</summary>
    public bool allowToggle;

    public SwitchViewController? SwitchViewToActivate { get => switchViewToActivate; set => switchViewToActivate = value; }
    public bool AllowToggle { get => allowToggle; set => allowToggle = value; }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (switchViewToActivate == null) return;
        switchViewToActivate.Activated += (_, _) => Active = true;
        switchViewToActivate.ExitAnimationStarted += _ => Active = false;
    }

    protected override void OnStart()
    {
        // Catches up with a view that was shown before the handlers were attached.
        if (switchViewToActivate != null) Active = switchViewToActivate.IsActive;
    }

    protected override void ActualClick()
    {
        if (!activateOnClick) return;
        if (!switchViewToActivate.IsAlive()) Log.Error("SwitchViewController reference not set", "subviews");
        else if (!switchViewToActivate.IsActive) switchViewToActivate.Activate(false);
        else if (allowToggle) switchViewToActivate.Deactivate(false);
    }
}
