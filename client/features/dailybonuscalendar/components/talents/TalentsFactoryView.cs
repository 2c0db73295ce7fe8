using Source.Components.Particles;
using Source.Components.SwitchView;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Components.Talents;

/// <summary>The workshop: it makes trophies, keeps them until the player collects them, and shows how far the next key is.</summary>
public sealed class TalentsFactoryView : SwitchViewController
{
    private const string Timer = "refresh", Collecting = "storage_collect";

    public Figure? productionAnimation, storageAnimation, casinoAnimation;
    public ProgressBar? productionProgressBar, collectProgressBar;
    public SkinableText? productionReadyInLabel, collectProgressLabel, storageStatusLabel;
    public SceneObject? productionFullLabel;

    /// <summary>The button that empties the storage, and what stands there while it is empty.</summary>
    public SceneObject? collect, nothing;

    /// <summary>They stand in the storage, the lowest first: as large a part of them as it is full.</summary>
    public SceneObject? trophies;

    /// <summary>They fly to the player's purse.</summary>
    public ParticlesEmitter? trophyStream;

    private bool _isCollecting;

    protected override void OnEnable()
    {
        Event.Instance.Updated += UpdateUi;
        Follow();
    }

    protected override void OnDisable() => Event.Instance?.Updated -= UpdateUi;

    private void Follow() => this.DelayActionWithId(Timer, UpdateStatus, 1, loops: -1, instant: true);

    private void UpdateUi(Event calendar) => UpdateStatus();

    public void UpdateStatus()
    {
        if (Event.Instance.Data is not { } data) return;
        int collectable = TalentsFactoryHelper.TrophiesCollectable, room = data.Secondary.StorageMaxAmount;
        bool isFull = TalentsFactoryHelper.IsStorageFull;
        storageStatusLabel!.Value = $"{collectable}/{room} {TextIcons.Trophy}";
        collect?.SetActive(collectable > 0);
        nothing?.SetActive(collectable == 0);
        productionReadyInLabel!.SceneObject.SetActive(!isFull);
        productionFullLabel!.SetActive(isFull);
        if (!isFull) productionReadyInLabel.Value = TalentsFactoryHelper.NextTrophyReadyIn.Formatted(true, true);
        productionProgressBar!.Progress = isFull ? 0 : TalentsFactoryHelper.ProgressToNextTrophy;
        Play(productionAnimation!, isFull ? "production_bg" : "production_idle", TalentsFactoryHelper.CurrentProductionExpansionLevel);
        // While it is being emptied it is left alone, for the refresh waits for that to end.
        if (!(storageAnimation!.IsPlaying && storageAnimation.Plays.StartsWith(Collecting, StringComparison.Ordinal)))
            Play(storageAnimation, isFull ? "storage_sleep" : "storage_idle", TalentsFactoryHelper.CurrentStorageExpansionLevel);
        Play(casinoAnimation!, "casino_idle", TalentsFactoryHelper.CurrentCollectionExpansionLevel);
        collectProgressLabel!.Value = data.Collectables.LevelProgress.ToPercentFloored().ToPercentText();
        collectProgressBar!.Progress = data.Collectables.LevelProgress;
        ShowTrophies(room > 0 ? (float)collectable / room : 0);
    }

    private static void Play(Figure building, string state, int level)
    {
        var name = $"{state}{level + 1}";
        if (building.Plays != name) building.Play(name, loop: true);
    }

    private void ShowTrophies(float part)
    {
        if (trophies == null) return;
        for (int i = 0; i < trophies.Children.Count; i++) trophies.Children[i].SetActive(i < MathF.Ceiling(part * trophies.Children.Count));
    }

    // ---- taps

    public void OnUpgradeProductionButtonTap() => Event.Instance.ShowTalentUpgrades(TalentsFactoryHelper.TalentType.Production);
    public void OnUpgradeStorageButtonTap() => Event.Instance.ShowTalentUpgrades(TalentsFactoryHelper.TalentType.Storage);
    public void OnUpgradeCollectButtonTap() => Event.Instance.ShowTalentUpgrades(TalentsFactoryHelper.TalentType.Collection);

    public async void OnCollectStorageButtonTap()
    {
        if (_isCollecting || TalentsFactoryHelper.TrophiesCollectable == 0) return;
        _isCollecting = true;
        // The tower empties while the backend is asked, and shows what is true afterwards.
        this.ClearDelayedActionWithId(Timer);
        storageAnimation!.Rest();
        storageAnimation.Play($"{Collecting}{TalentsFactoryHelper.CurrentStorageExpansionLevel + 1}", Follow, loop: false);
        bool isDone = await new CollectSecondariesRequest().SendAsync() != null;
        _isCollecting = false;
        if (isDone && this.IsAlive() && IsActiveAndEnabled) trophyStream?.Play();
    }
}
