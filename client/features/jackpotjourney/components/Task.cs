/*
 * Shows one task as a card and carries out what the player does with it. Setting TaskData runs
 * Redraw, which turns the task's status into a sub-view and fills that view. While enabled, the
 * card listens to the socket parser: progress is written straight into the task, whereas an
 * achieved task is fetched anew through Reload. Reload and SkipTask both end in Take, which
 * accepts an answer only if the card is alive and still shows the same task. ParentNode must be
 * set before collecting, skipping or reloading, since those requests name the stop by it.
 */
using Source.Features.JackpotJourney.Network.Request;
using Source.Features.JackpotJourney.Network.Response;

namespace Source.Features.JackpotJourney.Components;

/// <summary>One task of a stop: how far it is, a way round it for jokers, and its reward.</summary>
public sealed class Task : Component
{
    /// <summary>
    /// Redraw does not choose JokerSkip; it comes from SwitchToView or from setting ActiveSubView,
    /// and the next Redraw replaces it.
    /// </summary>
    public enum SubView { Running, JokerSkip, Collectable, Collected }

    public DefaultButton? taskCollectButton;
    public CanvasGroup? running, jokerSkip, collectable, collected;
    public SkinableText? taskDescription;
    public ProgressBar? progress;

    /// <summary>A golden game that the player owns counts, too.</summary>
    public SceneObject? goldenSlotIcon;
    public LocalizedText? jokerText;
    public RewardItem? rewardItem, collectedReward;
    public SceneObject? extraReward;

    private Feature.TaskData? _taskData;
    private SubView _activeSubView;

    /// <summary>The index of the stop that it belongs to.</summary>
    public int ParentNode { get; set; }
    public TweenAnimation? Animator => SceneObject.Children.FirstOrDefault()?.GetComponent<TweenAnimation>();

    public Feature.TaskData? TaskData
    {
        get => _taskData;
        set
        {
            _taskData = value;
            if (value != null) Redraw(value);
        }
    }

    public SubView ActiveSubView
    {
        get => _activeSubView;
        set
        {
            _activeSubView = value;
            // The icon needs both a task that allows golden games and a player who has one.
            // Without a task it is left as it was.
            if (_taskData != null) goldenSlotIcon!.SetActive(_taskData.isGoldenSlotUsable && GoldenSlot.Feature.Instance is { HasGoldenSlot: true });
            foreach (var (view, name) in new[] { (running, SubView.Running), (jokerSkip, SubView.JokerSkip), (collectable, SubView.Collectable), (collected, SubView.Collected) })
                view!.SceneObject.SetActive(name == value);
            // Only an achieved task can be tapped for collecting, so changing the view also locks
            // or frees the button.
            taskCollectButton!.Interactable = value == SubView.Collectable;
        }
    }

    protected override void OnEnable()
    {
        if (Feature.Instance?.SocketParser is not { } news) return;
        news.TaskProgressed += TaskProgress;
        news.TaskAchieved += TaskCompleted;
    }

    protected override void OnDisable()
    {
        if (Feature.Instance?.SocketParser is not { } news) return;
        news.TaskProgressed -= TaskProgress;
        news.TaskAchieved -= TaskCompleted;
    }

    private void Redraw(Feature.TaskData task)
    {
        // Each task is worth a star; some bring more.
        var reward = task.rewards?.FirstOrDefault()?.ToReward();
        switch (task.status)
        {
            case Feature.Enums.TaskStatus.Running:
                ActiveSubView = SubView.Running;
                taskDescription!.Value = task.taskDescription ?? "";
                progress!.Progress = task.progress.ToFloatPercent();
                jokerText!.SetReplacements("amount", Feature.Instance.FinishTaskPrice.ToString(), "", "");
                break;
            case Feature.Enums.TaskStatus.Achieved:
                ActiveSubView = SubView.Collectable;
                // Reward is null when the task lists none; the card then offers the single star.
                rewardItem!.Reward = reward ?? new SerializedReward { Type = "star", Amount = "1" }.ToReward();
                break;
            // Any status other than Running and Achieved counts as collected.
            default:
                ActiveSubView = SubView.Collected;
                extraReward!.SetActive(reward != null);
                if (reward != null) collectedReward!.Reward = reward;
                break;
        }
    }

    public void SwitchToView(string view)
    {
        // Case doesn't matter, so jokerskip finds JokerSkip; a name that isn't known leaves the
        // view alone.
        if (Enum.TryParse(view, ignoreCase: true, out SubView found)) ActiveSubView = found;
    }

    /// <summary>
    /// Task&lt;bool&gt; is the framework's generic type, not this class. True means that the
    /// feature collected the task, even if the card was gone by then; false means that there was no
    /// task or that collecting failed.
    /// </summary>
    public async Task<bool> Collect()
    {
        // The task is held in a local because the card may get another one during the wait; the
        // reward and the reload below must still belong to the one collected.
        if (_taskData is not { } task || !await Feature.Instance.CollectTask(ParentNode, task.id)) return false;
        if (!this.IsAlive()) return true;
        _ = Jukebox.PlayOneShot("jackpotjourney/sounds/star");
        App.Instance.Purse.Fly(rewardItem?.Transform, (task.rewards ?? []).Select(reward => reward.ToReward()));
        Reload(task.id);
        return true;
    }

    /// <summary>Asks the backend in any case; it knows the jokers best. Only who has too few is offered more.</summary>
    public void SkipTask()
    {
        if (_taskData is not { } task) return;
        var user = App.Instance.Data.User;
        int price = Feature.Instance.FinishTaskPrice;
        // This doesn't stop the request, it only decides whether the request reports errors
        // itself. With 5 jokers and a price of 8 it is false, and the request goes out silently.
        bool canPay = user.WalletJoker >= price;
        new NodeTaskFinishRequest(ParentNode, task.id, tellsErrors: canPay).Request(answer => Take(task.id, answer), _ => user.TryJokerBailout(price, () => { }));
    }

    private void TaskProgress(int taskId, int percent)
    {
        // The event goes to each listening card, so those that show another task drop it here.
        if (_taskData == null || _taskData.id != taskId) return;
        // Changes the very object that was assigned to TaskData, so others holding it see the new
        // percentage too.
        _taskData.progress = percent;
        progress!.Progress = percent.ToFloatPercent();
        progress.FillerRectTransform!.SceneObject.GetComponent<Image>().GlowSoftMask(duration: 1, intensity: 0.5f, Ease.OutQuad, loops: 2, LoopKind.Yoyo);
    }

    private void TaskCompleted(int taskId)
    {
        // The push carries only the id; the new status and rewards have to be fetched.
        if (_taskData?.id == taskId) Reload(taskId);
    }

    private async void Reload(int taskId)
    {
        // The request covers all tasks of the stop, and Take picks this one by its id. Callers
        // can't wait for it, and a null answer leaves the card unchanged.
        Take(taskId, await new GetNodeTasksRequest(ParentNode).ForceRequestAsync());
    }

    /// <summary>The card may show another task by now.</summary>
    private void Take(int taskId, GetNodeTasksResponse? answer)
    {
        if (this.IsAlive() && _taskData?.id == taskId && answer?.Tasks?.Find(task => task.id == taskId) is { } now) TaskData = now;
    }
}
