using System.Numerics;

namespace Engine;

/// <summary>Throws small sprites out of its box that fly, turn, grow and fade. Lengths are interface units, times seconds.</summary>
public sealed class ParticleEmitter : Graphic
{
    private struct Particle
    {
        public Vector2 Place, Speed;
        public float Age, Life, Turn, Spin;
    }

    private Particle[] _particles = [];
    private ParticleBatch? _batch;
    private Random? _random;
    private float _owed;
    private double _playTime;

    /// <summary>How many leave each second while it plays.</summary>
    [Authored] public float Rate { get; set; }

    /// <summary>How many leave at once when it starts.</summary>
    [Authored] public int Burst { get; set; }

    /// <summary>It stops by itself after this time; 0 goes on for ever.</summary>
    [Authored] public float Duration { get; set; }
    [Authored] public bool PlayOnEnable { get; set; } = true;
    [Authored] public float LifeMin { get; set; } = 1;
    [Authored] public float LifeMax { get; set; } = 1;
    [Authored] public float SpeedMin { get; set; } = 100;
    [Authored] public float SpeedMax { get; set; } = 100;

    /// <summary>Where they fly, in degrees: 0 right, 90 up; spread by so many degrees in all.</summary>
    [Authored] public float Direction { get; set; } = 90;
    [Authored] public float Spread { get; set; } = 360;
    [Authored] public Vector2 Gravity { get; set; }
    [Authored] public float SizeStart { get; set; } = 16;
    [Authored] public float SizeEnd { get; set; } = 16;

    /// <summary>Degrees a second, either way.</summary>
    [Authored] public float Spin { get; set; }

    /// <summary>Multiplies with the graphic's colour at the start of a life, and at its end.</summary>
    [Authored] public Color ColorStart { get; set; } = Color.White;
    [Authored] public Color ColorEnd { get; set; } = Color.White.WithAlpha(0);

    /// <summary>Adds its light to what lies behind, as sparks and glows do.</summary>
    [Authored] public bool Additive { get; set; }
    [Authored] public Sprite? Sprite { get; set; }

    public ParticleEmitter() => HitTarget = false;

    public bool IsPlaying { get; private set; }

    /// <summary>Particles in flight.</summary>
    public int Count { get; private set; }

    public void Play()
    {
        (IsPlaying, _playTime, _owed) = (true, 0, 0);
        Emit(Burst);
    }

    /// <summary>No more leave; those in flight go on.</summary>
    public void Stop() => IsPlaying = false;

    public void Emit(int count)
    {
        if (count <= 0) return;
        // A fixed beginning: the same scene gives the same picture every time.
        _random ??= new Random(SceneObject.Name.Aggregate(17, (hash, letter) => hash * 31 + letter));
        if (Count + count > _particles.Length) Array.Resize(ref _particles, (int)BitOperations.RoundUpToPowerOf2((uint)(Count + count)));
        var box = Box.Rect;
        for (int i = 0; i < count; i++)
        {
            float angle = (Direction + Spread * (_random.NextSingle() - 0.5f)) * MathF.PI / 180;
            _particles[Count++] = new Particle
            {
                Place = box.Min + box.Size * new Vector2(_random.NextSingle(), _random.NextSingle()),
                Speed = new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * Between(SpeedMin, SpeedMax),
                Life = Math.Max(0.001f, Between(LifeMin, LifeMax)),
                Turn = Spin == 0 ? 0 : _random.NextSingle() * MathF.Tau,
                Spin = Between(-Spin, Spin) * MathF.PI / 180,
            };
        }
        Redraw.Request();
    }

    private float Between(float from, float to) => from + (to - from) * _random!.NextSingle();

    protected override void OnEnable()
    {
        base.OnEnable();
        if (PlayOnEnable) Play();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        (IsPlaying, Count) = (false, 0);
    }

    protected override void OnFrame()
    {
        float delta = (float)Time.Delta;
        if (Count > 0) Move(delta);
        if (!IsPlaying) return;
        _playTime += delta;
        _owed += Rate * delta;
        Emit((int)_owed);
        _owed -= (int)_owed;
        if (Duration > 0 && _playTime >= Duration) IsPlaying = false;
    }

    private void Move(float delta)
    {
        var pull = Gravity * delta;
        for (int i = 0; i < Count; i++)
        {
            ref var particle = ref _particles[i];
            particle.Age += delta;
            if (particle.Age >= particle.Life)
            {
                particle = _particles[--Count];
                i--;
                continue;
            }
            particle.Speed += pull;
            particle.Place += particle.Speed * delta;
            particle.Turn += particle.Spin * delta;
        }
        Redraw.Request();
    }

    protected internal override void Draw(Painter painter)
    {
        if (Count == 0 || !Sprite.IsAlive() || Sprite.Texture.Image == null) return;
        _batch ??= new ParticleBatch(Additive);
        _batch.Begin(Sprite, Count);
        var color = Color with { A = Color.A * painter.Opacity };
        Color start = ColorStart * color, end = ColorEnd * color;
        for (int i = 0; i < Count; i++)
        {
            ref var particle = ref _particles[i];
            float t = particle.Age / particle.Life;
            _batch.Add(particle.Place.X, -particle.Place.Y, SizeStart + (SizeEnd - SizeStart) * t, -particle.Turn, Color.Lerp(start, end, t));
        }
        _batch.End();
        painter.Draw(_batch);
    }
}
