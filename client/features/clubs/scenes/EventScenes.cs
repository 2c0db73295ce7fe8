/*
 * Holds the popup scenes for a club's great moments, for buying keys, and for the player's privacy
 * setting. The moments and the key sale first check that what they show is there, and close at
 * once if it is not. LevelUpScene and RankUpScene note what they celebrate in Feature, where
 * ClubsScene looks before it opens the next one. For the vault and the jackpot, Collect asks the
 * backend and returns whether that worked; Open or Celebrate then plays the ending and closes the
 * scene.
 */
using Source.Components.Touch;
using Source.Features.Clubs.Components.Challenges;
using Source.Features.Clubs.Components.Ranks;
using Source.Features.Clubs.Network.Request;

namespace Source.Features.Clubs.Scenes;

/// <summary>The club has reached a level: the old number turns into the new one.</summary>
public sealed class LevelUpScene : SceneController
{
    private const double TimeToLook = 1, HalfTurn = 0.2;

    public RankBadge? rankBadge;
    public SkinableText? clubLevel;
    public AudioSource? sound;

    public override void Initialize(SceneParameter parameter)
    {
        // Both values are needed; ClubsScene sends them under these same keys.
        if (parameter.GetValueAs<ClubRank>("clubRank") is not { } rank || !parameter.TryGetValueAs("clubLevel", out int level))
        {
            Log.Error("No \"clubRank\" & \"clubLevel\" assigned, they must be defined and sent as Parameters!", "clubs");
            CloseScene();
            return;
        }
        // Noted on opening: ClubsScene compares LastLevel with the club's level again once this
        // scene is removed, and would otherwise show the same step once more.
        Feature.Instance.LastLevel = level;
        rankBadge!.Rank = rank;
        // The old number is always one less than the new one. A club that went from 3 to 5 sees 4
        // turn into 5, once.
        clubLevel!.Value = $"{level - 1}";
        this.DelayAction(() => Turn(level), TimeToLook);
    }

    private void Turn(int level)
    {
        sound?.Play();
        var number = clubLevel!.Transform;
        // The number is squeezed to no height, exchanged while it can't be seen, and stretched
        // again: 0.2 seconds each way.
        number.ScaleTo(new System.Numerics.Vector3(1, 0, 1), HalfTurn).OnComplete(() =>
        {
            clubLevel.Value = $"{level}";
            number.ScaleTo(System.Numerics.Vector3.One, HalfTurn);
        });
    }
}

/// <summary>The club moves into its next house.</summary>
public sealed class RankUpScene : SceneController
{
    public RankBadge? oldRankBadge, newRankBadge;
    public SkinableText? rankName;
    public RankRewards? rankRewards;

    public override void Initialize(SceneParameter parameter)
    {
        var clubs = Feature.Instance;
        if (parameter.GetValueAs<ClubRank>("clubRank") is not { } rank)
        {
            Log.Error("No \"clubRank\" assigned, you must define the ClubRank and send it as a Parameter!", "clubs");
            CloseScene();
            return;
        }
        clubs.LastRank = rank.rank;
        // Takes the last lower rank in the list, which is the one just below only if AllRanks is
        // in ascending order. With ranks 1, 2 and 3, rank 3 gives 2; the lowest rank gives null.
        oldRankBadge!.Rank = clubs.AllRanks.LastOrDefault(other => other.rank < rank.rank);
        newRankBadge!.Rank = rank;
        rankName!.Value = rank.RankName;
        rankRewards!.UnlockRewards = rank.unlockFeatures?.FirstOrDefault();
        _ = Jukebox.PlayOneShot("clubs/sounds/rank_up");
    }
}

/// <summary>All keys are there: the safe opens, and the player takes his share.</summary>
public sealed class OpenVaultScene : SceneController
{
    private const string Trace = "Clubs error; OpenVaultScene";
    private const double TimeToShine = 1;

    public SkinableImage? vaultImage;
    public SkinableText? vaultAmount;
    public ImageFX? shine;

    public SceneObject? collect, party;
    public ChipsStream? chips;

    private string _openVault = "";
    /// <summary>
    /// Stays 0 if the challenge has no vault; Open uses it to decide about the party.
    /// </summary>
    private long _share;
    /// <summary>
    /// True while the request is on its way and after it has succeeded; it keeps CloseInTime from
    /// closing the scene.
    /// </summary>
    private bool _isTaken;

    private static ClubChallenge? Challenge => Feature.Instance.Challenge;

    public override void Initialize(SceneParameter parameter)
    {
        if (Challenge is not { } challenge)
        {
            Log.Trace(Trace, "OpenVaultScene - Initialize 'challenge' is null");
            CloseScene();
            return;
        }
        vaultImage!.Address = challenge.ClosedVaultImageAddress;
        // Kept from the start, because Challenge is read anew from Feature each time and may be
        // gone or replaced when Open runs.
        _openVault = challenge.OpenVaultImageAddress;
        if (challenge.vault != null) vaultAmount!.Value = (_share = challenge.vault.ChipsReward).ToChipString();
        else
        {
            Log.Breadcrumb("Club challenge", new() { ["challenge"] = challenge.ToJson() });
            Log.Trace(Trace, "OpenVaultScene - Initialize 'challenge.vault?.ChipsReward' is null");
        }
        Feature.Instance.KeepInformed(this, _ => CloseInTime());
    }

    /// <summary>Whose share is on its way still sees it.</summary>
    private void CloseInTime()
    {
        // A missing challenge fails the pattern too, and so also closes the scene.
        if (!_isTaken && Challenge is not { IsVaultOpen: true }) CloseScene();
    }

    public async Task<bool> Collect()
    {
        shine?.Play();
        _ = Jukebox.PlayOneShot("clubs/sounds/vault_wheel");
        // Must be set before the wait, or a change in the club's data during the request could
        // close the scene.
        _isTaken = true;
        // Only the status Collected counts as success; no response, no Data or another status
        // gives false.
        _isTaken = await new VaultCollectRequest().RequestAsync() is { Data.status: Vault.VaultStatus.Collected };
        // After a failure this makes up for a change that was ignored during the wait. After a
        // success it does nothing, and the scene stays for Open.
        if (this.IsAlive()) CloseInTime();
        return _isTaken;
    }

    /// <summary>It opens only when the backend has paid.</summary>
    public void Open()
    {
        collect!.SetActive(false);
        vaultImage!.Address = _openVault;
        vaultImage.Flash(1.5, 2);
        _ = Jukebox.PlayOneShot("clubs/sounds/vault_open");
        party!.SetActive(App.Instance.Purse.IsTreasure(_share));
        chips?.MakeItRain();
        this.DelayAction(CloseScene, 2 * TimeToShine);
    }
}

/// <summary>Sells the keys that are missing.</summary>
public sealed class BuyMissingKeysScene : SceneController
{
    public LocalizedText? keysMissing, buyButtonText;
    public SceneObject? keyFieldHolder;
    public KeyField? keyFieldPrefab;

    private static Vault? Vault => Feature.Instance.Challenge?.vault;

    public override void Initialize(SceneParameter parameter)
    {
        if (Vault is not { MissingKeys: > 0 } vault)
        {
            CloseScene();
            return;
        }
        // One missing key asks for the slug ending in "key", three for the one ending in "keys".
        keysMissing!.TranslationSlug = "clubs.popup_challenge_question_open_missing_key" + (vault.MissingKeys > 1 ? "s" : "");
        keysMissing.SetReplacements("amount", $"{vault.MissingKeys}", "", "");
        for (int i = 0; i < vault.MissingKeys; i++) keyFieldPrefab!.Copy(keyFieldHolder).State = KeyField.FieldState.Achieved;
        buyButtonText!.Prefix = $"{vault.unlockJokerPrice}{TextIcons.JokerBig} ";
        Feature.Instance.KeepInformed(this, clubs =>
        {
            if (clubs.Challenge is not { IsVaultOpen: true }) CloseScene();
        });
    }

    public async Task<bool> BuyKeys()
    {
        // Returns true without a request if the vault is gone or TryJokerBailout returns true, so
        // true does not prove that keys were bought.
        if (Vault is not { } vault || App.Instance.Data.User.TryJokerBailout(vault.unlockJokerPrice, static () => { })) return true;
        // Any status but Locked counts as bought, while a response without Data does not.
        bool isBought = await new VaultUnlockRequest(vault.unlockJokerPrice).RequestAsync() is { Data.status: not Vault.VaultStatus.Locked };
        if (isBought && this.IsAlive()) CloseScene();
        return isBought;
    }
}

/// <summary>The club's jackpot has fallen, and the player gets his share.</summary>
public sealed class JackpotWinScene : SceneController
{
    private const double TimeToCount = 2, TimeToLand = 2.8;

    public LocalizedText? headline;
    public SkinableText? winningShare;
    public SceneObject? collect, party;
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter)
    {
        var clubs = Feature.Instance;
        if (clubs.ClubJackpot?.openWin is not { } win)
        {
            CloseScene();
            return;
        }
        // Takes the first reward of type "chips" in any casing; without one the share is 0.
        long share = Array.Find(win.rewards, reward => "chips".Equals(reward.Type, StringComparison.OrdinalIgnoreCase))?.ToReward().Amount ?? 0;
        party!.SetActive(App.Instance.Purse.IsTreasure(share));
        // The count goes on for two seconds and may outlast the scene, so each step checks that it
        // is still there.
        TavoUtils.NumberStreamEffect(0, share, TimeToCount, number =>
        {
            if (this.IsAlive()) winningShare!.Value = number.ToChipString(true);
        });
        if (win.winner == clubs.Me.userId)
        {
            headline!.TranslationSlug = "clubs.jackpot_win_grand_title";
            return;
        }
        // Stands in until the winner's name has been loaded, and remains if no name is found.
        headline!.SetReplacements("username", Feature.SomeoneString, "", "");
        AvatarDataCache.Load([win.winner], found =>
        {
            if (this.IsAlive() && !IsClosing && found.GetValueOrDefault(win.winner) is { } data)
                headline.SetReplacements("username", (data.Name ?? Feature.SomeoneString).AsTyped(), "", "");
        });
    }

    /// <summary>
    /// Unlike the vault's Collect, this takes any response as success and does not look into it.
    /// </summary>
    public async Task<bool> Collect() => await new CollectJackpotRequest().RequestAsync() != null;

    public void Celebrate()
    {
        collect!.SetActive(false);
        chips?.MakeItRain();
        this.DelayAction(CloseScene, TimeToLand);
    }
}

/// <summary>What the club may know of the player.</summary>
public sealed class ClubSettingsScene : SceneController
{
    public ToggleSlider? showUsername;

    /// <summary>
    /// The switch is on only if AnonymizePayments equals false; true or no choice leaves it off.
    /// </summary>
    public override void Initialize(SceneParameter parameter)
    {
        // Quietly: nothing was chosen yet.
        showUsername!.isOn = Feature.Instance.AnonymizePayments == false;
        showUsername.OnValidate();
    }

    /// <summary>
    /// The setting is the reverse of the switch: showing the name stores false.
    /// </summary>
    public void ShowUsername(bool show) => Feature.Instance.AnonymizePayments = !show;
}
