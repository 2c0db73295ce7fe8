using Source.Components.Touch;

namespace Source.Components.Common;

/// <summary>Gives a switch a second face, so that its state is seen without colours, too, and a sound for each way.</summary>
public sealed class ToggleLook : Component, IClickHandler
{
    /// <summary>Shown while the switch is on.</summary>
    public SceneObject? on;

    private ToggleSlider Switch => GetComponent<ToggleSlider>()!;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (Switch.Interactable) _ = Jukebox.PlayOneShot(Switch.IsOn ? "sounds/sfx/toggle_on" : "sounds/sfx/toggle_off");
    }

    protected override void OnCreate() => Switch.onValueChanged.Add(Show);

    protected override void OnEnable() => Show(Switch.IsOn);

    private void Show(bool isOn) => on?.SetActive(isOn);
}
