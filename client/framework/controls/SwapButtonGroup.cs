/*
 * Keeps at most one of the swap buttons below it active by listening to their Activated events.
 * Turning the others off raises only Deactivated, so the handler does not call itself again.
 */
using Source.AssetManagement.Assets;

namespace Source.Components.Touch;

/// <summary>Swap buttons of which one is active.</summary>
public class SwapButtonGroup : Component
{
    public SwapButton? buttonToActivate;

    public SwapButton? ButtonToActivate { get => buttonToActivate; set => buttonToActivate = value; }

    protected override void OnStart()
    {
        foreach (var button in SceneObject.GetComponentsInChildren<SwapButton>(includeInactive: true))
        {
            // A click on the active button must not turn it off, or none would be left.
            button.AllowToggleBack = false;
            button.Activated += () => DeactivateOthers(button);
        }
        // Comes after the loop, so that this activation already turns the others off.
        if (buttonToActivate != null) buttonToActivate.Active = true;
    }

    private void DeactivateOthers(SwapButton active)
    {
        Log.Print("activate button" + active.SceneObject.Name, AssetManager.LogTag);
        foreach (var button in SceneObject.GetComponentsInChildren<SwapButton>(includeInactive: true))
        {
            if (button == active) continue;
            Log.Print("deactivate button" + button.SceneObject.Name, AssetManager.LogTag);
            button.Active = false;
        }
    }
}
