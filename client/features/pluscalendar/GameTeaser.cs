/*
 * Keeps a list of rows, one for each stage it has a prefab for, in step with the season that Event
 * holds. Activate subscribes, draws what is already loaded and asks for fresh data; later updates
 * reach Show through OnEventDataUpdate. Show sets the footer and has UpdateStages compare each row
 * with its stage, so that a row is replaced only when its looks differ. The taps mostly hand over
 * to Event, whose next update then brings the result back here.
 */
using Source.Events.PlusCalendar.Components;
using Source.Events.PlusCalendar.Network;

namespace Source.Events.PlusCalendar;

/// <summary>The season beside a running game: its stages one below the other, down to the gift.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    private const string BoosterInventory = "boosterinventoryv2/Scenes/BoosterInventory";

    public SceneObject? container;
    public StageRewardDetails? stageRewardDetails;
    public SceneObject? activePlusButtonIcon;
    public ScrollView? scrollRect;
    public SceneObject? seasonOverLayer;
    public TodayListItem? todayItemPrefab;
    public DefaultListItem? previousItemPrefab, previousCollectItemPrefab, lockedItemPrefab, giftItemPrefab;
    public SceneObject? footerUnlockAllButton, footerCollectAllButton, footerGiftButton, footerRunningState;

    /// <summary>Chips that were collected fly to the wallet from here.</summary>
    public ChipsStream? chips;

    /// <summary>Left out while there are no boosters.</summary>
    public SceneObject? boosterButton;

    /// <summary>
    /// In order of creation, not of the screen: a replaced row is added at the end. Find rows by
    /// stage number, never by index.
    /// </summary>
    private readonly List<DefaultListItem> _stages = [];
    /// <summary>
    /// PlusEnabled and PlusChipsMultiplier as last drawn.
    /// </summary>
    private (bool, bool) _pass;

    private static Event Calendar => Event.Instance;

    public override void Activate()
    {
        base.Activate();
        boosterButton?.SetActive(App.Instance.Scenes.DoesSceneExist(BoosterInventory));
        Calendar.KeepInformed(this, OnEventDataUpdate);
        Calendar.Collected += Celebrate;
        scrollRect!.ValueChanged.Add(_ => RestFarRows());
        // New rows take their sibling index from the count of _stages, so the container has to
        // start without other children.
        container!.DestroyChildren();
        // Does nothing before the first load; the answer to RequestData then fills the list by way
        // of OnEventDataUpdate.
        Show(Calendar);
        Calendar.RequestData();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // A handler left behind would keep Collected from being null, and Event.Celebrate would go
        // on noting rewards as seen with no panel to show them.
        Calendar?.Collected -= Celebrate;
    }

    private void Celebrate(RewardHelper.Reward[] won) => chips?.MakeItRain(won);

    /// <summary>Rounds move only the bar of the day, which follows by itself: however long the season is, they cost the same.</summary>
    public void OnEventDataUpdate(Event calendar)
    {
        if (calendar.HasNews) Show(calendar);
    }

    private void Show(Event calendar)
    {
        if (calendar.Data is not { } data) return;
        // The layer's Close destroys it, hence the check that it is still alive.
        if (seasonOverLayer.IsAlive()) seasonOverLayer.SetActive(calendar.GetSpecialRewardStage() is { JokerPrice: >= 1 });
        // A pass changes the rewards of all stages.
        if (_pass != (data.PlusEnabled, data.PlusChipsMultiplier)) _stages.ToList().ForEach(Remove);
        _pass = (data.PlusEnabled, data.PlusChipsMultiplier);
        UpdateStages();
        activePlusButtonIcon?.SetActive(data.PlusEnabled);
        // The gift's turn has come: that counts even when the clock here is a moment behind.
        bool hasEnded = calendar.GetSpecialRewardStage() != null || UnixTime.ToDateTime(data.ExpireLastGoal) < App.Instance.Data.ServerTime;
        // Unlocking goes before collecting: with one stage still at a price of 2 jokers the footer
        // offers to unlock all, and only when each price is 0 does it offer to collect all.
        bool isMissingSome = data.Stages.Exists(stage => stage.JokerPrice > 0);
        footerRunningState?.SetActive(!hasEnded);
        footerGiftButton?.SetActive(hasEnded);
        footerUnlockAllButton?.SetActive(hasEnded && isMissingSome);
        footerCollectAllButton?.SetActive(hasEnded && !isMissingSome && data.Stages.Exists(stage => stage.Collectable));
    }

    /// <summary>Builds only those rows anew that look different now.</summary>
    public void UpdateStages()
    {
        // Also true after a changed pass has emptied the list, which then scrolls to the running
        // stage again.
        bool isFirst = _stages.Count == 0;
        var stages = Calendar.Data!.Stages;
        foreach (var gone in _stages.FindAll(row => !stages.Exists(stage => stage.Number == row.InitialStage.Number))) Remove(gone);
        foreach (var stage in stages)
        {
            int place = _stages.Count;
            var row = _stages.Find(row => row.InitialStage.Number == stage.Number);
            if (row != null)
            {
                // Progress from the socket changes the very Stage object the row was built from,
                // so both sides agree and UpdateStatus is enough. A load can bring a stage that
                // differs.
                if (LooksOf(row.InitialStage) == LooksOf(stage))
                {
                    row.UpdateStatus();
                    continue;
                }
                // Has to be read before Remove, while the old row still stands in its place.
                place = row.SceneObject.SiblingIndex;
                Remove(row);
            }
            if (CreateStage(stage, wasReplaced: row != null) is not { } created) continue;
            created.SceneObject.SiblingIndex = place;
            _stages.Add(created);
        }
        if (isFirst) this.DelayActionNextFixedUpdate(ScrollToToday);
    }

    /// <summary>Of a long season only the part in the window costs anything.</summary>
    private void RestFarRows()
    {
        // Row corners are brought into the window's own coordinates. With a window from -300 to
        // 300, a row from 280 to 400 shows and one from 300 to 420 rests. Only the content is
        // switched, the row itself stays active.
        var window = scrollRect!.Box;
        foreach (var row in _stages)
        {
            var rect = row.Box.Rect;
            float top = window.ToLocal(row.Box.ToWorld(rect.Max)).Y, bottom = window.ToLocal(row.Box.ToWorld(rect.Min)).Y;
            row.content?.SetActive(bottom < window.Rect.Max.Y && top > window.Rect.Min.Y);
        }
    }

    /// <summary>
    /// Progress is left out on purpose of cost: 40 to 41 percent builds nothing anew, while
    /// reaching 100 can flip Collectable.
    /// </summary>
    private static (bool, Stage.StageStatus, bool, bool) LooksOf(Stage stage) =>
        (stage.Collectable, stage.Status, stage.CollectedRewardsPlus, stage.CollectedRewardsFree);

    private void Remove(DefaultListItem row)
    {
        _stages.Remove(row);
        row.SceneObject.Destroy();
    }

    public DefaultListItem? CreateStage(Stage stage, bool wasReplaced)
    {
        // The type decides before the status, so a gift keeps its prefab in any status. A missed
        // day with something collectable or collected gets previousCollectItemPrefab, one with
        // neither previousItemPrefab. An unknown type or status gives no row.
        var template = stage switch
        {
            { Type: Stage.Gift } => giftItemPrefab,
            { Type: not Stage.Day } => null,
            { Status: Stage.StageStatus.Running } => todayItemPrefab,
            { Status: Stage.StageStatus.Locked } => lockedItemPrefab,
            { Status: Stage.StageStatus.Missed or Stage.StageStatus.Failed or Stage.StageStatus.Finished } =>
                stage.Collectable || stage.CollectedRewardsFree || stage.CollectedRewardsPlus ? previousCollectItemPrefab : previousItemPrefab,
            _ => null,
        };
        if (template?.Copy(container!) is not { } row) return null;
        row.Initialize(this, stage, wasReplaced);
        return row;
    }

    public void ScrollToToday() =>
        scrollRect!.ScrollToChild(_stages.Find(row => row.InitialStage.Status == Stage.StageStatus.Running)?.Box, 0, Ease.Linear);

    public void ShowStageRewards(int stageNumber)
    {
        if (Calendar.GetStage(stageNumber) is { } stage) stageRewardDetails!.Show(stage);
    }

    public void OnTapUnlockAllButton()
    {
        if (Calendar.GetSpecialRewardStage() != null) Calendar.ShowUnlockAllScene();
    }

    public void OnTapCollectAllButton() => Calendar.CollectAll();
    public void OnTapPlusButton() => Calendar.ShowPlusScene();
    public void OnTapHelpButton() => Calendar.ShowHelpScene();
    public void OnTapTodayButton() => ScrollToToday();
    public void OnTapBoosterButton() => App.Instance.Scenes.ShowOverlayScene(BoosterInventory, new SceneParameter("startCategory", "plus-calendar-booster"));
}
