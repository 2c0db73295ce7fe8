using System.Numerics;
using Source.AssetManagement.Assets;

namespace Source.Components.Particles;

/// <summary>Lets many things fly: takes them from a pool, one in each frame, moves them and takes them back when they land.</summary>
public abstract class AnimatorEngine : Component
{
    /// <summary>The pause between two particles is a value of the range divided by this, in seconds.</summary>
    private const float SpawnRateDivisor = 2000;

    /// <summary>Loads the particle by its address instead of taking <see cref="targetPrefab"/>.</summary>
    public bool isAddressable;
    [AssetAddress] public string prefabAddress = "";
    public AnimationParticle? targetPrefab;

    /// <summary>What flies, if not what the particle shows by itself: sheets whose frames turn it, or plain pictures. Several fly mixed.</summary>
    [AssetAddress] public List<string> symbols = [];

    /// <summary>All particles live in it, and its box is the area of the animation.</summary>
    public Box? holder;
    public int poolSize = 10;
    public bool autoFillPool = true;

    /// <summary>The pool may grow.</summary>
    public bool dynamicPoolSize = true;

    /// <summary>Particles that are under the holder already are used, too.</summary>
    public bool preGeneratedPrefabs;

    /// <summary>Particles in a burst.</summary>
    public int spawnCount = 10;
    public Vector2 spawnRateRange = new(0.1f, 0.2f);

    /// <summary>Seconds that a flight takes.</summary>
    public Vector2 speedRange = new(0.5f, 1.5f);

    /// <summary>Starts when the animator appears.</summary>
    public bool playOnStart;
    public float startDelay;
    public bool loopAnimation;

    /// <summary>Seconds from the last landing to the next burst.</summary>
    public float loopDelay;

    /// <summary>Its value is multiplied with the part of a flight's time that has passed.</summary>
    public Curve moveEase = Ease.Linear;

    /// <summary>How far particles stray from their path.</summary>
    public float noiseAmount;
    public ParticleData particleData;
    public Listeners onStart = new(), onUpdate = new(), onComplete = new(), onKill = new();

    private readonly HashSet<AnimationParticle> _objects = [];
    private readonly List<AnimationParticle> _thisFrame = [];
    private readonly List<AssetHandle> _symbolHandles = [];
    private readonly List<Sprite[]> _symbolFrames = [];
    private readonly Action<AnimationParticle> _land;
    private PrefabPool<AnimationParticle>? _particlesPool;
    private Random? _random;
    private int _spawnedObjectsAmount;
    private float _burstElapsedTime, _burstRate;
    private bool _isBurst, _isPlay, _isPaused, _isFilling, _isFillingFailed;

    /// <summary>The start or the next burst of a loop is due later.</summary>
    private bool _isWaiting;

    protected AnimatorEngine() => _land = DestroyChips;

    public bool IsPlaying => _isPlay;
    public bool IsPoolFilled => _particlesPool is { Count: > 0 };

    /// <summary>Its particles and their pictures are on the way.</summary>
    public bool IsLoading => _isFilling;

    /// <summary>How many fly just now.</summary>
    public int Flying => _objects.Count;

    public Vector2 HolderDimension => holder == null ? Vector2.Zero : holder.Size * new Vector2(holder.LocalScale.X, holder.LocalScale.Y);

    /// <summary>A fixed beginning for each animator: the same screen gives the same picture every time.</summary>
    protected Random Random => _random ??= new Random(SceneObject.Name.Aggregate(17, static (hash, letter) => hash * 31 + letter));

    protected float Between(float from, float to) => from + (to - from) * Random.NextSingle();

    protected abstract void InitializeParticle(AnimationParticle particle);
    protected abstract void SimulateParticle(AnimationParticle particle);
    protected virtual void OnPoolFilled(List<AnimationParticle> particles) { }

    protected override void OnStart()
    {
        if (autoFillPool) FillParticlesPool();
        if (playOnStart) Play();
    }

    protected override void OnDisable()
    {
        // Waits end for good when the object is hidden.
        _isWaiting = false;
    }

    protected override void OnDestroy()
    {
        TakeBackAll();
        ReleaseSymbols();
    }

    // ---- the pool

    public async void FillParticlesPool()
    {
        if (IsPoolFilled || _isFilling) return;
        _isFilling = true;
        try
        {
            _isFillingFailed = !await FillAsync();
        }
        catch (Exception e)
        {
            _isFillingFailed = true;
            Log.Error(e, this, null);
        }
        _isFilling = false;
    }

    private async Task<bool> FillAsync()
    {
        var template = targetPrefab;
        if (isAddressable && prefabAddress != "")
        {
            template = await AssetManager.InstantiateSkinnedAssetAsync<AnimationParticle>(prefabAddress, holder?.SceneObject, this);
            template?.SceneObject.SetActive(false);
        }
        if (symbols.Count > 0 && _symbolFrames.Count == 0) await LoadSymbolsAsync();
        if (!this.IsAlive())
        {
            ReleaseSymbols();
            return false;
        }
        if (!template.IsAlive())
        {
            Log.Error($"Cannot instantiate a null object - Address: {prefabAddress} / Prefab: {targetPrefab}", this, null);
            return false;
        }
        // One that stands in the scene is no particle itself. It is kept out of sight, for the pool may need more copies.
        if (template.SceneObject.Scene != null)
        {
            template.SceneObject.SetActive(false);
            template.SceneObject.SetParent(SceneObject, keepWorldPlace: false);
        }
        _particlesPool = new PrefabPool<AnimationParticle>(template, holder?.SceneObject, poolSize, dynamicPoolSize, preGeneratedPrefabs);
        OnPoolFilled([.. _particlesPool]);
        return true;
    }

    private async Task LoadSymbolsAsync()
    {
        foreach (var symbol in symbols)
        {
            var (frames, handle) = await AssetManager.LoadSkinnedSpriteSheet(symbol, true, this);
            if (frames is not { Length: > 0 }) continue;
            _symbolHandles.Add(handle);
            _symbolFrames.Add(SkinableSpriteSheetAnimator.InOrder(frames));
        }
    }

    private void ReleaseSymbols()
    {
        _symbolHandles.ForEach(AssetManager.Release);
        _symbolHandles.Clear();
        _symbolFrames.Clear();
    }

    /// <summary>Uses these particles from now on, beside those that are there.</summary>
    public void InjectParticles(IEnumerable<AnimationParticle>? particles)
    {
        foreach (var particle in particles?.ToArray() ?? []) particle.SceneObject.SetParent(holder?.SceneObject, keepWorldPlace: false);
        ResetAnimator();
    }

    public void ResetAnimator()
    {
        FillParticlesPool();
        Kill();
        if (_particlesPool != null) _particlesPool.ResetPool();
        else FillParticlesPool();
    }

    /// <summary>What the log tells about the pool.</summary>
    public void Info() => Log.Print($"Buffer : {_particlesPool?.Count ?? 0}\nPool Size : {poolSize}\nIsPoolFilled : {IsPoolFilled}", this, null);

    /// <summary>Unless their turn is animated, no two look alike.</summary>
    protected void TurnAtRandom(List<AnimationParticle> particles)
    {
        if (particleData.interpolateRotation != InterpolationType.None) return;
        foreach (var particle in particles) particle.Transform.LocalRotation = new Vector3(0, 0, Between(0, 360));
    }

    /// <summary>Where in the holder a place is seen, whatever it belongs to: the wallet may lie on another screen.</summary>
    protected Vector3 PlaceOf(Box? place)
    {
        if (place == null || holder == null) return Vector3.Zero;
        if (place.Parent == holder) return new Vector3(place.AnchoredPosition, 0);
        var seen = FlightLayer.PlaceOn(this, place.Position, place.SceneObject.GetComponentInParent<Canvas>(includeInactive: true));
        return new Vector3(holder.ToLocal(new Vector2(seen.X, seen.Y)) - holder.Rect.Center, 0);
    }

    // ---- control

    /// <summary>Starts, or goes on after a pause.</summary>
    public virtual void Play()
    {
        if (_isPlay) return;
        if (_isPaused)
        {
            (_isPlay, _isPaused) = (true, false);
            return;
        }
        // It is about to start anyway.
        if (_isWaiting) return;
        if (startDelay > 0) _isWaiting = StartRoutine(StartLater()) != null;
        else Start();
    }

    /// <summary>Everything stays where it is until the next <see cref="Play"/>.</summary>
    public virtual void Pause()
    {
        if (_isPlay) (_isPlay, _isPaused) = (false, true);
    }

    public virtual void Kill()
    {
        _isPlay = _isPaused = _isBurst = _isWaiting = false;
        StopAllRoutines();
        onKill.Invoke();
        TakeBackAll();
    }

    private void Start()
    {
        onStart.Invoke();
        LaunchParticlesAnimation();
    }

    private IEnumerator<Wait> StartLater()
    {
        yield return Wait.Seconds(startDelay);
        _isWaiting = false;
        Start();
    }

    private IEnumerator<Wait> WaitForNextBurst()
    {
        yield return Wait.Seconds(loopDelay);
        while (_isPaused) yield return Wait.Frame;
        _isWaiting = false;
        LaunchParticlesAnimation();
    }

    private void LaunchParticlesAnimation()
    {
        (_isPaused, _isPlay, _isBurst) = (false, true, true);
        (_spawnedObjectsAmount, _burstElapsedTime, _burstRate) = (0, 0, NextPause());
    }

    private float NextPause() => Between(spawnRateRange.X, spawnRateRange.Y) / SpawnRateDivisor;

    // ---- frames

    protected override void OnFrame()
    {
        if (!_isPlay) return;
        onUpdate.Invoke();
        if (_isBurst) Burst();
        if (_objects.Count == 0)
        {
            CheckCompletion();
            return;
        }
        // Some land meanwhile.
        _thisFrame.Clear();
        foreach (var particle in _objects) _thisFrame.Add(particle);
        foreach (var particle in _thisFrame)
            if (_objects.Contains(particle)) SimulateParticle(particle);
    }

    private void Burst()
    {
        _burstElapsedTime += (float)Time.Delta;
        if (_burstElapsedTime < _burstRate) return;
        (_burstRate, _burstElapsedTime) = (NextPause(), 0);
        if (CreateNewChips()) _spawnedObjectsAmount++;
        if (_spawnedObjectsAmount >= spawnCount) _isBurst = false;
    }

    /// <summary>False while none can be had: the pool is still loading, or all are in flight.</summary>
    private bool CreateNewChips()
    {
        if (_particlesPool == null && !_isFilling)
        {
            FillParticlesPool();
            // Without a template there is nothing to wait for.
            if (!_isFilling && _isFillingFailed) _isBurst = false;
        }
        if (_particlesPool?.Spawn() is not { } particle) return false;
        particle.Random = Random;
        if (_symbolFrames.Count > 0) particle.Show(_symbolFrames[Random.Next(_symbolFrames.Count)]);
        InitializeParticle(particle);
        particle.onReachTarget.Add(_land);
        _objects.Add(particle);
        return true;
    }

    private void CheckCompletion()
    {
        if (_isBurst || !_isPlay || _isWaiting) return;
        if (!loopAnimation || _isFillingFailed)
        {
            onComplete.Invoke();
            _isPlay = _isPaused = false;
        }
        else if (loopDelay > 0) _isWaiting = StartRoutine(WaitForNextBurst()) != null;
        else LaunchParticlesAnimation();
    }

    /// <summary>Gives a particle back to the pool.</summary>
    private void DestroyChips(AnimationParticle particle)
    {
        particle.onReachTarget.Remove(_land);
        _objects.Remove(particle);
        particle.Rest();
        _particlesPool?.Dispose(particle);
    }

    private void TakeBackAll()
    {
        foreach (var particle in _objects.ToArray()) DestroyChips(particle);
    }
}
