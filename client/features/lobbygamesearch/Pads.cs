namespace Source.Features.LobbyGameSearch;

/// <summary>One set of keys: letters, or digits and signs.</summary>
public sealed class Pads : Component
{
    /// <summary>The set that the switch button leads to.</summary>
    public PadsType type;
    public DefaultButton? switchBtn, spaceBtn, backspaceBtn, recommendedBtn;

    private List<SearchKey> _keys = [];

    public event Action<string>? OnPressKey;

    public bool Visibility
    {
        get => SceneObject.ActiveSelf;
        set => SceneObject.SetActive(value);
    }

    public void Initialize(SearchKeyboard keyboard)
    {
        switchBtn!.Clicked += () => keyboard.SetPads(type);
        spaceBtn!.Clicked += keyboard.SpacePressed;
        backspaceBtn!.Clicked += keyboard.BackspacePressed;
        recommendedBtn!.Clicked += keyboard.RecommendedPressed;
        _keys = SceneObject.GetComponentsInChildren<SearchKey>(includeInactive: true);
        foreach (var key in _keys) key.Initialize(this);
    }

    public void OnKeyPressed(string keyValue) => OnPressKey?.Invoke(keyValue);

    public SearchKey? Find(string output) => _keys.Find(key => key.output == output);
}

/// <summary>A key of the typewriter.</summary>
public sealed class SearchKey : Component
{
    private const float Way = 0.86f;
    private const double WayTime = 0.14;

    /// <summary>What it types, and what stands on it.</summary>
    public string output = "";

    private Pads? _pads;

    public void Initialize(Pads pads)
    {
        _pads = pads;
        SceneObject.GetComponentInChildren<Text>(includeInactive: true)?.Value = output;
        GetComponent<DefaultButton>()!.Clicked += OnPressed;
    }

    public void OnPressed() => _pads?.OnKeyPressed(output);

    /// <summary>The same key of a real keyboard was pressed.</summary>
    public void Strike()
    {
        Tween.CompleteAll(Transform);
        Transform.ScaleTo(1, WayTime).From(new System.Numerics.Vector3(Way));
        _ = Jukebox.PlayOneShot("sounds/sfx/click_button", AudioManager.Channel.SFX, 0.5f, 1);
        OnPressed();
    }
}
