/*
 * Shows the club's current task or, when there is nothing left to do, a summary, and collects the
 * rewards. Refresh picks the view on each update of the clubs feature, and ShowTask fills it with
 * either the contributors or the rewards. The booster belongs to another feature and is read on
 * enabling, then followed by its event. CollectRewards has to run before Celebrate: it stores in
 * _won what Celebrate rains down. Celebrate in turn sets the time by which StartTask drops early
 * taps.
 */
using Source.Features.BoosterInventoryV2.Network;
using Source.Features.Clubs.Network.Request;
using Boosters = Source.Features.BoosterInventoryV2.Feature;
using ChallengeStatus = Source.Features.Clubs.ClubChallenge.ChallengeStatus;
using TaskStatus = Source.Features.Clubs.Task.TaskStatus;

namespace Source.Features.Clubs.Components.Challenges;

/// <summary>One of those who do the most for a task.</summary>
public sealed class BestContributorPrefab : Component
{
    public Avatar? avatar;
    public SkinableText? highestBet;

    private Member? memberData;

    public Member? MemberData
    {
        get => memberData;
        set
        {
            // The avatar is asked for when the player is another one; a new bet of the same player
            // changes just the text. Null leaves the avatar and empties the bet.
            if (value != null && value.userId != memberData?.userId) avatar!.ShowPlayer(value.userId);
            memberData = value;
            highestBet!.Value = value?.LastMaxBet?.ToNarrowChipString() ?? "";
        }
    }
}

/// <summary>What the club works on now, and after the work what it has come to.</summary>
public sealed class TaskPanel : Component
{
    public LocalizedText? title;

    /// <summary>The task, and the summary that takes its place.</summary>
    public SceneObject? taskView, expiredView;
    public SceneObject? rewardView, bestView, noBestView;
    public SceneObject? slotSpace, goldenSlotIcon, boostView, boosterActive, boosterInactive;
    public RemoteImage? slotIcon;
    public DefaultButton? playSlotButton, collectButton;
    public SkinableText? challengeDescription, progressLabel, tasksCompleted, tasksFailed, hintsFound;
    public ProgressBar? progressBarNormal, progressBarBoosted;
    public LocalizedText? memberBoost, boosterSpinsLeft, newChallengeIn;
    public RewardSpawner? rewardSpawner;
    public SceneObject? bestContributorsHolder;
    public BestContributorPrefab? bestContributorPrefab;
    public ChipsStream? chips;

    /// <summary>In seconds: the next task's button comes to the place of the one that was just tapped.</summary>
    private const double TimeOfDoubleTap = 0.5;

    /// <summary>
    /// The ID of the task whose rewards are spawned now, null before the first.
    /// </summary>
    private int? _shownRewards;
    private RewardHelper.Reward[] _won = [];
    /// <summary>
    /// So far in the past that the first tap passes in StartTask, even when nothing has been
    /// collected yet.
    /// </summary>
    private double _collectedAt = double.MinValue;

    private static ClubChallenge? Challenge => Feature.Instance.Challenge;
    /// <summary>
    /// An inventory that is not active counts as none, for the display as well as for the button.
    /// </summary>
    private static Boosters? Inventory => Boosters.Instance is { IsActive: true } boosters ? boosters : null;

    protected override void OnEnable()
    {
        Feature.Instance.Updated += Refresh;
        if (Boosters.Instance is { } boosters) boosters.OnBoosterSpinsDecreased += OnBoosterSpinsDecreased;
        // The event brings changes alone, so the state at the start has to be fetched here.
        ShowBooster(Inventory?.GetActiveBoosterFromCategory(BoosterTypes.ClubsChallengeBooster));
        this.DelayActionWithId("time", ShowNextChallenge, 1, loops: -1);
        Refresh(Feature.Instance);
    }

    protected override void OnDisable()
    {
        Feature.Instance.Updated -= Refresh;
        if (Boosters.Instance is { } boosters) boosters.OnBoosterSpinsDecreased -= OnBoosterSpinsDecreased;
    }

    private void Refresh(Feature clubs)
    {
        // With a closed challenge, or none, the panel keeps what it showed last.
        if (clubs.Challenge is not { status: not ChallengeStatus.Closed } challenge) return;
        // Finished borrows the title that ends in "collected"; the other states use their own name
        // in lower case.
        title!.TranslationSlug = "clubs.challenge_task_title_" + (challenge.status == ChallengeStatus.Finished ? "collected" : challenge.status.ToLowerString());
        // && binds before ||: a running challenge shows the task in any case, a closing one
        // doesn't, and the others do while rewards wait. So an expired challenge shows the task
        // until the last reward is collected, and then the summary.
        bool showsTask = challenge.status == ChallengeStatus.Running || challenge.status != ChallengeStatus.Closing && challenge.HasCollectableRewards;
        taskView!.SetActive(showsTask);
        expiredView!.SetActive(!showsTask);
        if (showsTask) ShowTask(challenge);
        else
        {
            tasksCompleted!.Value = $"{challenge.taskFinished}";
            // Whatever was not finished counts as failed: 7 of 10 gives 3.
            tasksFailed!.Value = $"{challenge.taskTotal - challenge.taskFinished}";
            hintsFound!.Value = $"{challenge.vault?.CollectedKeys ?? 0}";
            ShowNextChallenge();
        }
    }

    private void ShowNextChallenge()
    {
        // The timer also ticks while the task is shown, and there is nothing to write then.
        if (Challenge is not { } challenge || !expiredView!.ActiveSelf) return;
        var left = challenge.NextChallengeIn;
        // From one hour up the long form is used, below that the short one. A time that has passed
        // is held at zero, so five seconds too late still reads as zero and not as a negative
        // time.
        newChallengeIn!.SetReplacements("time", left.TotalHours >= 1 ? left.Readable(false, false, true, 4)
            : (left > TimeSpan.Zero ? left : TimeSpan.Zero).Formatted(true, true), "", "");
    }

    private void ShowTask(ClubChallenge challenge)
    {
        // Without a current task the state is logged and the view stays as it was, because
        // everything below needs the task.
        if (challenge.CurrentTask is not { } task)
        {
            Log.Breadcrumb("Club tasks", new() { ["tasks"] = challenge.tasks.ToJson() });
            Log.Trace("Clubs error: taskpanel", "Init ui without current task - ui may broken here");
            return;
        }
        // Collectable means that the work is done and the reward waits. Collecting then takes the
        // place of playing, and the rewards that of the best contributors.
        bool isDone = task.status == TaskStatus.Collectable;
        goldenSlotIcon!.SetActive(task.isGoldenSlotUsable && GoldenSlot.Feature.Instance is { HasGoldenSlot: true });
        playSlotButton!.SceneObject.SetActive(!isDone && task.Game != null);
        collectButton!.SceneObject.SetActive(isDone);
        rewardView!.SetActive(isDone);
        if (!isDone) ShowBest(challenge.bestContributors);
        else
        {
            bestView!.SetActive(false);
            noBestView!.SetActive(false);
            ShowRewards(task);
        }
        bool isBoosted = challenge.activeBonus > 0;
        boostView!.SetActive(isBoosted && !isDone);
        progressBarNormal!.SceneObject.SetActive(!isBoosted);
        progressBarBoosted!.SceneObject.SetActive(isBoosted);
        // The bonus is a fraction and is held between 0 and 1 for display, so 1.5 reads the same
        // as 1.
        if (isBoosted) memberBoost!.SetReplacements("amount", $"{Math.Clamp(challenge.activeBonus, 0, 1).ToPercentRound()}", "", "");
        slotSpace!.SetActive(task.Game != null);
        _ = slotIcon!.LoadUrl(task.Game?.RoundThumbnailUrl ?? "");
        challengeDescription!.Value = task.Description;
        SetTaskProgress(task.progress.ToFloatPercent());
    }

    public void SetTaskProgress(float progress)
    {
        // Both bars get the value, though one is hidden, so the right progress is there when a
        // boost starts or ends.
        progressBarNormal!.Progress = progressBarBoosted!.Progress = progress;
        // Rounded to whole percent, so 0.756 becomes 76. An exact half goes to the even number:
        // 0.125 gives 12.
        progressLabel!.Value = ((int)Math.Round(progress * 100)).ToPercentText();
    }

    private void ShowRewards(Task task)
    {
        // Refresh comes with every update. Without this the same rewards would be destroyed and
        // spawned again each time.
        if (_shownRewards == task.taskId) return;
        _shownRewards = task.taskId;
        rewardSpawner!.DestroyRewards();
        rewardSpawner.SpawnRewards(task.Rewards);
    }

    private void ShowBest(string[] ids)
    {
        // OfType drops the nulls, so an ID for which no member is found takes no place in the
        // list.
        var best = ids.Select(Feature.Instance.GetClubMember).OfType<Member>().ToList();
        bestView!.SetActive(best.Count > 0);
        noBestView!.SetActive(best.Count == 0);
        // Entries already in the holder are used again. Missing ones are copied and surplus ones
        // hidden, not destroyed: with three entries and two contributors the third is switched off
        // and keeps its old data.
        var entries = bestContributorsHolder!.Children.Select(entry => entry.GetComponent<BestContributorPrefab>()!).ToList();
        for (; entries.Count < best.Count; entries.Add(bestContributorPrefab!.Copy(bestContributorsHolder))) { }
        for (int i = 0; i < entries.Count; i++)
        {
            entries[i].SceneObject.SetActive(i < best.Count);
            if (i < best.Count) entries[i].MemberData = best[i];
        }
    }

    // ---- the booster

    private void OnBoosterSpinsDecreased(List<BoosterData> boosters) => ShowBooster(boosters.Find(booster => booster.Type == BoosterTypes.ClubsChallengeBooster));

    private void ShowBooster(BoosterData? booster)
    {
        // Null doesn't match the pattern, so no booster is the same as one that is not active. If
        // there is no active inventory either, both objects are off.
        bool isActive = booster is { Status: BoosterStatus.Open or BoosterStatus.Active };
        boosterActive!.SetActive(isActive);
        boosterInactive!.SetActive(!isActive && Inventory != null);
        // The number stands before the translated text with a space, as in "12 "; without a count
        // the prefix is emptied.
        boosterSpinsLeft!.Prefix = booster?.SpinCount is { } spins ? $"{spins} " : "";
    }

    public void ActivateBooster() => Inventory?.OpenInventoryScene(BoosterTypes.ClubsChallengeBooster);

    // ---- the buttons

    public void StartTask()
    {
        // After a celebration at 10.0 a tap at 10.3 is dropped, and one at 10.5 starts the game.
        if (Time.Now - _collectedAt >= TimeOfDoubleTap) Challenge?.CurrentTask?.Game?.Play();
    }

    public async Task<bool> CollectRewards()
    {
        // The status is checked again at the tap, as the task may have changed since the button
        // was drawn. Without a collectable task nothing is sent and _won stays as it was.
        if (Challenge?.CurrentTask is not { status: TaskStatus.Collectable } task)
        {
            Log.Error($"The CurrentTask is not collectable! Task ID: {Challenge?.CurrentTask?.taskId}", "clubs");
            return false;
        }
        // The panel shows the next task's by the time they are booked.
        _won = [.. rewardSpawner!.SpawnedRewards.Select(shown => shown.Reward).OfType<RewardHelper.Reward>()];
        // True means that an answer came, so the caller can tell whether there is something to
        // celebrate.
        return await new CollectTaskRewardRequest(task).RequestAsync() != null;
    }

    public void Celebrate()
    {
        // Counts from the celebration and not from the tap on the button, so the wait for the
        // answer doesn't use up the pause.
        _collectedAt = Time.Now;
        _ = Jukebox.PlayOneShot("clubs/sounds/key");
        chips?.MakeItRain(_won);
    }
}
