/*
 * Puts the league ring round the Avatar found above it in the scene. OnStart looks up avatar and
 * label, subscribes to the avatar's data changes and draws once; for the user's own avatar it also
 * has the Feature report through ShowOwn. Both ways end in Show, which settles the division and
 * hands it to LeagueDivisionRing, where 0 hides the ring.
 */
using GroupType = Source.Network.Endpoints.CosmeticItems.AvatarCosmeticData.GroupType;

namespace Source.Features.League.Components;

/// <summary>The ring of a player's division round his picture. Who wears a frame of his own has none.</summary>
public sealed class AvatarLeagueRing : Component
{
    /// <summary>In the league's numbering; the player's own is always fresh.</summary>
    private const int Own = -1;

    public SkinableImage? leagueRing;

    private Avatar? _avatar;
    private LocalizedText? _label;

    public int LeagueDivisionRing
    {
        set
        {
            if (leagueRing == null) return;
            leagueRing.SceneObject.SetActive(value != 0);
            if (value == 0) return;
            // The label has to be looked up before the first Show, since it picks the picture:
            // division 5 gives league/frame5 with a label and league/frame_solo_5 without.
            leagueRing.Address = (_label == null ? "league/frame_solo_" : "league/frame") + value;
            _label?.TranslationSlug = $"league.division_{value}";
        }
    }

    protected override void OnStart()
    {
        _avatar = SceneObject.GetComponentInParent<Avatar>(includeInactive: true);
        _label = leagueRing?.SceneObject.GetComponentInChildren<LocalizedText>(includeInactive: true);
        if (_avatar == null) return;
        _avatar.AvatarDataChanged += Show;
        if (_avatar.IsUserAvatar && Feature.Instance is { } league) league.KeepInformed(this, ShowOwn);
        Show(_avatar.CurrentAvatarData);
    }

    private void ShowOwn(Feature league) => Show(_avatar!.CurrentAvatarData);

    private void Show(Avatar.AvatarData? data)
    {
        int division = data?.League?.Division ?? 0;
        if (division == Own) division = Feature.Instance?.Division ?? 0;
        bool hasFrame = _avatar!.AvatarCosmetics?.Any(item => item.Group == GroupType.Frame) == true;
        // Outside 1 to 11 no ring is drawn, so 0, 12 and missing league data end alike.
        LeagueDivisionRing = hasFrame || division is < 1 or > 11 ? 0 : division;
    }

    protected override void OnDestroy()
    {
        _avatar?.AvatarDataChanged -= Show;
    }
}
