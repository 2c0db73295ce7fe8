using Source.Events.RamsesBug.Network;
using Source.Events.RamsesBug.Scenes;

namespace Source.Events.RamsesBug.Components;

/// <summary>All bugs that the player has gathered fall at once.</summary>
public sealed class NormalGame : Game
{
    private const double CounterFades = 0.2;
    private const float PromptAbove = -16, PromptAlone = -53;

    /// <summary>How many he has still to set.</summary>
    public SkinableText? bugsLeft;
    public CanvasGroup? bugCounter;

    /// <summary>What to do, until all are set.</summary>
    public LocalizedText? prompt;

    private bool _isSetting;

    protected override void OnCreate()
    {
        base.OnCreate();
        Event.Instance.KeepInformed(this, OnUpdated);
        bugBar!.Updated += RefreshPrompt;
        OnUpdated(Event.Instance);
    }

    private void OnUpdated(Event wall)
    {
        // The doors keep what they held when the bugs fell.
        if (!IsPlaying) SetupPrizes(wall.Prizes);
        RefreshPrompt();
        // A new event has begun meanwhile, or they fell on another device.
        if (_isSetting && !IsPlaying && !wall.EnoughBugsCollected) scene!.Restart();
    }

    private void RefreshPrompt()
    {
        int left = Event.Instance.BugsCollected - bugBar!.BugPositions.Count;
        bugsLeft?.Value = $"{Math.Max(0, left)}";
        prompt?.TranslationSlug = left == 0 ? "ramsesbug.placed" : "ramsesbug.place";
        playButton!.Hidden = left != 0;
        // Alone in its frame the text stands in the middle.
        prompt?.SceneObject.Box.MoveYTo(left == 0 ? PromptAlone : PromptAbove, CounterFades);
        bugCounter?.FadeTo(left == 0 ? 0 : 1, CounterFades);
    }

    public override void Setup()
    {
        base.Setup();
        _isSetting = true;
        scene!.Appearance = RamsesBugScene.Skin.Normal;
        SetupPrizes(Event.Instance.Prizes);
        BringControls(true);
        bugBar!.PlaceableBugs = Event.Instance.BugsCollected;
        bugBar.Grow();
    }

    public void Play()
    {
        Drop(positions => new PlayNormalRequest(positions));
        jukebox?.FadeOut("Ramses Intro");
    }

    public override void Reset()
    {
        base.Reset();
        _isSetting = false;
    }

    protected override void OnGameFinished() => winOverlay!.ShowWin(WinAmount);

    protected override void OnDestroy()
    {
        bugBar?.Updated -= RefreshPrompt;
    }
}
