/*
 * Fills one ranking row from a RankingUser. The setters turn raw values into text and skip parts
 * that are not wired up; Show runs through them and gives the avatar its data in one call. Bonus
 * is not part of Show: DivisionPanel sets it afterwards, since the amount depends on the division.
 */
using Source.Features.League.Network;
using Source.Network.Endpoints.CosmeticItems;

namespace Source.Features.League.Components;

/// <summary>One line of the ranking.</summary>
public sealed class LeagueUser : Component
{
    public SkinableText? rank, name, level, bonus, leaguePoints;
    public Avatar? avatar;

    /// <summary>Lies over the line of the player himself.</summary>
    public SceneObject? own;

    public int Rank { set => rank?.Value = value.ToString(); }
    public string? AvatarImage { set => avatar?.AvatarImageUrl = value; }
    public AvatarCosmeticData[] AvatarCosmetics { set => avatar?.AvatarCosmetics = value; }
    public string UserName { set => name?.Value = value.AsTyped(); }
    public int Level { set => level?.Value = App.Instance.Localization.GetTranslatedText("teasers.level", new Core.L10n.TextReplacement("level", value.ToChipString())); }
    /// <summary>
    /// Expects the bare score; the shortening and the points icon are added here.
    /// </summary>
    public int LeaguePoints { set => leaguePoints?.Value = $"{value.ToChipString()} {TextIcons.LeaguePoints}"; }

    /// <summary>Chips that wait at the season's end.</summary>
    public long Bonus { set => bonus?.Value = value > 0 ? "+" + value.ToNarrowChipString(withChipIcon: true) : ""; }

    /// <summary>
    /// Name may be null in the response: the avatar gets it as it is, the text field an empty
    /// string.
    /// </summary>
    public void Show(RankingUser user, bool isPlayer)
    {
        Rank = user.Rank;
        avatar?.SetFromAvatarData(new Avatar.AvatarData
        {
            Id = user.UserId, Name = user.Name, AvatarUrl = user.AvatarUrl, Cosmetics = user.Cosmetics, League = user.League ?? new(),
        });
        (UserName, Level, LeaguePoints) = (user.Name ?? "", user.Level, user.Score);
        own?.SetActive(isPlayer);
    }
}
