using System.Numerics;

namespace Source.Components.Particles;

/// <summary>One thing that flies. An <see cref="AnimatorEngine"/> takes it from its pool and moves it.</summary>
public sealed class AnimationParticle : Component
{
    private const float NoiseUnits = 150;

    public Listeners<AnimationParticle> onSpawned = new(), onReachTarget = new();

    /// <summary>Turns it through the frames of its sprite sheet, so many a second.</summary>
    public bool useSpriteSheet;
    public Vector2 fpsRange = new(18, 30);

    /// <summary>Plays its image effect at the start of a flight.</summary>
    public bool useImageFx;

    /// <summary>Plays the tween animations below it at the start of a flight: those with the id, or all.</summary>
    public bool useTweenAnimation;
    public string tweenId = "";

    private SpriteSheetAnimator? _spSheetAnimator;
    private CanvasGroup? _canvasGroup;
    private ImageFX? _imageFx;
    private TweenAnimation[] _tweens = [];
    private bool _isLinked;

    private Vector3Interpolation _fallingPath;
    private Curve? _curveEase;
    private Vector2 _offsetQuadratic, _offsetCubic, _spawningArea;
    private float _elapsedTime, _duration, _time, _noise, _startOffset;
    private bool _isPlaying, _isOffset, _isFallingPathAssigned, _isUpdate;
    private ParticleData _updateData;
    private int _firstFrame;

    /// <summary>How far its start may lie from the path's, to the left and below, and to the right and above.</summary>
    public Vector2 BurstArea { get; set; }

    public Vector2 ParticleDimension => Box.Size * new Vector2(Transform.LocalScale.X, Transform.LocalScale.Y);

    /// <summary>The next step fixes the data of this flight.</summary>
    internal bool IsFresh => _isUpdate;

    internal Random Random { get; set; } = Random.Shared;

    /// <summary>Begins a flight.</summary>
    /// <param name="durationRange">Seconds, from and to.</param>
    /// <param name="ease">Its value is multiplied with the part of the time that has passed.</param>
    /// <param name="noiseAmount">How far it may stray from its path.</param>
    public void Initialize(Vector2 durationRange, Curve ease, float noiseAmount)
    {
        Link();
        if (useSpriteSheet && _spSheetAnimator != null)
        {
            AssignSpritesheetAnimationFpsRange(WholeBetween(fpsRange.X, fpsRange.Y));
            _firstFrame = Random.Next(60);
        }
        if (useImageFx) _imageFx?.Play();
        if (useTweenAnimation)
            foreach (var animation in _tweens)
                if (tweenId == "" || animation.Id == tweenId) animation.Tween?.Restart();
        _noise = noiseAmount * NoiseUnits;
        _canvasGroup?.Alpha = 1;
        _curveEase = ease;
        (_isOffset, _isUpdate, _isPlaying, _elapsedTime) = (false, true, true, 0);
        _duration = Between(durationRange.X, durationRange.Y);
        onSpawned.Invoke(this);
    }

    /// <summary>Begins a fall from above the holder's upper edge to below its lower one.</summary>
    /// <param name="durationRange">Seconds, from and to.</param>
    /// <param name="ease">Its value is multiplied with the part of the time that has passed.</param>
    /// <param name="noiseAmount">How far it may stray from its path.</param>
    /// <param name="startOffset">How much higher it starts, in its own heights.</param>
    public void Initialize(Vector2 durationRange, Curve ease, float noiseAmount, float startOffset)
    {
        _startOffset = startOffset;
        var area = (Transform.Parent as Box)?.Size ?? Vector2.Zero;
        float height = ParticleDimension.Y, x = Between(-area.X / 2, area.X / 2), y = area.Y / 2 + height * _startOffset + height;
        _fallingPath = new Vector3Interpolation(new(x, y, 0), new(x, 0, 0), new(x, -y, 0), Vector3.Zero);
        _isFallingPathAssigned = true;
        Initialize(durationRange, ease, noiseAmount);
    }

    private void Link()
    {
        if (_isLinked) return;
        _isLinked = true;
        (_spSheetAnimator, _canvasGroup, _imageFx) = (GetComponent<SpriteSheetAnimator>(), GetComponent<CanvasGroup>(), GetComponent<ImageFX>());
        if (useSpriteSheet) _spSheetAnimator?.Img.ChangesOften = true;
        _tweens = [.. SceneObject.GetComponentsInChildren<TweenAnimation>(includeInactive: true)];
    }

    /// <summary>Flies as this picture, or turns through these frames.</summary>
    internal void Show(Sprite[] frames)
    {
        Link();
        if (_spSheetAnimator != null) _spSheetAnimator.Spritesheet = frames;
        else GetComponent<Image>()?.Sprite = frames[0];
    }

    public void RandomRotation() => Transform.LocalRotation = new Vector3(0, 0, Between(0, 180));

    public void AssignSpritesheetAnimationFpsRange(int fps)
    {
        Link();
        if (useSpriteSheet) _spSheetAnimator?.Fps = fps;
    }

    /// <summary>One frame of a flight whose data are fixed at its first step.</summary>
    public void UpdateParticle(in ParticleData data)
    {
        if (_isUpdate) (_updateData, _isUpdate) = (data, false);
        Simulate(_updateData);
    }

    /// <summary>One frame of a flight.</summary>
    public void Simulate(in ParticleData data)
    {
        if (!_isPlaying) return;
        _elapsedTime += (float)Time.Delta;
        bool hasLanded = _elapsedTime >= _duration;
        float x = _duration > 0 ? _elapsedTime / _duration : 1;
        _time = x * (_curveEase?.At(x) ?? 1);
        Move(data);
        float t = Math.Clamp(_time, 0, 1);
        if (data.interpolateScale != InterpolationType.None) Transform.LocalScale = data.scaleData.At(data.interpolateScale, t);
        if (data.interpolateRotation != InterpolationType.None) Transform.LocalRotation = data.rotationData.At(data.interpolateRotation, t);
        if (data.interpolateOpacity != InterpolationType.None) _canvasGroup?.Alpha = data.opacityData.At(data.interpolateOpacity, _time);
        Turn();
        if (!hasLanded) return;
        _isPlaying = _isFallingPathAssigned = false;
        onReachTarget.Invoke(this);
    }

    private void Move(in ParticleData data)
    {
        var (kind, path) = (data.interpolatePosition, data.positionData);
        if (_isFallingPathAssigned)
        {
            (kind, path) = (_noise > 0 ? InterpolationType.Quadratic : InterpolationType.Lerp, _fallingPath);
            if (kind == InterpolationType.Lerp) path.b = path.c;
        }
        if (kind == InterpolationType.None) return;
        if (!_isOffset)
        {
            _isOffset = true;
            _spawningArea = new Vector2(Between(path.a.X - BurstArea.X, path.a.X + BurstArea.Y), Between(path.a.Y - BurstArea.X, path.a.Y + BurstArea.Y));
            (_offsetQuadratic, _offsetCubic) = (Stray(path.b), Stray(path.c));
        }
        path.a = new Vector3(_spawningArea, 0);
        if (kind != InterpolationType.Lerp) path.b = new Vector3(_offsetQuadratic, 0);
        if (kind == InterpolationType.Cubic) path.c = new Vector3(_offsetCubic, 0);
        var place = path.At(kind, Math.Clamp(_time, 0, 1));
        Box.AnchoredPosition = new Vector2(place.X, place.Y);
    }

    /// <summary>A sheet that does not play by itself is turned here: many at once cost nothing then, and none turn alike.</summary>
    private void Turn()
    {
        if (!useSpriteSheet || _spSheetAnimator is not { animateOnAwake: false, IsPlaying: false, Spritesheet: { Length: > 1 } frames } sheet) return;
        sheet.Img.Sprite = frames[(_firstFrame + (int)(_elapsedTime * sheet.Fps)) % frames.Length];
    }

    private Vector2 Stray(Vector3 point) =>
        _noise > 0 ? new Vector2(point.X + Between(-_noise, _noise), point.Y + Between(-_noise, _noise)) : new Vector2(point.X, point.Y);

    private float Between(float from, float to) => from + (to - from) * Random.NextSingle();

    private int WholeBetween(float from, float to) => Random.Next((int)from, Math.Max((int)from + 1, (int)to));

    /// <summary>Ends the flight without a word, as when its engine is killed.</summary>
    internal void Rest() => _isPlaying = _isFallingPathAssigned = false;
}
