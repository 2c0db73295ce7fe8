/*
 * Leads the player from loading through choosing and paying to the reward. Taps go to Feature,
 * which changes FeatureData; the screen follows only when OnFeatureUpdated finds the change in
 * Data.Changes and calls the handler for it. Initialize must run first, since it sets the feature
 * that all of this uses. Once ShowRewardScreen has marked the pig as cracked, there is no way back
 * to choosing in this scene.
 */
using Source.Features.Piggybank.Components;
using Source.Features.Piggybank.Components.Pig;
using Source.Features.Piggybank.Components.Selector;
using Source.Features.Piggybank.Network;

namespace Source.Features.Piggybank.Scenes;

/// <summary>The player chooses a stage of his pig, pays, watches it break, and takes what is in it.</summary>
public sealed class Scene : SceneController
{
    public Selector? selector;
    public Pig? pig;
    public ActionButtons? actionButtons;
    public Subtitles? subtitles;
    public SkinableText? level;
    /// <summary>
    /// Its parent is switched on and off, not the text alone, so whatever else lies in there goes
    /// with it.
    /// </summary>
    public LocalizedText? share;
    public Sidebar? sidebar;
    public RewardScreen? rewardScreen;
    public GetStampScreen? getStampScreen;
    public CanvasGroup? loader;

    /// <summary>Everything but the loader.</summary>
    public SceneObject? content;

    /// <summary>In place of the loader, when the pig can't be had.</summary>
    public SceneObject? failed;
    public SceneObject? booster, collectButton;
    public ChipsStream? chips;

    private Feature _feature = null!;
    /// <summary>
    /// Set once and never taken back. It keeps later answers from redrawing the choice under the
    /// reward.
    /// </summary>
    private bool _isCracked;

    private FeatureData Data => _feature.Data;

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        // Registered before Load asks, because the answer reaches the screen through this handler.
        _feature.KeepInformed(this, OnFeatureUpdated);
        selector!.SelectionChanged += _feature.ChangeSelectedStage;
        actionButtons!.BuyButtonClicked += Buy;
        booster?.SetActive(BoosterInventoryV2.Feature.Instance is { IsActive: true });
        Load();
    }

    /// <summary>Also the button of the message that it failed.</summary>
    public async void Load()
    {
        content!.SetActive(false);
        failed?.SetActive(false);
        loader!.SceneObject.SetActive(true);
        // Active but unseen for 0.3 seconds, so a quick answer shows no loader at all.
        loader.Alpha = 0;
        this.DelayActionWithId("loader", () => loader.Alpha = 1, 0.3);
        // On success OnInitDataChanged puts the content in place of the loader. The scene may be
        // gone after the wait, and then nothing may be touched.
        if (await _feature.RequestInitData() || !this.IsAlive()) return;
        this.ClearDelayedActionWithId("loader");
        loader.SceneObject.SetActive(false);
        failed?.SetActive(true);
    }

    protected override void OnRequestCloseScene()
    {
        // Neither payment nor collecting changes Data.State; a new answer does, and it also sets
        // the selection back to the highest stage.
        if (!IsClosing) _ = _feature.RequestInitData();
        base.OnRequestCloseScene();
    }

    public void OnFeatureUpdated(Feature feature)
    {
        if (IsClosing) return;
        // Works on a copy, since a change recorded by a handler would break the loop over the live
        // list. Distinct draws an Init that came twice only once. Progress from the socket has no
        // case, so the gauge keeps what was loaded.
        foreach (var change in Data.Changes.Distinct().ToArray())
            switch (change)
            {
                case ModifiedBy.Init: OnInitDataChanged(); break;
                case ModifiedBy.StageSelectionChanged: OnSelectedStageChanged(); break;
                case ModifiedBy.PaymentSucceeded: OnPaymentSucceeded(); break;
                case ModifiedBy.Collect: OnCollected(); break;
            }
    }

    // ---- choosing

    public void OnInitDataChanged()
    {
        if (_isCracked) return;
        RemoveLoaderAndActivateContent();
        if (Data.State == InitResponse.State.Collectable) ShowRewardScreen(Data.SelectedStage, playCrackAnimation: false);
        else
        {
            int most = Data.MaxAvailableStage;
            share!.SceneObject.Parent!.SetActive(most <= 0);
            share.SetReplacements("percentAmount", Data.Share.ToPercentText() + "\n", "", "");
            level?.Value = Data.Level.ToString();
            pig!.Init(Data.SelectedStage);
            // Stage 3 at 40 per cent gives most = 2, and the bar stands at 2 * 0.25 + 0.4 * 0.25 =
            // 0.6. A full fourth stage would give 1.25, which the selector caps at 1.
            selector!.Init(most, Data.Progress, [.. Data.StageInfos.Select(stage => stage.Reward)]);
            actionButtons!.Init(most > 0, Data.IsFreeCollectAvailable);
            if (most > 0) actionButtons.DisplayPrice(Data.InfoOf(Data.SelectedStage).PriceInCents);
            subtitles!.Init(Data.SelectedStage, Data.InfoOf(InitResponse.Stages).Reward);
        }
        sidebar?.SetStamps(Data.Stamps);
        sidebar?.SetSpins(Feature.GetBoosterSpins());
    }

    public void RemoveLoaderAndActivateContent()
    {
        this.ClearDelayedActionWithId("loader");
        content!.SetActive(true);
        loader!.SceneObject.SetActive(false);
        failed?.SetActive(false);
    }

    public void OnSelectedStageChanged()
    {
        pig!.ChangeState(Data.SelectedStage);
        actionButtons!.DisplayPrice(Data.InfoOf(Data.SelectedStage).PriceInCents);
    }

    private async void Buy()
    {
        actionButtons!.ShowBusy(true);
        // The result comes as PaymentSucceeded, not from here; a refusal just brings the buttons
        // back.
        await _feature.StartBuyProcess();
        if (this.IsAlive() && !_isCracked) actionButtons.ShowBusy(false);
    }

    /// <summary>The pig is full of what was played: back to the game, or to the last one.</summary>
    public void OnPlayClicked()
    {
        App.Instance.Scenes.Helper.CloseFeatureBarScene();
        CloseScene();
        if (!App.Instance.Scenes.IsPlaySceneActive) App.Instance.Data.Games.LastPlayedGame?.Play();
    }

    // ---- the end of the pig

    public void OnPaymentSucceeded() => ShowRewardScreen(Data.SelectedStage, playCrackAnimation: true);

    public void ShowRewardScreen(int stage, bool playCrackAnimation)
    {
        // A payment and a Collectable answer both lead here. The first one wins, so the breaking
        // clip isn't started over.
        if (_isCracked) return;
        _isCracked = true;
        foreach (var choosing in new[] { selector!.SceneObject, subtitles!.SceneObject, actionButtons!.SceneObject,
            share!.SceneObject.Parent!, level!.SceneObject.Parent!, sidebar!.SceneObject })
        {
            choosing.SetActive(false);
        }
        // Read before the clip plays, as a new answer may replace the stage infos in the meantime.
        long won = Data.InfoOf(stage).Reward;
        if (playCrackAnimation) pig!.Collect(() => rewardScreen!.Show(won));
        else
        {
            pig!.Crashed(stage);
            rewardScreen!.Show(won);
        }
    }

    public Task<bool> OnRewardScreenCollectClicked() => _feature.CollectBoughtReward();

    public void Celebrate()
    {
        collectButton?.SetActive(false);
        chips?.MakeItRain();
    }

    public void OnCollected()
    {
        // Whether the pig was free is still known from the last InitRequest, as collecting leaves
        // it alone. With a third stamp, two places are already filled and the new one comes down
        // on places[2]; the scene closes when that clip ends.
        if (Data.IsFreeCollectAvailable || !Data.StampChanged) CloseScene();
        else
        {
            rewardScreen!.HidePrize();
            getStampScreen!.Show(Data.Stamps, CloseScene);
        }
    }

    public void OnHelpClicked() => Feature.ShowInfoLayerScene();
    public void OnSidebarStampCardClicked() => Feature.ShowStampCardScene();
    public void OnSidebarBoosterClicked() => Feature.ShowBoosterInventory();
}
