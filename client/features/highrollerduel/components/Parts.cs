/*
 * Holds the small parts that surround a duel: avatars, timer, result, intro, header and the
 * lounge's button to it. They don't call each other; RaceTrack drives avatars, timer and result,
 * while the button keeps itself up to date. Several may be told the same thing over and over, so
 * they remember their last state and ignore repeats. Their Clear methods undo that memory or hide
 * what was shown.
 */
using Source.Events.Competition2Shared;

namespace Source.Events.HighrollerDuel.Components;

/// <summary>One of the two, below his tower.</summary>
public sealed class PlayerAvatar : Component
{
    public Avatar? avatar;
    public SkinableText? username;
    public SkinableImage? background, rank;

    /// <summary>
    /// No place is -1, so the first UpdateAppearance after Initialize or Clear sets the images.
    /// </summary>
    private int _previousRank = -1;

    public Avatar.AvatarData? AvatarData { get; private set; }

    public void Initialize(Player player)
    {
        _previousRank = -1;
        // Looks that are not known yet are asked for, and may arrive later or not at all. Show
        // also stores them in the player, where the result scenes look for them.
        if (player.Avatar is { } known) Show(known);
        else Event.Instance.GetAvatar(player.UserId, Show);

        void Show(Avatar.AvatarData look)
        {
            AvatarData = player.Avatar = look;
            avatar!.SetFromAvatarData(look);
            username!.Value = (look.Name ?? "").AsTyped();
        }
    }

    public void UpdateAppearance(int playerRank)
    {
        // RaceTrack calls this each frame, so the addresses are set only when the place changes.
        if (playerRank == _previousRank) return;
        _previousRank = playerRank;
        background!.Address = $"highrollerduel/Images/duels/uf_duell_player{playerRank}_avatar";
        rank!.Address = $"highrollerduel/Images/duels/rank_{playerRank}";
    }

    public void Clear() => _previousRank = -1;
}

/// <summary>How long the duel still takes.</summary>
public sealed class GameTimer : Component
{
    public SceneObject? icon;
    public SkinableText? remainingTime;

    private DateTime _expireDate;
    private bool _isPlaying;

    /// <summary>
    /// Stops at zero, so an end that has passed never gives a negative time.
    /// </summary>
    private TimeSpan Remaining => _expireDate - App.Instance.Data.ServerTime is var left && left > TimeSpan.Zero ? left : TimeSpan.Zero;

    /// <summary>
    /// Minutes is the minute part of the time left: 45 seconds give 0, and 75 seconds give 1, which
    /// is the case for the next property. At zero this stays true until Stop or Clear.
    /// </summary>
    public bool IsTimeLessLessThanOneMin => _isPlaying && Remaining.Minutes == 0;
    public bool IsTimeLessLessThanTwoMin => _isPlaying && Remaining.Minutes == 1;

    public bool Visibility
    {
        set
        {
            icon!.SetActive(value);
            remainingTime!.SceneObject.SetActive(value);
            GetComponent<Image>()?.Enabled = value;
        }
    }

    public void Play(DateTime expireTime)
    {
        // Every message of a duel tells its end again.
        if (_isPlaying && expireTime == _expireDate) return;
        (_expireDate, _isPlaying) = (expireTime, true);
        // Reads Remaining anew at each tick, so the end has to be stored before the first one,
        // which comes at once.
        this.DelayActionWithId("time", () => remainingTime!.Value = Remaining.Formatted(true, true), 1, loops: -1, instant: true);
    }

    /// <summary>
    /// With _isPlaying off both minute checks turn false, so RaceTrack puts out the lights and
    /// hides the timer in its next frame.
    /// </summary>
    public void Stop()
    {
        this.ClearAllDelayedActions();
        _isPlaying = false;
        remainingTime!.Value = "00:00";
    }

    public void Clear()
    {
        this.ClearAllDelayedActions();
        _isPlaying = false;
        Visibility = false;
    }
}

/// <summary>The place in which the player ends.</summary>
public sealed class GameResult : Component
{
    public const string RankAddress = "highrollerduel/Images/win_duels/vrk_rank";

    public SkinableImage? rank;

    public void PlayAnimations(int playerRank)
    {
        rank!.Address = RankAddress + playerRank;
        SceneObject.SetActive(true);
        SceneObject.PlayChildrenAnimations();
    }

    public void Clear() => SceneObject.SetActive(false);
}

/// <summary>Introduces the two to each other before they begin.</summary>
public sealed class GameIntro : Component
{
    private const double FadeTime = 1;

    public Avatar? userAvatar, opponentAvatar;
    public ImageFX? versus;
    public CanvasGroup? content;

    /// <summary>Seconds until it fades.</summary>
    public float inScreenDuration = 1.5f;

    private bool _isPlaying;

    /// <summary>
    /// A call during a running intro is ignored. By default it stands for 1.5 seconds and fades for
    /// 1, so after 2.5 seconds Clear makes it ready for another.
    /// </summary>
    public void ShowIntro(Avatar.AvatarData userData, Avatar.AvatarData opponentData)
    {
        if (_isPlaying) return;
        _isPlaying = true;
        content!.Alpha = 1;
        content.SceneObject.SetActive(true);
        userAvatar!.SetFromAvatarData(userData);
        opponentAvatar!.SetFromAvatarData(opponentData);
        foreach (var part in (Component?[])[userAvatar, opponentAvatar, versus]) part!.SceneObject.PlayChildrenAnimations();
        versus!.Play();
        content.FadeTo(0, FadeTime).SetDelay(inScreenDuration).OnComplete(Clear);
    }

    public void Clear()
    {
        // Ends a fade still waiting or running, which would otherwise go on changing the alpha of
        // an intro that was cut short.
        Tween.KillAll(content!);
        _isPlaying = false;
        content!.Alpha = 0;
        content.SceneObject.SetActive(false);
    }
}

/// <summary>What the winner gets, and the way to the rules.</summary>
public sealed class TeaserHeader : Component
{
    public SceneObject? bonusHolder;
    public SkinableText? victoryBonusTxt;

    public void SetBonusAmount(long amount)
    {
        bonusHolder!.SetActive(true);
        victoryBonusTxt!.Value = amount.ToChipString();
    }

    public void Clear() => bonusHolder!.SetActive(false);

    /// <summary>
    /// True makes the info scene offer its OK button instead of the one that starts a game.
    /// </summary>
    public void OnTapInfo() => Event.Instance.OpenInfoScene(true);
}

/// <summary>Leads from the lounge to the duel, or counts down to it.</summary>
public sealed class HighrollerLobbyButton : Component
{
    /// <summary>Says that it is open.</summary>
    public SceneObject? title;
    public SkinableText? timeRemainingTxt;

    /// <summary>
    /// Checks again each second, so the button changes by itself when the duels open or close.
    /// OnDisable ends the loop, and enabling starts it with an immediate check.
    /// </summary>
    protected override void OnEnable() => this.DelayAction(() =>
    {
        bool isOpen = Event.Instance.IsActive;
        title!.SetActive(isOpen);
        timeRemainingTxt!.SceneObject.SetActive(!isOpen);
        timeRemainingTxt.Value = isOpen ? "" : Event.Instance.TimeUntilStart;
    }, 1, loops: -1, instant: true);

    protected override void OnDisable() => this.ClearAllDelayedActions();
}
