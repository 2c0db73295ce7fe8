/*
 * Stacks the racers' rows by place and keeps their lap and flags up to date. AlignPositions sets
 * or animates the rows' positions, while each entry follows its own racer through RoundChanged,
 * from Initialize until OnDestroy.
 */
using System.Numerics;
using Source.Events.Competition2Shared.Views;

namespace Source.Events.SlotRace.Components.Views;

/// <summary>All racers below each other.</summary>
public sealed class LeaderBoardView : LeaderBoard<Racer, LeaderBoardEntry>
{
    private const double MoveTime = 0.3;

    public SceneObject? container;

    protected override SceneObject HolderOf(Racer racer) => container!;

    protected override void AlignPositions(bool reset)
    {
        // Collected into a list before the next line overwrites LastPlace; compared afterwards, no
        // row would count as moved.
        var moved = Entries.FindAll(entry => reset || entry.LastPlace != entry.Racer.Place);
        foreach (var entry in moved) entry.LastPlace = entry.Racer.Place;
        float below = 0;
        // Each row starts where the ones above it end: with rows 60 high, the first three lie at
        // 0, -60 and -120. Heights are added up for unmoved rows too.
        foreach (var entry in Entries.OrderBy(entry => entry.LastPlace))
        {
            if (reset) entry.Box.AnchoredPosition = new Vector2(0, -below);
            else if (moved.Contains(entry)) entry.Box.MoveTo(new Vector2(0, -below), MoveTime);
            below += entry.Box.Size.Y;
            // Others may have passed him at the backend while here he keeps his place.
            entry.ShowFlags();
        }
    }
}

public sealed class LeaderBoardEntry() : LeaderBoardLine<Racer>("slotrace/game_ui/src_rank")
{
    public SkinableText? rewardCount;
    public LocalizedText? userRound;

    public override void Initialize(Racer racer)
    {
        base.Initialize(racer);
        racer.RoundChanged += ShowRound;
        ShowRound();
    }

    /// <summary>
    /// At the end of the race RoundIndex is 5 and Round therefore 6, which is capped so that the
    /// label stays at 5 of 5.
    /// </summary>
    private void ShowRound() =>
        userRound?.SetReplacements("camount", Math.Min(Racer.Round, Racer.MaxRounds).ToString(), "mamount", Racer.MaxRounds.ToString());

    protected override void ShowPlace()
    {
        base.ShowPlace();
        ShowFlags();
    }

    public void ShowFlags() => rewardCount?.Value = Racer.Player.Reward.ToChipString();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Racer?.RoundChanged -= ShowRound;
    }
}
