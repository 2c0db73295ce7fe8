using System.Numerics;
using Source.Core.L10n;
using Source.Features.RuvezezsChest.Components;
using Source.Features.RuvezezsChest.Network.Request;

namespace Source.Features.RuvezezsChest.Scenes;

/// <summary>The magpie's nest: the chest, and beside it the tasks that are its keys.</summary>
public sealed class RuvezezsChestScene : SceneController
{
    private const float BetweenTasks = 168;
    private const string Tutorial1 = "ruvezez.tutorial_1", Tutorial2 = "ruvezez.tutorial_2";

    public Headline? headline;
    public UpgradeChest? upgradeChest;
    public SceneObject? challengeHolder;
    public Challenge[] challenges = [];
    public Chest? chest;
    public OpenSequence? openSequence;
    public Jukebox? jukebox;

    /// <summary>What the red chest costs, in the offer and on its button.</summary>
    public SkinableText? increaseText, increaseLabel;
    public SceneObject? tutorial1, tutorial2;

    /// <summary>Something that the player wanted did not come through.</summary>
    public Popup? trouble;

    /// <summary>There is nothing to show yet; a button asks again.</summary>
    public SceneObject? failed;

    private SceneParameter _parameter = [];
    private bool _opened, _hasClaimed, _isReloading;

    public override void Initialize(SceneParameter parameter)
    {
        if (Feature.Instance is not { } feature)
        {
            CloseScene();
            return;
        }
        (_opened, _parameter) = (false, parameter);
        feature.Updated += DataUpdated;
        feature.GoldChestPurchaseSuccess += OnChestPurchase;
        headline!.Initialize();
        upgradeChest!.Initialize(feature.UpgradeChestData);
        CheckOpenParameter();
        chest!.OnTapUpgrade += OnTapUpgrade;
        chest.OnColdDown += DataUpdated;
        UpdateChest();
        RefreshFeatureData();
    }

    /// <summary>Who comes from the button that opens the chest need not tap once more.</summary>
    public void CheckOpenParameter()
    {
        if (_parameter.TryGetValueAs("goto", out string? goTo) && "open".Equals(goTo, StringComparison.OrdinalIgnoreCase) && Feature.Instance.Chest.CanBeOpenedIn <= TimeSpan.Zero)
            OpenChest(false);
    }

    // ---- what it shows

    /// <summary>What the player has seen before comes at once, and stays when nothing newer is to be had.</summary>
    public void RefreshFeatureData()
    {
        failed!.SetActive(false);
        new TasksRequest().ForceRequest(answer =>
        {
            Feature.Instance.OnRequestData(answer); // the start may have been without one
            Show();
        }, _ =>
        {
            if (!this.IsAlive()) return;
            failed.SetActive(Feature.Instance.Chest.Tasks.Count == 0);
            if (failed.ActiveSelf) return;
            Show();
            DataUpdated(Feature.Instance);
        });

        void Show()
        {
            if (!this.IsAlive() || IsClosing || _hasClaimed || _isReloading) return;
            upgradeChest!.InitButtons(Feature.Instance.UpgradeChestData);
            UpdateChest();
            if (!upgradeChest.IsOpen) challengeHolder!.SetActive(true);
            chest!.FadeOptionalData(1, 1);
        }
    }

    public void UpdateChest() => chest!.Initialize((ChestSkins)Feature.Instance.Chest.IsUpgraded);

    public void DataUpdated(Feature data)
    {
        if (_hasClaimed) return; // the next chest waits until this one was emptied
        var tasks = data.Chest.Tasks;
        if (tasks.Count == 0)
        {
            Log.Error("Ruvezezs Chest data is not yet loaded!", "ruvezezchest");
            return;
        }
        DisplayTutorial(data.TutorialFinished);
        chest!.UpdateIndicators();
        if (chest.Skin == ChestSkins.NormalChest)
        {
            var texts = App.Instance.Localization;
            increaseText!.Value = texts.GetTranslatedText("ruvezez.joker_increase_text", new TextReplacement("amount", $"{data.JokerPriceIncrease}"));
            increaseLabel!.Value = $"{texts.GetTranslatedText("ruvezez.joker_increase_cta")} {data.JokerPriceIncrease}{TextIcons.JokerBig}";
        }
        foreach (var (place, card) in challenges.Index())
        {
            card.SceneObject.SetActive(place < tasks.Count);
            if (place >= tasks.Count) continue;
            card.Swappable = data.TutorialFinished;
            card.Task = tasks[place];
        }
        chest.UpdateChest();
    }

    /// <summary>Each hint comes once on this device, and never both together.</summary>
    public void DisplayTutorial(bool tutorialFinished)
    {
        int open = Feature.Instance.Chest.Tasks.FindIndex(task => !task.Finished);
        if (open < 0) return; // they would lie over what opens the chest
        var seen = LocalStorage.Settings;
        var (key, hint) = seen.Get(Tutorial1) == null ? (Tutorial1, tutorial1) : (Tutorial2, tutorial2);
        if (key == Tutorial2)
        {
            // It points at a task that can be swapped.
            if (!tutorialFinished || tutorial1!.ActiveSelf || seen.Get(Tutorial2) != null) return;
            tutorial2!.Box.AnchoredPosition -= new Vector2(0, open * BetweenTasks);
        }
        hint!.SetActive(true);
        seen.Set(key, "1");
        seen.Save();
    }

    // ---- what the player does

    public void OpenChest(bool useJoker)
    {
        var feature = Feature.Instance;
        var user = App.Instance.Data.User;
        if (useJoker && user.WalletJoker < feature.JokerPriceClaim)
        {
            user.TryJokerBailout(int.MaxValue, () => { });
            return;
        }
        if (_opened || feature.Chest is not { Completed: true, Tasks.Count: > 0 }) return;
        _opened = true;
        new ClaimChestRequest(useJoker).Request(_ => ShowTreasure(), _ =>
        {
            _opened = false;
            SayTrouble();
        });
    }

    private void ShowTreasure()
    {
        if (!this.IsAlive() || IsClosing)
        {
            // The player has not waited; he gets to know all the same.
            Outdated.BookedRewards.BookedRewardsScene.Show(Feature.Instance.Rewards);
            new TasksRequest().Request();
            return;
        }
        _hasClaimed = true;
        this.ClearAllDelayedActions();
        chest!.ButtonVisibility = false;
        openSequence!.Play(Feature.Instance.Rewards);
    }

    private void SayTrouble()
    {
        if (this.IsAlive()) trouble!.PopUp();
    }

    public void SwapTask(int id, bool useJoker)
    {
        if (useJoker && App.Instance.Data.User.TryJokerBailout(Feature.Instance.JokerPriceReRoll, () => { })) return;
        new ReRollRequest(id, useJoker).Request(null, _ => SayTrouble());
    }

    /// <summary>What was in the chest is in the wallet; the next one waits.</summary>
    public void CollectRewards()
    {
        openSequence!.chips!.MakeItRain();
        App.Instance.Scenes.ReloadCurrentOverlaySceneWithNoParameter();
    }

    /// <summary>It is for the new screen to show the chest turn to gold.</summary>
    public void OnChestPurchase()
    {
        _isReloading = true;
        App.Instance.Scenes.ReloadCurrentOverlayScene();
    }

    /// <summary>A second tap leads back to the tasks.</summary>
    public void OnTapUpgrade()
    {
        if (upgradeChest!.IsOpen)
        {
            upgradeChest.OnTapBack();
            return;
        }
        upgradeChest.Show();
        upgradeChest.HideChallenges();
    }

    public void OpenFaqLayer() => Feature.Instance.OpenFAQLayer();

    // ---- its end

    protected override void OnRequestCloseScene()
    {
        if (!IsClosing)
        {
            jukebox!.FadeAllOut(1);
            Forget();
            // The chest that the teasers know is empty.
            if (_hasClaimed) new TasksRequest().Request();
        }
        base.OnRequestCloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Forget();
    }

    private void Forget()
    {
        if (Feature.Instance is { } feature)
        {
            feature.Updated -= DataUpdated;
            feature.GoldChestPurchaseSuccess -= OnChestPurchase;
        }
        chest?.OnTapUpgrade -= OnTapUpgrade;
        chest?.OnColdDown -= DataUpdated;
    }
}
