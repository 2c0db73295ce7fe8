/*
 * Fills the lines of the board and the prize blocks, and animates a change of place. Listing
 * copies a row and hands it an Entry through SetEntry; when the player's rank has changed, it
 * moves the old row under the TransitionAnimation and calls UpdateUser on it. Running tweens are
 * kept in fields, so that a restart or the end of the object can kill them.
 */
using Source.Events.OrvantaLeague.Network;

namespace Source.Events.OrvantaLeague.Components;

/// <summary>A player's line on the board.</summary>
public sealed class ListUserEntry : Component
{
    private const double CountTime = 2;

    public Avatar? avatar;
    public SkinableText? userName, score, rank;

    private Tween? _counting;

    /// <summary>
    /// The rank last set, not the number on screen, which may still be counting. Listing compares
    /// it with the new board to notice a change.
    /// </summary>
    public int Rank { get; private set; }

    public void SetEntry(Entry entry)
    {
        // Needs an entry of type User; a goal's entry carries no user and would fail on the next
        // line.
        var user = entry.User!;
        score?.Value = user.AmountText ?? "";
        if (user.AvatarData is { } look) avatar?.SetFromAvatarData(look);
        userName?.Value = (user.AvatarData?.Name ?? Event.SomeoneString).AsTyped();
        ShowRank(user.Rank);
        Rank = user.Rank;
    }

    /// <summary>Counts to the new rank.</summary>
    public void UpdateUser(User user)
    {
        _counting?.Kill();
        // Has to come before Rank is overwritten: going from 12 to 9, it counts from 12, while
        // Rank is 9 at once.
        _counting = TavoUtils.NumberStreamEffect(Rank, user.Rank, CountTime, ShowRank);
        score?.Value = user.AmountText ?? "";
        Rank = user.Rank;
    }

    private void ShowRank(long value) => rank?.Value = value + ".";

    protected override void OnDestroy() => _counting?.Kill();
}

/// <summary>A goal's line: how far the player is, and what waits there.</summary>
public sealed class GoalEntry : Component
{
    public ProgressBar? progress;
    public SkinableText? rewardAmount, barAmount;

    /// <summary>Only on goals that have been paid.</summary>
    public SceneObject? done;

    public void SetEntry(Entry entry)
    {
        var goal = entry.Goal!;
        barAmount?.Value = goal.Goal.AmountText ?? "";
        progress?.Progress = goal.Progress.ToFloatPercent();
        // A goal without chips and one with an empty text both show "0".
        rewardAmount?.Value = goal.Rewards.FindChips()?.AmountText is { Length: > 0 } amount ? amount : "0";
        done?.SetActive(goal.State == BookingGoal.Finished);
    }
}

/// <summary>A current runs over the board when the player gets another place.</summary>
public sealed class TransitionAnimation : Component
{
    private const float Start = 300, Ahead = 200;
    private const double FadeTime = 0.5;

    public CanvasGroup? up;

    private Tween? _moving, _fading;

    public void AnimateUp(double duration) => Animate(duration, 1, Start, up!.Box.Size.Y - Ahead);

    /// <summary>
    /// Mirrored by the -1: at a height of 1000 it moves from 0 to -800, where AnimateUp goes from
    /// 300 to 800.
    /// </summary>
    public void AnimateDown(double duration) => Animate(duration, -1, 0, Ahead - up!.Box.Size.Y);

    private void Animate(double duration, int way, float from, float to)
    {
        _moving?.Kill();
        _fading?.Kill();
        SceneObject.SetActive(true);
        up!.SceneObject.SetActive(true);
        up.Transform.LocalScale = new(1, way, 1);
        up.Box.SetAnchorPosY(from);
        up.Alpha = 1;
        _moving = up.Box.MoveYTo(to, duration).SetEase(Ease.Linear).OnComplete(() => up.SceneObject.SetActive(false));
        // Ends together with the movement: of 2 seconds it waits 1.5 and fades for 0.5. A duration
        // below FadeTime would make the delay negative.
        _fading = up.FadeTo(0, FadeTime).SetDelay(duration - FadeTime);
    }

    protected override void OnDestroy()
    {
        _moving?.Kill();
        _fading?.Kill();
    }
}

/// <summary>What one or several places win.</summary>
public sealed class RewardBlock : Component
{
    public RewardItem? rewardItem;
    public SkinableText? amountLabel;
    public SkinableImage? placeHeader;

    public void Set(PlaceReward place)
    {
        // Without league points only the icon is left, and Trim takes away the space before it.
        amountLabel?.Value = $"{place.Rewards.Find(leaguePoints: true)?.ToReward().AmountText} {TextIcons.LeaguePoints}".Trim();
        rewardItem?.Reward = place.Rewards.Find(leaguePoints: false)?.ToReward();
    }
}
