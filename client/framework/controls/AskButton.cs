using System.Numerics;

namespace Source.Components.Touch;

/// <summary>
/// Asks the backend. Until the answer is there the button stays down and takes no other tap; when it was no, the button says so and
/// can be tapped again. Whatever comes after its screen has gone is heard by nobody.
/// </summary>
public class AskButton : DefaultButton
{
    /// <summary>Most answers are quicker: then a tap looks like any other one.</summary>
    private const double PatienceTime = 0.2;
    private const float Gap = 10;

    /// <summary>Sends the request; false means trouble, and so does an exception.</summary>
    public Question asks = new();

    /// <summary>What comes after a yes or a no, if the screen is still there.</summary>
    public Listeners done = new(), failed = new();

    /// <summary>No other button of the screen may ask meanwhile. Without it this is true of those that ask the same object.</summary>
    public bool alone;

    /// <summary>What is said after a no.</summary>
    [TextKey] public string trouble = "error.not_done";

    /// <summary>For samples: begins in this state.</summary>
    public AskState shows;

    /// <summary>Templates.</summary>
    public SceneObject? turning, hint;

    private readonly List<SceneObject> _hidden = [];
    private SceneObject? _spinner, _hint;
    private bool _hasDone;

    public bool IsAsking { get; private set; }

    /// <summary>It says that the last question came to nothing.</summary>
    public bool HasTrouble => _hint is { IsDestroyed: false, ActiveInHierarchy: true };

    /// <summary>Also when its screen leaves: what a second tap asked for would be done once more.</summary>
    private bool IsTaken => IsAsking || IsLeaving || SceneObject.Scene?.FindAll<AskButton>().Exists(other => other.IsAsking && Excludes(other)) == true;

    private bool IsLeaving => SceneObject.Scene?.GetSceneController() is { IsClosing: true };

    private bool Excludes(AskButton other) => alone || other.alone || asks.Asked.Intersect(other.asks.Asked).Any();

    protected override void OnStart()
    {
        if (shows == AskState.Busy)
        {
            Begin();
            ShowSpinner();
        }
        else if (shows == AskState.Trouble) ShowTrouble();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        if (!IsTaken) base.OnPointerDown(pointer);
    }

    /// <summary>Who double-clicks wants it once, also when the answer was quicker than his finger. Who taps on wants more.</summary>
    public override void OnPointerClick(PointerEvent pointer)
    {
        if (!IsTaken && !(_hasDone && pointer.ClickCount == 2)) base.OnPointerClick(pointer);
    }

    protected override void ActualClick() => Ask();

    /// <summary>What a tap does, for screens that ask by themselves, too.</summary>
    public async void Ask()
    {
        if (IsTaken) return;
        Begin();
        bool isDone = false;
        try
        {
            // What has to be told of a failure this button tells.
            isDone = await BaseRequest.SendUnaskedAsync(asks.AskAsync);
        }
        catch (Exception e)
        {
            Log.Error($"{SceneObject.GetScenePath()} could not ask: {e}");
        }
        if (!this.IsAlive()) return;
        End();
        _hasDone = isDone;
        if (IsLeaving) return;
        if (isDone) done.Invoke();
        else
        {
            ShowTrouble();
            failed.Invoke();
        }
    }

    private void Begin()
    {
        IsAsking = true;
        _hint?.Destroy();
        _hint = null;
        GetComponent<ButtonLook>()?.Hold();
        this.DelayActionWithId("patience", ShowSpinner, PatienceTime);
    }

    private void End()
    {
        IsAsking = false;
        this.ClearDelayedActionWithId("patience");
        _spinner?.Destroy();
        _spinner = null;
        foreach (var part in _hidden)
            if (part.IsAlive()) part.SetActive(true);
        _hidden.Clear();
        GetComponent<ButtonLook>()?.LetGo();
    }

    /// <summary>It turns in the icon's place, or in that of all that is written there: nothing else moves.</summary>
    private void ShowSpinner()
    {
        if (_spinner != null || GetComponent<ButtonLook>() is not { content: { } content } look) return;
        look.ShowBusy();
        var parts = content.SceneObject.Children.Where(part => part.ActiveSelf).ToList();
        var ink = content.SceneObject.GetComponentInChildren<Text>()?.Color; // an icon may be a picture with colours of its own
        _hidden.AddRange(parts.Find(part => part.Name == "icon") is { } icon ? [icon] : parts);
        foreach (var part in _hidden) part.SetActive(false);
        _spinner = turning!.Copy(content.SceneObject);
        _spinner.SiblingIndex = 0;
        if (ink is { } color) _spinner.GetComponent<Image>()!.Color = color;
    }

    /// <summary>Above the button and all that lies beside it, and inside the window.</summary>
    private void ShowTrouble()
    {
        if (!SceneObject.ActiveInHierarchy) return;
        _ = Jukebox.PlayOneShot("sounds/sfx/refused");
        _hint = hint!.Copy(SceneObject);
        _hint.GetComponentInChildren<LocalizedText>()!.TranslationSlug = trouble;
        var canvas = _hint.GetComponent<Canvas>()!;
        canvas.SortingOrder = canvas.Root.SortingOrder;
        var (box, half) = (_hint.Box, (Display.Size - _hint.Box.Size) / 2 - new Vector2(Gap));
        float way = (Box.Size.Y + box.Size.Y) / 2 + Gap;
        var middle = Box.ToWorld(Box.Rect.Center) - canvas.Center;
        if (middle.Y + way > half.Y) way = -way;
        var place = new Vector2(Math.Clamp(middle.X, -half.X, half.X), middle.Y + way);
        box.Position = new Vector3(place + canvas.Center, box.Position.Z);
    }
}

public enum AskState { Rest, Busy, Trouble }
