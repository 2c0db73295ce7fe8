/*
 * Lets the player set up a run and copies the choice into Data.Conditions. Load fetches the config
 * if it is missing, fills the three groups and only then begins to listen for changes.
 * UpdateConditions reads all controls at once; it runs after loading, whenever OnConditionUpdate
 * is raised, and once more before the start.
 */
using Source.Components.Touch;
using Source.Core.Data;
using Source.Features.SpinBot.Components;

namespace Source.Features.SpinBot.Scenes;

/// <summary>What the bot shall play, how often, and when it has to stop.</summary>
public sealed class SpinBotSettingsScene : SceneController
{
    private const int WalletSteps = 19, HalfTheWallet = 9;

    public GroupPrefab? betGroup, spinGroup, walletGroup;
    public ToggleSlider? boosterToggle, freeSpinsToggle;
    public SkinableText? walletText;
    public Image? walletTextBackground, coin;
    public DefaultButton? minusBtn, plusBtn;

    /// <summary>The groups; in their place "failed" while there is nothing to choose from.</summary>
    public SceneObject? content, failed;

    private static SpinBotDataController Data => Feature.Instance.DataController!;

    public override void Initialize(SceneParameter parameter)
    {
        ShowWallet(App.Instance.Data.User);
        App.Instance.Data.User.KeepInformed(this, ShowWallet);
        Load();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Removing a handler that was never added, as after a failed load, does nothing.
        Feature.OnConditionUpdate -= UpdateConditions;
    }

    public async void Load()
    {
        failed!.SetActive(false);
        if (Data.Config == null) await Data.RequestConfig();
        // The player may have closed the scene during the request, and its objects must not be
        // touched then.
        if (!this.IsAlive()) return;
        content!.SetActive(Data.Config != null);
        failed.SetActive(Data.Config == null);
        if (Data.Config is not { } config) return;

        long chips = App.Instance.Data.User.WalletChips;
        // A default missing from the list gives -1, which Init turns into the first entry.
        betGroup!.Init(config.Bets, config.Bets.IndexOf(config.DefaultBet));
        spinGroup!.Init(config.Spins, config.Spins.IndexOf(config.DefaultSpin));
        // Nineteen steps of 5 percent, from 5 to 95. Index 9 is the tenth, so with 1000 chips the
        // choice runs from 50 to 950 and begins at 500.
        walletGroup!.Init([.. Enumerable.Range(1, WalletSteps).Select(i => (long)Math.Round(i * 0.05 * chips))], HalfTheWallet);
        OnConditionToggle();
        // Only now do all groups have values; UpdateConditions would fail on reading Value from an
        // empty list.
        Feature.OnConditionUpdate += UpdateConditions;
        UpdateConditions();
    }

    /// <summary>The limit is grey while it does not count.</summary>
    public void OnConditionToggle()
    {
        minusBtn!.Disabled = plusBtn!.Disabled = !walletGroup!.IsOn;
        foreach (var image in (Image?[])[walletTextBackground, coin])
            if (walletGroup.IsOn) image.FadeFromGrey();
            else image.FadeToGrey();
    }

    private void UpdateConditions()
    {
        var conditions = Data.Conditions;
        conditions.Bet = betGroup!.Value;
        conditions.Spins = spinGroup!.Value;
        // Null means no limit, and the start request then leaves the field out.
        conditions.Wallet = walletGroup!.IsOn ? walletGroup.Value : null;
        conditions.UseBoosters = boosterToggle!.IsOn;
        conditions.UseFreeSpins = freeSpinsToggle!.IsOn;
    }

    public Task<bool> StartSpinBot()
    {
        UpdateConditions(); // the switches for boosters and free spins belong to no group
        return Feature.Instance.StartSpinBot();
    }

    public void Started()
    {
        _ = Jukebox.PlayOneShot("sounds/sfx/ww_spin_stop");
        _ = Jukebox.PlayOneShot("sounds/sfx/slot_pling");
        CloseScene();
    }

    private void ShowWallet(UserData user) => walletText!.Value = user.WalletChips.ToChipString();
}
