using Newtonsoft.Json;
using Source.Events.RamsesBug.Network;
using Source.Events.RamsesBug.Scenes;

namespace Source.Events.RamsesBug.Components;

/// <summary>What both games have in common: bugs are set on the bar, the backend lets them fall, the player sees it and what they won.</summary>
[Requires(typeof(CanvasGroup))]
public abstract class Game : Component
{
    private const double BackdropTime = 1.5, BeforeRelease = 1, BeforeNextQuestion = 2;

    public RamsesBugScene? scene;

    /// <summary>Bring the game's controls, known by their ids.</summary>
    public List<TweenAnimation> settingsAnimations = [];
    public BugBar? bugBar;
    public DefaultButton? playButton;
    public FieldAnimator? fieldAnimator;
    public WinOverlay? winOverlay;
    public Jukebox? jukebox;
    public Image? backdrop;
    public List<Prize> prizes = [];

    /// <summary>What its bugs look like.</summary>
    [AssetAddress] public string bugPicture = "";

    public long WinAmount { get; private set; }

    /// <summary>From the moment when the player lets the bugs go until he has seen what they won.</summary>
    public bool IsPlaying { get; private set; }

    protected override void OnCreate()
    {
        BringControls(false);
        fieldAnimator!.simulationComplete += () =>
        {
            if (IsPlaying) OnGameFinished(); // the field serves both games
        };
    }

    public virtual void Setup()
    {
        bugBar!.Clear(bugPicture);
        backdrop?.FadeTo(1, BackdropTime);
    }

    /// <summary>Everything is ready for another game.</summary>
    public virtual void Reset()
    {
        IsPlaying = false;
        BringControls(false);
        if (backdrop == null) return;
        Tween.KillAll(backdrop);
        backdrop.SetAlpha(0);
    }

    protected abstract void OnGameFinished();

    public void SetupPrizes(List<long> amounts)
    {
        for (int i = 0; i < prizes.Count && i < amounts.Count; i++) prizes[i].SetupField(amounts, i);
    }

    /// <summary>Away from the screen they are out of the keyboard's reach, too.</summary>
    protected void BringControls(bool isIn)
    {
        GetComponent<CanvasGroup>()!.BlocksInput = isIn;
        PlaySettings("entry", backwards: !isIn);
    }

    protected void PlaySettings(string id, bool backwards = false)
    {
        foreach (var animation in settingsAnimations.Where(animation => animation.Id == id))
            if (backwards) animation.Tween?.PlayBackwards();
            else animation.Tween?.Play();
    }

    // ---- the fall

    /// <summary>The bar makes way; then the backend lets the bugs fall.</summary>
    protected void Drop(Func<List<int>, PlayRequest> make)
    {
        if (IsPlaying) return;
        IsPlaying = true;
        BringControls(false);
        bugBar!.Interactable = false;
        bugBar.Shrink(() =>
        {
            var request = make(bugBar.BugPositions);
            request.Request(StartGame, error => FindOut(request, error));
        });
    }

    public void StartGame(PlayResponse data)
    {
        if (!this.IsAlive()) return;
        WinAmount = data.BallData!.PrizeSum;
        try
        {
            fieldAnimator!.PositionData = data.BallData.Paths ?? "";
            fieldAnimator.CollisionData = data.BallData.Collisions ?? "";
        }
        catch (Exception e) when (e is JsonException or ArgumentException or FormatException or InvalidCastException or OverflowException)
        {
            // What they have won counts all the same.
            Log.Error($"The fall of the bugs can't be read: {e.Message}");
            OnGameFinished();
            return;
        }
        jukebox?.PlayTrack("Counter");
        this.DelayAction(() => jukebox?.PlayTrack("Release Balls"), BeforeRelease);
        fieldAnimator.SetupSimulation(bugBar!.PlacedBugs);
        fieldAnimator.Simulate();
    }

    /// <summary>No answer does not mean that nothing happened: the backend is asked until it tells whether the bugs have fallen.</summary>
    private async void FindOut(PlayRequest request, RequestError error)
    {
        if (!this.IsAlive()) return;
        scene!.Tell("ramsesbug.asking");
        var question = new DataRequest();
        var answer = await question.RequestAsync();
        if (!this.IsAlive()) return;
        if (!Event.Instance.IsActive) scene.Restart(); // it tells that the event is over
        else if (answer?.BallData is not { } data)
        {
            // Perhaps the event is over, and only the next heartbeat says so.
            if (question.Error is { ErrorStatusCode: PlayRequest.Refused }) App.Instance.Session.Reload(true);
            this.DelayAction(() => FindOut(request, error), BeforeNextQuestion);
        }
        else if (data.LastDrop == request.Drop)
        {
            scene.Tell(null);
            WinAmount = data.LastWin;
            OnGameFinished();
        }
        else if (error.ErrorStatusCode == PlayRequest.Refused)
        {
            scene.Restart();
            scene.Tell("ramsesbug.refused");
        }
        else
        {
            IsPlaying = false;
            bugBar!.Interactable = true;
            bugBar.Grow();
            BringControls(true);
            scene.Tell("ramsesbug.bugs_back");
        }
    }
}
