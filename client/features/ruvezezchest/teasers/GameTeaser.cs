using Source.Features.RuvezezsChest.Components;

namespace Source.Features.RuvezezsChest.Teasers;

/// <summary>The panel beside a running game: one task after the other, and how long the chest stays shut.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    public SceneObject[] indicators = [];
    public ProgressBar? progressBar;
    public SkinableText? description, progressText, lockTime;
    public SkinableImage? chest;
    public SceneObject? doneMarker, freeOpen, jokerOpen;

    /// <summary>Shown with the time while the chest is locked.</summary>
    public SceneObject? clock;

    /// <summary>Leads to the game of the task; while that one runs, a word says so in its place.</summary>
    public SceneObject? playButton, rightGame;

    private int _currentTaskIndex;

    private static Feature Data => Feature.Instance;

    public Task? CurrentTask => Data.Chest.Tasks.ElementAtOrDefault(CurrentTaskIndex);

    /// <summary>After the last comes the first again.</summary>
    public int CurrentTaskIndex
    {
        get => _currentTaskIndex;
        set
        {
            int last = Data.Chest.Tasks.Count - 1;
            _currentTaskIndex = value > last ? 0 : value < 0 ? Math.Max(0, last) : value;
            DisplayTask(CurrentTask);
        }
    }

    public override void Activate()
    {
        base.Activate();
        int next = Data.Chest.Tasks.FindIndex(task => !task.Finished);
        if (next >= 0) CurrentTaskIndex = next;
        DataUpdated(Data);
        StartRoutine(RepairMask());
    }

    /// <summary>Until its picture is there, the mask would cut away the whole bar.</summary>
    private IEnumerator<Wait> RepairMask()
    {
        if (progressBar?.SceneObject.GetComponentInChildren<Mask>() is not { } mask || mask.GetComponent<SkinableImage>() is not { } shape) yield break;
        _ = shape.SetSkinAsync(true);
        mask.Enabled = false;
        while (!shape.HasFinishedLoading) yield return Wait.Frame;
        mask.Enabled = true;
    }

    public void NextTask() => CurrentTaskIndex++;
    public void PreviousTask() => CurrentTaskIndex--;

    public void DisplayTask(Task? currentTask)
    {
        if (currentTask == null) return;
        description!.Value = currentTask.Description.Trim();
        progressBar!.Progress = currentTask.Progress;
        progressBar.ShowPercent = !currentTask.Finished;
        doneMarker!.SetActive(currentTask.Finished);
        playButton!.SetActive(GameToPlay != null);
        rightGame!.SetActive(GameToPlay == null && currentTask is GameTask { Finished: false, Game: not null });
    }

    public void DataUpdated(Feature data)
    {
        var chest = data.Chest;
        this.chest!.Address = $"ruvezezchest/chests/{(ChestSkins)chest.IsUpgraded}/ft_challenge_chest";
        foreach (var (lit, isDone) in indicators.Zip(chest.CompletedTasksOrdered)) lit.SetActive(isDone);
        progressText!.Value = $"{chest.CompletedTasksCount}/3";
        UpdateLockedTimer();
        DisplayTask(CurrentTask);
        bool isComplete = data.HasNotification, isLocked = chest.CanBeOpenedIn > TimeSpan.Zero;
        jokerOpen!.SetActive(isComplete && isLocked);
        freeOpen!.SetActive(isComplete && !isLocked);
    }

    public void UpdateLockedTimer()
    {
        var left = Data.Chest.CanBeOpenedIn is var time && time > TimeSpan.Zero ? time : TimeSpan.Zero;
        lockTime!.Value = $"{(int)left.TotalHours}h {left.Minutes}m";
        foreach (var sign in new[] { clock!, lockTime.SceneObject }) sign.SetActive(left >= TimeSpan.FromMinutes(1));
    }

    public void OpenRuvezezOverlay() => Data.OpenMainLayer();
    public void OpenChest() => Data.OpenMainLayer(new SceneParameter("goto", "open"));
    public void OpenRuvezezFAQ() => Data.OpenFAQLayer();
    public void OpenGame() => GameToPlay?.Play(Data);

    /// <summary>None when there is nothing to do in it, or when it runs already.</summary>
    private Source.Data.Game? GameToPlay =>
        CurrentTask is GameTask { Finished: false, Game: { } game } && game.Name != App.Instance.Scenes.PlayScene?.Game?.Name ? game : null;

    protected override void OnEnable()
    {
        base.OnEnable();
        Feature.Instance?.Updated += DataUpdated;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Feature.Instance?.Updated -= DataUpdated;
    }
}
