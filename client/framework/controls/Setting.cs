using Source.Components.Touch;

namespace Source.Components.Common;

/// <summary>A line of the settings: the whole line is a button that turns its switch over.</summary>
/// <remarks>The switch itself takes no hits, or a tap on it would pass the line by.</remarks>
public class Setting : Component
{
    /// <summary>What the switch shows until somebody decides.</summary>
    public bool defaultOn = true;

    /// <summary>The icon of each state; with only one of them it never changes.</summary>
    [AssetAddress] public string onImageAddress = "";
    [AssetAddress] public string offImageAddress = "";
    public bool animateWholeButton = true;
    public DefaultButton? button;
    public SkinableImage? icon;
    public SkinableText? text;
    public ToggleSlider? toggle;

    /// <summary>The player tapped the line; tells the state that it has now.</summary>
    public Listeners<bool> onToggle = new();

    private TweenAnimation? _buttonAnimation;
    private bool _isDecided;

    public string OnImageAddress
    {
        get => onImageAddress;
        set
        {
            onImageAddress = value;
            UpdateIcon();
        }
    }

    public string OffImageAddress
    {
        get => offImageAddress;
        set
        {
            offImageAddress = value;
            UpdateIcon();
        }
    }

    public bool IsOn
    {
        get => toggle?.IsOn ?? defaultOn;
        set
        {
            _isDecided = true;
            if (toggle == null || toggle.IsOn == value) return;
            toggle.IsOn = value;
            UpdateIcon();
        }
    }

    protected override void OnCreate()
    {
        _buttonAnimation = button?.GetComponent<TweenAnimation>();
        button?.Clicked += OnTap;
        if (!_isDecided && toggle != null)
        {
            toggle.isOn = defaultOn;
            toggle.OnValidate();
        }
        UpdateIcon();
    }

    private void OnTap()
    {
        if (animateWholeButton) _buttonAnimation?.Tween?.Restart();
        if (toggle is { SceneObject.ActiveInHierarchy: true }) toggle.Toggle();
        UpdateIcon();
        onToggle.Invoke(IsOn);
    }

    private void UpdateIcon()
    {
        if (icon == null || onImageAddress == "" || offImageAddress == "") return;
        var address = IsOn ? onImageAddress : offImageAddress;
        if (icon.Address != address) icon.Address = address;
    }
}
