/*
 * Shows one task on a card with two sides, and starts or swaps it on a tap. Setting Task runs
 * SetupTask, which resets the parts to a common state and then adapts them to the task's kind and
 * progress. SwapTaskView turns the card through ToggleSwitchItems, which also calls ShowPrice;
 * that one wakes itself each minute while a swap costs jokers. The key of a finished task flies
 * once, and Feature's ShownKeys remembers it beyond this card.
 */
using System.Numerics;
using Source.Features.RuvezezsChest.Scenes;
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Features.RuvezezsChest.Components;

/// <summary>One of the tasks: how far it is, what starts it, and on its other side what swaps it.</summary>
public sealed class Challenge : Component
{
    /// <summary>
    /// Lets ShowPrice and its successor clear the waiting call, so that two never run side by side.
    /// </summary>
    private const string SwapTimer = "swap";
    /// <summary>
    /// Seconds. The key sets off after 0.9 and is in its lock at 1.5.
    /// </summary>
    private const double TurnTime = 0.5, KeyRests = 0.9, KeyFlies = 0.6;
    /// <summary>
    /// The bottom content rests at Y 25 on the task's side and at -25 on the other, so it travels
    /// 50.
    /// </summary>
    private const float Shift = 25;

    public DefaultButton? playButton;
    public SkinableImage? icon;
    public RemoteImage? thumbnail;

    /// <summary>Lies over the picture while the task may go.</summary>
    public Image? caution;
    public DefaultButton? swapToggle;
    public SkinableText? description, swapText, swapPrice;
    public LocalizedText? playLabel;
    public SceneObject? progress, doneMarker, freeSwap, jokerSwap, goldenSlot;
    public ProgressBar? progressBar;
    public Box? bottomContent;
    public CanvasGroup? content, descriptionDialog, confirmationDialog;

    /// <summary>The card itself: bright for the task that comes next.</summary>
    public SkinableImage? card;

    /// <summary>Hangs here until the task is done, then flies into its lock.</summary>
    public SceneObject? key, keyhole;

    /// <summary>
    /// Null until the first Task is set, which has to happen before anything here but OnEnable
    /// reads it.
    /// </summary>
    private Task? _task;
    private bool _swappable, _swapTaskView;

    private static RuvezezsChest Chest => Feature.Instance.Chest;

    public Task Task
    {
        get => _task!;
        set
        {
            // News of the same task leave the player on the side where he is.
            bool isNew = _task?.Id != value.Id || value.Finished;
            _task = value;
            // The field, not the property: SetupTask turns the card anyway, and the property would
            // start the same tweens twice.
            if (isNew) _swapTaskView = false;
            SetupTask();
        }
    }

    public bool Swappable
    {
        get => _swappable;
        set
        {
            // SetupTask shows or hides the same toggle by the task's IsSwitchable and leaves this
            // value alone, so the later of the two decides what is seen.
            _swappable = value;
            swapToggle!.SceneObject.SetActive(value);
        }
    }

    public bool SwapTaskView
    {
        get => _swapTaskView;
        set
        {
            _swapTaskView = value;
            ToggleSwitchItems(value);
        }
    }

    public void ToggleSwitch() => SwapTaskView = !SwapTaskView;

    /// <summary>
    /// The scene's controller does the swap; where there is none of that type, nothing happens.
    /// </summary>
    public void SwapTask(bool useJoker) => SceneObject.Scene!.GetSceneController<RuvezezsChestScene>()?.SwapTask(Task.Id, useJoker);

    // ---- what it shows

    public void SetupTask()
    {
        // Has to come first: it shows both pictures and the progress and disables the play button,
        // and the steps below only change what differs.
        ResetAppearance();
        // Some texts begin with blank lines, for cards higher than these.
        description!.Value = Task.Description.Trim();
        swapToggle!.SceneObject.SetActive(Task.IsSwitchable);
        swapPrice!.Value = $"{App.Instance.Localization.GetTranslatedText("ruvezez.joker_taskswitch_2")}: {Feature.Instance.JokerPriceReRoll}{TextIcons.JokerBig}";
        progressBar!.Progress = Task.Progress;
        goldenSlot!.SetActive(Task.IsGoldenSlotUsable && GoldenSlot.Feature.Instance is { HasGoldenSlot: true });
        var game = Task as GameTask;
        thumbnail!.SceneObject.SetActive(game != null);
        icon!.SceneObject.SetActive(game == null);
        if (game == null) Show(icon, Task.ImageAddress);
        else _ = thumbnail.LoadUrl(game.ImageAddress);
        // Kinds not named here, such as CollectCards, keep the disabled button from the reset and
        // so end up without one.
        switch (Task)
        {
            case GameTask { Game: not null }:
                playButton!.Interactable = true;
                // Either the bar or the label: at 0 the label invites to play, from then on the
                // bar is seen.
                progress!.SetActive(Task.Progress > 0);
                playLabel!.SceneObject.SetActive(Task.Progress <= 0);
                playLabel.TranslationSlug = "ruvezez.playbutton";
                break;
            case LevelUp:
                // Only the bar shows the level; whether the card is done still goes by the task's
                // own progress.
                progressBar.Progress = App.Instance.Data.User.LevelProgress;
                break;
            case WatchVideos:
                playButton!.Interactable = true;
                break;
            case MagicBonusWheel:
                playButton!.Interactable = IsWheelReady;
                break;
        }
        bool isDone = Task.Progress >= 1;
        content!.Alpha = isDone ? 0.8f : 1;
        doneMarker!.SetActive(isDone);
        // After the switch, since it takes back the button and the progress that a game task has
        // just turned on.
        if (isDone)
        {
            progress!.SetActive(false);
            playButton!.Interactable = false;
        }
        // A button that does nothing is none.
        playButton!.SceneObject.SetActive(playButton.Interactable);
        key!.SetActive(!isDone);
        // Add is true only for an id not yet in the set, and it is asked last. A card that isn't
        // active thus doesn't use up its flight and can still play it at a later setup.
        if (isDone && SceneObject.ActiveInHierarchy && Feature.Instance.ShownKeys.Add(Task.Id)) FlyKey();
        // The first unfinished task in the chest's order. Compared by reference, so Task must be
        // the very object from Chest.Tasks.
        bool isNext = Chest.Tasks.Find(task => !task.Finished) == Task;
        Show(card!, isDone ? "frames/frame-done" : isNext ? "frames/frame-lit" : "frames/frame");

        static void Show(SkinableImage image, string address)
        {
            if (image.Address != address) image.Address = address;
        }
    }

    private void FlyKey()
    {
        // The flight leaves the key at the keyhole, so its place is kept to hang it back for the
        // card's next task.
        var rest = key!.Box.AnchoredPosition;
        // SetupTask hid it a moment ago, as the task is done.
        key.SetActive(true);
        keyhole!.SetActive(false);
        // Not before the card itself is seen.
        this.DelayAction(() => _ = Jukebox.PlayOneShot("ruvezezchest/sounds/key"), KeyRests);
        key.Transform.MoveWorldTo(keyhole.Transform.Position, KeyFlies).SetDelay(KeyRests).SetEase(Ease.InOutCubic).OnComplete(() =>
        {
            key.SetActive(false);
            key.Box.AnchoredPosition = rest;
            keyhole.SetActive(true);
            keyhole.Transform.PunchScale(new Vector3(0.3f), 0.4);
        });
    }

    public void ResetAppearance()
    {
        swapToggle!.SceneObject.SetActive(Feature.Instance.TutorialFinished);
        swapToggle.Interactable = true;
        playButton!.Interactable = false;
        playLabel!.SceneObject.SetActive(false);
        ToggleSwitchItems(SwapTaskView);
        icon!.SceneObject.SetActive(true);
        thumbnail!.SceneObject.SetActive(true);
        progress!.SetActive(true);
    }

    /// <summary>Turns the card to the side where its task is swapped, or back.</summary>
    public void ToggleSwitchItems(bool show)
    {
        bottomContent!.MoveLocalTo(bottomContent!.LocalPosition with { Y = show ? -Shift : Shift }, TurnTime);
        Turn(descriptionDialog!, !show);
        Turn(confirmationDialog!, show);
        ShowPrice();
        if (show) caution!.SceneObject.SetActive(true);
        // Asks for the side at the end of the fade instead of using show, as the card may have
        // been turned again in that half second.
        caution!.FadeTo(show ? 1 : 0, TurnTime).OnComplete(() => caution!.SceneObject.SetActive(SwapTaskView));
        if (show) caution.Glow(1, 0.5f, Ease.OutQuad, 2, LoopKind.Yoyo);

        static void Turn(CanvasGroup side, bool isSeen)
        {
            side.FadeTo(isSeen ? 1 : 0, TurnTime);
            // The side not seen is merely transparent, so without this it could still catch taps.
            side.BlocksInput = isSeen;
        }
    }

    /// <summary>Free, or for how much longer it isn't.</summary>
    private void ShowPrice()
    {
        var left = Chest.TaskCanBeChangedIn;
        bool isFree = left <= TimeSpan.Zero;
        var text = App.Instance.Localization.GetTranslatedText(isFree ? "ruvezez.exchange_task" : "ruvezez.joker_taskswitch_1");
        // Begun minutes count, for none of them would leave a gap.
        swapText!.Value = isFree ? text : $"{text}\n{TimeSpan.FromMinutes(Math.Ceiling(left.TotalMinutes)).Readable(false, true, true, 4)}";
        freeSwap!.SetActive(isFree);
        jokerSwap!.SetActive(!isFree);
        this.ClearDelayedActionWithId(SwapTimer);
        // Wakes just after the minute shown changes: with 150 s left it says 3 minutes and waits
        // 30.1 s; then 119.9 s are left and it says 2. The last wake finds the swap free and sets
        // no other.
        if (!isFree && IsActiveAndEnabled) this.DelayActionWithId(SwapTimer, ShowPrice, left.TotalSeconds % 60 + 0.1);
    }

    /// <summary>Hidden cards lose their timer.</summary>
    protected override void OnEnable()
    {
        // Starts the timer again and brings the text up to date. Before the first task there is
        // nothing to price; SetupTask gets here by itself later.
        if (_task != null) ShowPrice();
    }

    // ---- what it does

    private static bool IsWheelReady => Features.MagicBonusWheel.Feature.Instance is { IsCollectAble: true };

    public void StartChallenge()
    {
        switch (Task)
        {
            case GameTask task:
                // Looked up again at the tap; without the game nothing starts.
                task.Game?.Play(Feature.Instance);
                break;
            case MagicBonusWheel:
                // Asked again, for the button shows how the wheel stood at the last SetupTask.
                if (IsWheelReady) App.Instance.Scenes.ShowOverlayScene("magicbonuswheel/scenes/MagicBonusWheel");
                break;
            case WatchVideos:
                App.Instance.VideoAds.StartRewardedVideo(Placement.Default, showLimitWarning: true);
                break;
            default:
                Log.Print("This Challange can't be started.", "ruvezezchest");
                break;
        }
    }
}
