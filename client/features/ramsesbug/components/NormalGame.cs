using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Events.RamsesBug.Network;
using Source.Events.RamsesBug.Scenes;

namespace Source.Events.RamsesBug.Components;

/// <summary>All bugs that the player has gathered fall at once.</summary>
public sealed class NormalGame : Game
{
    private const double CounterFades = 0.2;

    /// <summary>How many he has still to set.</summary>
    public SkinableText? bugsLeft;
    public CanvasGroup? bugCounter;

    protected override void OnCreate()
    {
        base.OnCreate();
        Event.Instance.Updated += OnUpdated;
        bugBar!.Updated += RefreshPrompt;
        OnUpdated(Event.Instance);
    }

    private void OnUpdated(Event wall)
    {
        // The doors keep what they held when the bugs fell.
        if (!IsPlaying) SetupPrizes(wall.Prizes);
        RefreshPrompt();
    }

    private void RefreshPrompt()
    {
        int left = Event.Instance.BugsCollected - bugBar!.BugPositions.Count;
        bugsLeft?.Value = $"{Math.Max(0, left)}";
        playButton!.Hidden = left != 0;
        bugCounter?.FadeTo(left == 0 ? 0 : 1, CounterFades);
    }

    public override void Setup()
    {
        base.Setup();
        scene!.Appearance = RamsesBugScene.Skin.Normal;
        SetupPrizes(Event.Instance.Prizes);
        PlaySettings("entry");
        bugBar!.PlaceableBugs = Event.Instance.BugsCollected;
        bugBar.Grow();
    }

    public void Play()
    {
        Drop(positions => new PlayNormalRequest(positions));
        jukebox?.FadeOut("Ramses Intro");
    }

    protected override void OnGameFinished() => winOverlay!.ShowWin(WinAmount);

    protected override void OnDestroy()
    {
        Event.Instance?.Updated -= OnUpdated;
        bugBar?.Updated -= RefreshPrompt;
    }
}
