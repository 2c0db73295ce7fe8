namespace Source.Events.Competition2Shared.Components;

/// <summary>Somebody on a track. About once a second the backend tells how far he is, and he follows softly.</summary>
/// <param name="acceleration">Speed gained in a sixtieth of a second.</param>
/// <param name="maxSpeed">In parts of the whole way per second.</param>
public abstract class Runner(float acceleration, float maxSpeed) : Component
{
    /// <summary>Before his place he slows down over this part of the way; what is nearer than the other one is reached.</summary>
    private const float BreakDuration = 0.03f, Reached = 0.001f;

    private const float LastPart = 0.99f, StepsPerSecond = 60;

    /// <summary>One for each place, the first one first.</summary>
    public List<Image> placeBadges = [];
    public Avatar? avatar;

    public event Action? PlaceChanged;

    public Route Path { get; private set; } = null!;
    public Player Player { get; private set; } = null!;

    /// <summary>Where he shows: 0 at the start, 1 at the end.</summary>
    public float Progress { get; private set; }
    public float Speed { get; private set; }

    /// <summary>Among those on the track, by where they show; 0 before the first frame.</summary>
    public int Place { get; private set; }

    public bool IsAtTheLine => Progress > LastPart && Speed == 0;

    /// <summary>Whoever stands at the line keeps the place in which he came there.</summary>
    internal float Order => IsAtTheLine ? 1 + 1f / Player.Place : Progress;

    /// <summary>He begins where the player is, without running there.</summary>
    public void Initialize(Player player, Route path)
    {
        (Player, Path, Progress) = (player, path, player.ProgressPercent);
        SceneObject.Name = player.UserId;
        PutOnTrack();
        if (player.Avatar is { } look) SetAvatarData(look);
    }

    public virtual void Move(float seconds)
    {
        float ahead = Player.ProgressPercent - Progress;
        if (ahead <= Reached)
        {
            Speed = 0;
            return;
        }
        Speed = Math.Min(Speed + acceleration * seconds * StepsPerSecond, maxSpeed);
        float speed = ahead <= BreakDuration && Speed > acceleration ? ahead / BreakDuration * Speed : Speed;
        Progress = Math.Min(Progress + seconds * speed, Player.ProgressPercent);
        PutOnTrack();
    }

    protected abstract void PutOnTrack();

    public void SetPlace(int place)
    {
        if (place == Place) return;
        Place = place;
        for (int i = 0; i < placeBadges.Count; i++) placeBadges[i].SceneObject.SetActive(i == place - 1);
        if (place <= placeBadges.Count) placeBadges[place - 1].Flash();
        PlaceChanged?.Invoke();
    }

    public void SetAvatarData(Avatar.AvatarData look)
    {
        Player.Avatar = look;
        if (avatar is { IsUserAvatar: false }) avatar.SetFromAvatarData(look);
    }

    protected override void OnDestroy()
    {
        foreach (var badge in placeBadges) ImgFX.ClearTween(badge.InstanceId);
    }
}
