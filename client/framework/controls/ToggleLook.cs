using Engine;
using Source.Components.Touch;

namespace Source.Components.Common;

/// <summary>Gives a switch a second face, so that its state is seen without colours, too.</summary>
public sealed class ToggleLook : Component
{
    /// <summary>Shown while the switch is on.</summary>
    public SceneObject? on;

    protected override void OnCreate() => GetComponent<ToggleSlider>()!.onValueChanged.Add(Show);

    protected override void OnEnable() => Show(GetComponent<ToggleSlider>()!.IsOn);

    private void Show(bool isOn) => on?.SetActive(isOn);
}
