namespace Engine;

/// <summary>An on/off switch: a click turns it over and shows or hides its mark.</summary>
public class Toggle : Component, IClickHandler
{
    private bool _isOn;

    /// <summary>Shows while the switch is on.</summary>
    public SceneObject? Mark;
    public bool Interactable = true;
    public Listeners<bool> ValueChanged = new();

    [Authored]
    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (_isOn == value) return;
            SetQuietly(value);
            ValueChanged.Invoke(value);
        }
    }

    /// <summary>Shows a state that somebody else decided, without telling the listeners.</summary>
    public void SetQuietly(bool isOn)
    {
        _isOn = isOn;
        Mark?.SetActive(isOn);
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        if (Interactable) IsOn = !IsOn;
    }

    protected override void OnCreate() => Mark?.SetActive(_isOn);
}
