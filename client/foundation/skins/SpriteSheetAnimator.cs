/*
 * Steps through an array of sprites on an Image, forwards or backwards, once or in a loop. Animate
 * and AnimateBackwards go through Play, which replaces the running routine with a new PlayFrames.
 * When there are no frames yet, PlayFrames notes the direction in _waitsForFrames and ends, and
 * the Spritesheet setter starts it again once frames arrive. ShowLastFrame leaves a similar
 * request for the setter.
 */
namespace Source.AssetManagement.Assets.Skinable;

/// <summary>Plays a row of sprites on the image of its object.</summary>
[Requires(typeof(Image))]
public class SpriteSheetAnimator : Component
{
    [Authored] private Sprite[]? spritesheet;
    public Listeners onAnimationFinished = new();
    [Authored] private int _fps = 15;
    [Authored] private bool _isLooping = true;

    /// <summary>Plays from the first frame on whenever the component is enabled.</summary>
    public bool animateOnAwake = true;

    private Image? _img;
    private bool _showLastFrameRequest;

    /// <summary>It was started before there were frames; true for backwards.</summary>
    private bool? _waitsForFrames;

    public Image Img => _img ??= GetComponent<Image>()!;
    public bool IsPlaying { get; private set; }

    public int Fps
    {
        get => _fps;
        // Keeps the divisor of the frame time above zero: 0 becomes 1, and 100 becomes 60.
        set => _fps = Math.Clamp(value, 1, 60);
    }

    public bool IsLooping
    {
        get => _isLooping;
        set
        {
            // Compared with the old value, so that setting true again does not restart a running
            // loop.
            if (value && !_isLooping && animateOnAwake) Animate();
            _isLooping = value;
        }
    }

    public Sprite[]? Spritesheet
    {
        get => spritesheet;
        set
        {
            spritesheet = value;
            if (value is { Length: > 0 }) Img.Sprite = _showLastFrameRequest ? value[^1] : value[0];
            _showLastFrameRequest = false;
            // Play clears the wait, so later sheets do not restart the animation by this path.
            if (value is { Length: > 0 } && _waitsForFrames is { } backwards && IsActiveAndEnabled) Play(backwards);
        }
    }

    /// <summary>Seconds that one round takes; 1 without frames.</summary>
    public float PlayTime => spritesheet == null ? 1 : spritesheet.Length / (float)_fps;

    protected override void OnEnable()
    {
        if (animateOnAwake) Animate();
    }

    protected override void OnDestroy() => _isLooping = IsPlaying = false;

    public void Animate() => Play(backwards: false);

    public void AnimateBackwards() => Play(backwards: true);

    private void Play(bool backwards)
    {
        // Two routines at once would both write to the same image.
        StopAllRoutines();
        _waitsForFrames = null;
        StartRoutine(PlayFrames(backwards));
    }

    public void StopAnimation(bool resetToFirstFrame = false)
    {
        StopAllRoutines();
        // A stopped routine does not reach its own last lines, so the flag is reset here and
        // onAnimationFinished is not raised.
        IsPlaying = false;
        _waitsForFrames = null;
        if (resetToFirstFrame && spritesheet is { Length: > 0 }) Img.Sprite = spritesheet[0];
    }

    /// <summary>Shows the last frame, or does so as soon as there are frames.</summary>
    public void ShowLastFrame()
    {
        // Without frames the request also cancels a waiting animation, which would otherwise
        // replace the last frame as soon as the sheet arrives.
        if (spritesheet is { Length: > 0 }) Img.Sprite = spritesheet[^1];
        else (_showLastFrameRequest, _waitsForFrames) = (true, null);
    }

    private IEnumerator<Wait> PlayFrames(bool backwards)
    {
        IsPlaying = true;
        do
        {
            if (spritesheet == null)
            {
                _waitsForFrames = backwards;
                break;
            }
            // An empty sheet skips the loop below; without this pause a looping animation would
            // spin here without ever yielding.
            if (spritesheet.Length == 0) yield return Wait.Seconds(0.1);
            // The frames may be exchanged while they play.
            for (int i = 0; i < spritesheet?.Length; i++)
            {
                // Backwards with 4 frames, i runs from 0 to 3 and the index from 3 to 0. The
                // length is read anew each time, and a sheet that became null ends the round.
                Img.Sprite = spritesheet[backwards ? spritesheet.Length - 1 - i : i];
                yield return Wait.Seconds(1.0 / _fps);
            }
        }
        while (_isLooping);
        // Turning looping off lets the current round play to its end before this is reached.
        IsPlaying = false;
        onAnimationFinished.Invoke();
    }
}
