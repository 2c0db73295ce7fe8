using System.Numerics;
using Source.Features.League.Network;

namespace Source.Features.League.Components;

/// <summary>
/// A division's camp on the way up. All camps share the panel with ranking and rewards; it belongs to the active one, so what
/// is set before is kept until then.
/// </summary>
public sealed class DivisionListEntry : Component
{
    public SkinableImage? divisionIcon;
    public LocalizedText? divisionName;

    /// <summary>What marks the camp as the player's own.</summary>
    public SceneObject? divisionFrame;

    private static readonly Vector3 OwnSize = new(1.4f, 1.4f, 1);

    private int _divisionId;

    public DivisionPanel? Panel { get; set; }

    public int DivisionId
    {
        get => _divisionId;
        set
        {
            _divisionId = value;
            divisionIcon?.Address = $"league/icons/division_{value}";
            divisionName?.TranslationSlug = $"league.division_{value}";
        }
    }

    /// <summary>Chips for rising out of this division, and for staying in it.</summary>
    public long PromotionAmount { get; set; }
    public long MaintainingAmount { get; set; }

    public bool DivisionActive
    {
        set
        {
            divisionFrame?.SetActive(value);
            Transform.LocalScale = value ? OwnSize : Vector3.One;
            if (!value) return;
            // In front of its neighbours.
            SceneObject.SiblingIndex = int.MaxValue;
            Panel?.ShowDivision(DivisionId, PromotionAmount, MaintainingAmount);
        }
    }

    public int? PromotionAtRank { set => Panel?.ShowPromotion(value); }
    public int? ScoreNeededForPromotion { set => Panel?.ShowScore(value); }
    public int? RelegationAtRank { set => Panel?.ShowRelegation(value); }

    /// <summary>The line of the player himself, if he is there.</summary>
    public Box? ShowRanking(IEnumerable<RankingUser> users) => Panel?.ShowRanking(users);
}
