namespace Source.Features.TutorialStory;

/// <summary>
/// The layer of a tutorial: the dark, Morwen and what she says. A tap anywhere closes it, and so does Escape. Enter and Space tap what she
/// points at.
/// </summary>
public sealed class TutorialPrefab : Component
{
    private const double FadeTime = 1;

    public MorwenCharacter? morwen;
    public Popup? bubble;
    public CanvasGroup? fadeCanvas;

    private Action? _close;

    public Box RTransform => Box;

    /// <summary>What she points at.</summary>
    public SceneObject? Target { get; set; }
    public DefaultButton CloseButton => field ??= GetComponent<DefaultButton>()!;

    /// <summary>Invisible, and open for every tap until it shows.</summary>
    public void Initialize(Action closeAction)
    {
        _close = closeAction;
        fadeCanvas!.Alpha = 0;
        fadeCanvas.BlocksInput = false;
        morwen?.Initialize();
        Box.StretchToParent();
        bubble?.OnTap += closeAction;
        CloseButton.Clicked += closeAction;
    }

    /// <param name="then">It can be seen. Before that a tap is meant for what lies below.</param>
    public void Show(Action? then = null) => fadeCanvas!.FadeTo(1, FadeTime).OnComplete(() =>
    {
        fadeCanvas!.BlocksInput = true;
        then?.Invoke();
    });

    protected override void OnFrame()
    {
        // What lies over her has the keys meanwhile.
        if (fadeCanvas!.Alpha <= 0.1f || SceneObject.Scene!.GetSceneController() is { } screen && !App.Instance.Scenes.TakesKeys(screen)) return;
        if (Keyboard.WasPressed(Key.Escape)) _close?.Invoke();
        else if (Target != null && (Keyboard.WasPressed(Key.Return) || Keyboard.WasPressed(Key.KeypadEnter) || Keyboard.WasPressed(Key.Space))) Pointers.Click(Target);
    }
}
