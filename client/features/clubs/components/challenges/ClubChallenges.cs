/*
 * Draws the club's challenge: the vault, the progress and a row of places for keys. Refresh runs
 * on enabling and on each update of the clubs feature and takes everything from its Challenge,
 * while a repeating timer rewrites just the time left. PlaceKeys creates the KeyFields and sets
 * their State, and a KeyField switches between its three pictures. The button methods open popups
 * and change nothing here.
 */
using System.Numerics;
using ChallengeStatus = Source.Features.Clubs.ClubChallenge.ChallengeStatus;
using TaskStatus = Source.Features.Clubs.Task.TaskStatus;
using VaultStatus = Source.Features.Clubs.Vault.VaultStatus;

namespace Source.Features.Clubs.Components.Challenges;

/// <summary>A place for a key: to come, found, or lost.</summary>
public sealed class KeyField : Component
{
    public enum FieldState { None, Achieved, Failed }

    public SceneObject? key, fail, preview;

    /// <summary>
    /// Null until the first assignment, so that even a first None passes the comparison in the
    /// setter and sets all three objects. The getter gives None for it.
    /// </summary>
    private FieldState? _state;

    public FieldState State
    {
        get => _state ?? FieldState.None;
        set
        {
            if (_state == value) return;
            _state = value;
            preview!.SetActive(value == FieldState.None);
            key!.SetActive(value == FieldState.Achieved);
            fail!.SetActive(value == FieldState.Failed);
        }
    }
}

/// <summary>The safe in the cellar, and how far the club has come towards its keys.</summary>
public sealed class ClubChallenges : Component
{
    public SkinableText? vaultAmount, timeLeft;
    public SkinableImage? vaultImage;
    public ProgressBar? challengeProgress;
    public SkinableText? progressText;
    public DefaultButton? openButton, buyKeysButton;
    public LocalizedText? keysCollected;

    /// <summary>Lies along the progress bar.</summary>
    public Box? keyFieldsHolder;
    public KeyField? keyFieldPrefab;
    public SceneObject? collectedView;

    private readonly List<KeyField> keyFieldInstances = [];

    protected override void OnEnable()
    {
        Feature.Instance.Updated += Refresh;
        // The challenge is read again at every tick, so the time follows a new one without a
        // restart of the timer.
        this.DelayActionWithId("time", () => ShowTime(Feature.Instance.Challenge), 1, loops: -1, instant: true);
        Refresh(Feature.Instance);
    }

    protected override void OnDisable() => Feature.Instance.Updated -= Refresh;

    private void Refresh(Feature clubs)
    {
        // Without a challenge everything stays as it was last drawn.
        if (clubs.Challenge is not { } challenge) return;
        // An empty vault stands in for a missing one, so the lines below need no null checks. The
        // amount looks at the real one and then shows "0".
        var vault = challenge.vault ?? new Vault();
        bool isCollected = vault.status == VaultStatus.Collected;
        vaultAmount!.Value = challenge.vault == null ? "0" : vault.ChipsReward.ToChipString();
        vaultImage!.Address = isCollected ? challenge.OpenVaultImageAddress : challenge.ClosedVaultImageAddress;
        challengeProgress!.Progress = challenge.ChallengeProgress;
        progressText!.Value = App.Instance.Localization.GetTranslatedText("clubs.challenge_progress_bar_info", FromTo(challenge.taskFinished, challenge.taskTotal));
        keysCollected!.SetReplacements(FromTo(vault.CollectedKeys, vault.TotalKeys));
        PlaceKeys(challenge, vault);
        bool isOver = challenge.IsVaultOpen;
        // This button, the one for buying and collectedView exclude one another: all need
        // IsVaultOpen, but each a different status of the vault. Before that all three are hidden.
        openButton!.SceneObject.SetActive(isOver && vault.status == VaultStatus.Unlocked);
        // The backend sells keys as soon as the work is over, also when all of it was done. Nobody pays for one that waits for him.
        bool hasKeyWaiting = challenge.tasks.Exists(task => task.status == TaskStatus.Collectable && HasKey(task));
        buyKeysButton!.SceneObject.SetActive(isOver && vault.status == VaultStatus.Locked && vault.MissingKeys > 0 && !hasKeyWaiting);
        collectedView!.SetActive(isOver && isCollected);
        ShowTime(challenge);
    }

    private static Core.L10n.TextReplacement FromTo(int from, int to)
    {
        var values = new Core.L10n.TextReplacement("from", $"{from}");
        values.AddOrReplace("to", $"{to}");
        return values;
    }

    private void ShowTime(ClubChallenge? challenge)
    {
        if (challenge == null) return;
        var left = challenge.TimeLeft;
        // A collected vault and a time that has run out both show a dash instead of a countdown.
        timeLeft!.Value = challenge.vault?.status == VaultStatus.Collected || left < TimeSpan.Zero ? "–"
            : left.ToTimeLeftText();
    }

    private static bool HasKey(Task task) => task.Rewards.Exists(reward => reward.Key == "clubsvaultsymbol");

    private void PlaceKeys(ClubChallenge challenge, Vault vault)
    {
        // FindAll keeps the order of the tasks, so the same index means the same task here and in
        // keyFieldInstances.
        var withKey = challenge.tasks.FindAll(HasKey);
        if (keyFieldInstances.Count != withKey.Count)
        {
            foreach (var old in keyFieldInstances) old.SceneObject.Destroy();
            keyFieldInstances.Clear();
            foreach (var task in withKey)
            {
                var field = keyFieldPrefab!.Copy(keyFieldsHolder!.SceneObject);
                // Places a key where the bar stands once its task is done. The second of five
                // tasks gives (1 + 1) / 5 = 0.4, and the last gives 1, the end of the bar. The 1f
                // keeps this from being a division of whole numbers.
                float place = (challenge.tasks.IndexOf(task) + 1f) / challenge.tasks.Count;
                field.Box.AnchorMin = field.Box.AnchorMax = new Vector2(place, 0.5f);
                keyFieldInstances.Add(field);
            }
        }
        // In an expired challenge the count in the vault decides, not the single tasks: with five
        // places and three keys the first three are Achieved and the other two Failed. Otherwise
        // each task speaks for itself, and one that is Collectable still shows None, because its
        // key comes with the reward.
        for (int i = 0; i < withKey.Count; i++)
            keyFieldInstances[i].State = challenge.status == ChallengeStatus.Expired
                ? i < vault.CollectedKeys ? KeyField.FieldState.Achieved : KeyField.FieldState.Failed
                : withKey[i].status switch
                {
                    TaskStatus.Collected => KeyField.FieldState.Achieved,
                    TaskStatus.Expired or TaskStatus.Unauthorized => KeyField.FieldState.Failed,
                    _ => KeyField.FieldState.None,
                };
    }

    public void OpenVault() => App.Instance.Scenes.ShowPopupScene("clubs/scenes/OpenVault");
    public void BuyKeys() => App.Instance.Scenes.ShowPopupScene("clubs/scenes/BuyMissingKeys");
}
