namespace Source.Features.LobbyGameSearch;

public enum GameOrder { Alphabet, Recommended }

public enum PadsType { Num, Char }

/// <summary>The typewriter. Its own keys and those of a real keyboard write into the same line.</summary>
public sealed class SearchKeyboard : Component, IFocusHandler
{
    /// <summary>What the list of games was last asked for.</summary>
    private readonly record struct KeyboardState(string Output, GameOrder Order);

    /// <summary>An edit that changes nothing does not filter again.</summary>
    public bool preventFrequentInvoke;

    /// <summary>Shows the query, and is the only place that keeps it.</summary>
    public Text? output;

    /// <summary>Shown while the query is empty.</summary>
    public SceneObject? tapToSearchMsg;
    public Pads? charPads, numPads;

    private KeyboardState _lastState;
    private Pads? _typing;

    public event Action<string, GameOrder>? OnPressKey;

    private string Query { get => output!.Value; set => output!.Value = value; }

    public void Initialize()
    {
        _lastState = new KeyboardState("_NEW", GameOrder.Alphabet);
        Query = "";
        charPads!.Initialize(this);
        numPads!.Initialize(this);
        UpdateOutput();
        SetPads(PadsType.Char);
    }

    /// <summary>Only the pads that are seen type.</summary>
    public void SetPads(PadsType type)
    {
        _typing?.OnPressKey -= OnKeyPressed;
        charPads!.Visibility = type == PadsType.Char;
        numPads!.Visibility = type == PadsType.Num;
        _typing = type == PadsType.Char ? charPads : numPads;
        _typing.OnPressKey += OnKeyPressed;
    }

    public void UpdateOutput() => tapToSearchMsg?.SetActive(Query.Length == 0);

    // ---- edits

    public void OnKeyPressed(string keyValue) => Edit(Query + keyValue);

    public void SpacePressed() => Edit(Query + " ");

    public void BackspacePressed() => Edit(Query.Length > 0 ? Query[..^1] : "");

    private void Edit(string query)
    {
        Query = query;
        UpdateOutput();
        if (CanInvoke(GameOrder.Alphabet)) OnPressKey?.Invoke(query, GameOrder.Alphabet);
    }

    /// <summary>Shows what the house recommends first, until the next edit.</summary>
    public void RecommendedPressed()
    {
        UpdateOutput();
        OnPressKey?.Invoke(Query, GameOrder.Recommended);
    }

    public bool CanInvoke(GameOrder newOrder)
    {
        var state = new KeyboardState(Query, newOrder);
        if (preventFrequentInvoke && state == _lastState) return false;
        _lastState = state;
        return true;
    }

    // ---- a real keyboard

    private SceneController? Screen => field ??= SceneObject.Scene?.GetSceneController();

    private bool TakesKeys => Screen is { IsClosing: false } screen && App.Instance.Scenes.TakesKeys(screen);

    protected override void OnEnable() => Focus.KeyLeft += OnKeyLeft;

    protected override void OnDisable()
    {
        Focus.KeyLeft -= OnKeyLeft;
        Focus.Leave(SceneObject);
    }

    /// <summary>Whoever clicks somewhere still writes here; only who goes to the games by keyboard has left.</summary>
    protected override void OnFrame()
    {
        if (Focus.Current != SceneObject && !(Focus.Current != null && Focus.ByKeyboard) && TakesKeys) Focus.Current = SceneObject;
    }

    public void OnFocus() { }
    public void OnBlur() { }

    public void OnText(string text)
    {
        foreach (var letter in text.ToUpperInvariant())
            if (letter == ' ') SpacePressed();
            else if (!char.IsControl(letter)) Strike(letter.ToString());
    }

    /// <summary>Return has nothing to press here.</summary>
    public bool OnKey(KeyPress key)
    {
        if (key.Key == Key.Backspace) BackspacePressed();
        return key.Key is Key.Backspace or Key.Return or Key.KeypadEnter or Key.Space;
    }

    /// <summary>Letters lead back here from a game that was reached by Tab.</summary>
    private void OnKeyLeft(KeyPress key)
    {
        if (Focus.Current == SceneObject || !TakesKeys || key.Control || key.Alt) return;
        if (key.Key == Key.Backspace) BackspacePressed();
        else if (key.Key is >= Key.A and <= Key.Z) Strike(key.Key.ToString());
    }

    /// <summary>A letter that has a key of its own moves it.</summary>
    private void Strike(string letter)
    {
        if (_typing!.Find(letter) is { } key) key.Strike();
        else OnKeyPressed(letter);
    }
}
