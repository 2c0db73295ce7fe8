/*
 * Shows one race at a time, Gold at first, with its users in rows and the player's own place, and
 * lets the player step round the divisions. A new RankData or a new division leads to Display,
 * which redraws everything from the stored state. RankData also has the avatars for all three
 * races loaded together and draws again once they are there, so a change of division starts no
 * loading of its own.
 */
using Source.Core.L10n;
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Network.Response;

namespace Source.Features.Symbols.Scenes.SubViews;

/// <summary>Who filled the book first: one race for each size of bets.</summary>
public sealed class RaceOverview : Component
{
    public RaceUser[] raceUsers = [];
    public RaceUser? playerUser;

    /// <summary>Seen in the player's own race once he has filled the book, and until then.</summary>
    public SceneObject? playerRow, notYet;
    public SkinableImage? crown;
    public SkinableText? raceTitle;
    public LocalizedText? minBet, qualifyInfo;

    private Division _divisionToDisplay = Division.Gold;
    private GetResponse.RaceRanks? _rankData;

    public enum Division { Bronze, Silver, Gold }

    /// <summary>In the order of the divisions.</summary>
    private GetResponse.Division?[] Races => [_rankData?.Bronze, _rankData?.Silver, _rankData?.Gold];

    public GetResponse.RaceRanks? RankData
    {
        get => _rankData;
        set
        {
            _rankData = value;
            FillAvatarDataAndDisplay();
        }
    }

    public Division DivisionToDisplay
    {
        get => _divisionToDisplay;
        set
        {
            _divisionToDisplay = value;
            Display();
        }
    }

    /// <summary>
    /// The remainder closes the circle: from Gold, 2 + 1 = 3 gives 0, which is Bronze. Going back
    /// adds 2 instead of taking 1 off, because Bronze would give -1 otherwise, while 0 + 2 gives
    /// Gold.
    /// </summary>
    public void NextDivision() => DivisionToDisplay = (Division)(((int)_divisionToDisplay + 1) % 3);
    public void PreviousDivision() => DivisionToDisplay = (Division)(((int)_divisionToDisplay + 2) % 3);

    public void FillAvatarDataAndDisplay()
    {
        Display();
        var ranks = _rankData;
        GetResponse.RankingUser[] all = [.. Races.SelectMany(race => race?.All ?? [])];
        AvatarDataCache.Load([App.Instance.UserId, .. all.Select(user => user.UserId)], _ =>
        {
            // Another book may lie open by now.
            if (!this.IsAlive() || _rankData != ranks) return;
            foreach (var user in all)
                if (AvatarDataCache.TryGet(user.UserId, out var data) && data != null) user.AvatarData = data;
            Display();
        });
    }

    public void Display()
    {
        var name = _divisionToDisplay.ToString();
        raceTitle?.SetSlug("symbols.ranking_division_" + name.ToLowerInvariant());
        raceTitle?.ColorAddress = Look.RaceColor(_divisionToDisplay);
        crown.Picture("symbols/ranking/crown-" + name.ToLowerInvariant());
        var bet = (Feature.Instance.Configuration?.RaceToMinBet.GetValueOrDefault(name) ?? 0).ToNarrowChipString();
        minBet?.SetReplacements("amount", bet, "", "");
        // Takes the division's name from raceTitle, so the slug must have been set before this.
        qualifyInfo?.SetReplacements("division", raceTitle?.Value, "betsize", bet);
        var race = Races[(int)_divisionToDisplay];
        foreach (var (i, row) in raceUsers.Index())
        {
            row.Division = _divisionToDisplay;
            // A race with fewer users than there are rows, or no race at all, gives null here,
            // which replaces what an earlier division left in the row.
            row.UserData = race?.All?.ElementAtOrDefault(i);
        }
        if (playerUser == null) return;
        playerUser.Division = _divisionToDisplay;
        var own = race is { IsCurrentUserCluster: true } ? race.User : null;
        if (own != null && AvatarDataCache.TryGet(App.Instance.UserId, out var data) && data != null) own.AvatarData = data;
        playerUser.UserData = own;
        playerRow?.SetActive(own != null);
        // Keeps notYet hidden when the player races in another division than the one shown: with
        // his race in Silver and Gold on display, own is null but racesElsewhere is true.
        bool racesElsewhere = race is not { IsCurrentUserCluster: true } && Races.Any(other => other is { IsCurrentUserCluster: true });
        notYet?.SetActive(own == null && !racesElsewhere);
    }
}
