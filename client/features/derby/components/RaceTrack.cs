using System.Numerics;
using Competitions2;
using Source.Events.Competition2Shared;
using Source.Events.Competition2Shared.Components;

namespace Source.Events.Derby.Components;

/// <summary>The oval with its horses. The next reward lies on it; those that the player has passed fly to their places below.</summary>
public sealed class RaceTrack() : Track<Racer>("Derby", Event.LogTag)
{
    public enum RaceColor { Blue, Yellow, Purple, Pink }

    private const double CollectTime = 1, AppearTime = 0.5;
    private const float Punch = 0.3f;

    private static readonly RaceColor[] CompetitorColors = [RaceColor.Yellow, RaceColor.Purple, RaceColor.Pink];

    public SceneObject? lane;
    public Place? placeDisplay;

    /// <summary>For the others, one of each colour; the player has his own.</summary>
    public List<Racer> racerTemplates = [];
    public Racer? userRacerTemplate;
    public AdditionalReward? rewardTemplate;

    /// <summary>Where passed rewards end up, in their order.</summary>
    public List<Box> collectTransforms = [];

    /// <summary>The hooves, from the first step to the finish.</summary>
    public Jukebox? hooves;

    private readonly List<AdditionalReward> _additionalRewards = [];
    private bool _hasStarted;
    private Service? _service;
    private List<GameStepReward> _stepRewards = [];

    /// <summary>In every frame in which the race has come to its end, here too.</summary>
    public event Action? PlayerReachedPosition;

    /// <summary>The player's horse has overtaken another, or was overtaken.</summary>
    public event Action? PlaceChanged;

    public override void Initialize(Service service)
    {
        base.Initialize(service);
        _service?.AdditionalRewardsUpdated -= OnRewardsUpdated;
        _service = service;
        service.AdditionalRewardsUpdated += OnRewardsUpdated;
    }

    public void OnRewardsUpdated(List<GameStepReward> stepRewards) => _stepRewards = stepRewards;

    public override void ClearRace()
    {
        base.ClearRace();
        foreach (var reward in _additionalRewards) reward.SceneObject.Destroy();
        _additionalRewards.Clear();
        placeDisplay?.Reset();
        EndGallop();
        _hasStarted = false;
    }

    public void EndGallop()
    {
        if (_hasStarted) hooves?.FadeAllOut(1);
    }

    /// <summary>Somebody stands at the line.</summary>
    public bool IsPlayerInFinishedPos() => Racers.Exists(racer => racer.IsAtTheLine);

    protected override Racer Spawn(Player player)
    {
        RaceColor[] free = [.. CompetitorColors.Where(color => !Racers.Exists(racer => racer.Color == color))];
        var racer = (player.IsUser ? userRacerTemplate! : racerTemplates.Find(template => template.color == free.FirstOrDefault())!).Copy(lane);
        if (player.IsUser) racer.PlaceChanged += () => PlaceChanged?.Invoke();
        // The own horse is drawn above the others.
        UserRacer?.SceneObject.SiblingIndex = lane!.Children.Count - 1;
        return racer;
    }

    protected override void UpdateRace()
    {
        if (!_hasStarted && Racers.Exists(racer => racer.Speed > 0))
        {
            _hasStarted = true;
            hooves?.PlayTrack(0);
        }
        if (UserRacer == null) return;
        placeDisplay?.SetPlace(UserRacer.Place);
        UpdateRewards((int)Math.Ceiling(Math.Clamp(UserRacer.Progress, 0, 1) * 100));
        if (IsPlayerInFinishedPos()) PlayerReachedPosition?.Invoke();
    }

    private void UpdateRewards(int passed)
    {
        for (int i = 0; i < _stepRewards.Count; i++)
        {
            var step = _stepRewards[i];
            var marker = _additionalRewards.Find(marker => marker.Progress == step.Progress);
            if (Service.MarkOf(step) is not { } mark) continue;
            if (mark > passed)
            {
                // Only the next one is seen.
                if (marker == null) Punched(Lay(step, Path.PointAt(mark / 100)), AppearTime);
                return;
            }
            if (marker == null) marker = Lay(step, Path.PointAt(mark / 100));
            if (marker.IsCollected) continue;
            marker.Collect();
            if (i >= collectTransforms.Count) marker.SceneObject.SetActive(false);
            else Punched(marker, CollectTime).MoveTo(lane!.Transform.ToLocal(collectTransforms[i].ToWorld(collectTransforms[i].Rect.Center)), CollectTime);
            _ = Jukebox.PlayOneShot("derby/sounds/step_reward");
        }
    }

    private AdditionalReward Lay(GameStepReward step, Vector2 place)
    {
        var marker = rewardTemplate!.Copy(lane);
        marker.Set(step);
        marker.Box.AnchoredPosition = place;
        marker.SceneObject.SiblingIndex = 0;
        _additionalRewards.Add(marker);
        return marker;
    }

    private static Box Punched(AdditionalReward marker, double seconds)
    {
        marker.Transform.PunchScale(new Vector3(Punch, Punch, 0), seconds, vibrato: 0);
        return marker.Box;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _service?.AdditionalRewardsUpdated -= OnRewardsUpdated;
    }
}
