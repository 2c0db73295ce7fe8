/*
 * Scales and fades a text bubble in, lets it stay, and closes it again. Open resets the bubble,
 * takes input and starts the tweens; the end of the fade sets the timer that calls Close. A flag
 * makes a second Open or Close do nothing, and every jump through Set first kills the running
 * tweens.
 */
namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>Tells what a booster does, and closes by itself.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class Bubble : Component
{
    private const string Timer = "close";

    public SkinableText? descriptionTxt;

    /// <summary>Seconds that it takes to open and to close, and that it stays.</summary>
    public float animationSpeed = 0.25f, appearanceDuration = 4;
    public Ease animationEase = Ease.OutBack;
    public float width = 400;

    private CanvasGroup? _group;
    private bool _isOpen;

    private CanvasGroup Group => _group ??= GetComponent<CanvasGroup>()!;

    protected override void OnCreate()
    {
        Catch(false);
        CloseImmediately();
    }

    public void Open(string text)
    {
        if (_isOpen || string.IsNullOrEmpty(text)) return;
        CloseImmediately();
        _isOpen = true;
        Catch(true);
        descriptionTxt?.Value = text;
        Transform.ScaleTo(1, animationSpeed).SetEase(animationEase);
        // The wait begins only when the fade is done: with the defaults, Close runs 0.25 + 4 =
        // 4.25 seconds after Open.
        Group.FadeTo(1, animationSpeed).OnComplete(() => this.DelayActionWithId(Timer, Close, appearanceDuration));
    }

    public void Close()
    {
        if (!_isOpen) return;
        // Ends an opening still under way, so that the closing starts from full size. It also sets
        // _isOpen, which is why the flag is cleared only afterwards.
        OpenImmediately();
        Catch(false);
        _isOpen = false;
        this.ClearDelayedActionWithId(Timer);
        Transform.ScaleTo(0, animationSpeed).SetEase(animationEase);
        Group.FadeTo(0, animationSpeed);
    }

    public void OpenImmediately()
    {
        Set(1);
        _isOpen = true;
    }

    public void CloseImmediately()
    {
        Set(0);
        Box.Size = Box.Size with { X = width };
        _isOpen = false;
    }

    private void Set(float shown)
    {
        Tween.KillAll(Transform);
        Tween.KillAll(Group);
        Transform.LocalScale = new(shown);
        Group.Alpha = shown;
    }

    private void Catch(bool input) => (Group.BlocksInput, Group.Interactable) = (input, input);
}
