/*
 * Shows one person of the club's list and sends what the leader decides about him. Setting Member
 * or ViewMode runs UpdateAppearance, which draws everything from the member's data. Name and
 * avatar are also refreshed alone, when AvatarDataCache reports his ID. The buttons send requests
 * but don't change the card themselves; it is drawn anew when Member is set again, as ClubOverview
 * does on an update.
 */
using Source.Features.Clubs.Network.Request;
using Source.Features.Clubs.Scenes;

namespace Source.Features.Clubs.Components;

/// <summary>A member, or somebody who wants to become one. Its buttons are for the leader.</summary>
public sealed class MemberCard : Component
{
    public enum MemberViewMode { Display, Manage }

    private const float Faint = 0.3f;

    public Avatar? avatar;
    public CanvasGroup? canvasGroup;
    public SkinableText? username, betSize;
    public SceneObject? highestBetsize;
    public LocalizedText? onlineStatus;
    public SkinableImage? onlineLamp;
    public RemoteImage? slotIcon;
    public SceneObject? clubLeader, bestContributor;

    /// <summary>The player finds himself by it.</summary>
    public SceneObject? own;
    public SceneObject? displayView, manageView, newMemberView;
    public MemberViewMode viewMode;
    public bool shortBetSize;

    private Member? _member;
    private bool _isBusy;

    public Member? Member
    {
        get => _member;
        set
        {
            _member = value;
            UpdateAppearance();
        }
    }

    public MemberViewMode ViewMode
    {
        get => viewMode;
        set
        {
            viewMode = value;
            UpdateAppearance();
        }
    }

    /// <summary>
    /// Subscribed from creation to destruction and not just while enabled, so a hidden card keeps
    /// its name up to date. The event is static and would hold on to a destroyed card without the
    /// removal below.
    /// </summary>
    protected override void OnCreate() => AvatarDataCache.AvatarDataChanged += OnPlayersChanged;
    protected override void OnDestroy() => AvatarDataCache.AvatarDataChanged -= OnPlayersChanged;

    private void OnPlayersChanged(string[] ids)
    {
        if (Member != null && ids.Contains(Member.userId)) ShowName(Member);
    }

    /// <summary>The avatar waits for its picture by itself; until then nobody else's name stands there.</summary>
    private void ShowName(Member member)
    {
        // Asks for the player just when the avatar shows somebody else, so drawing the same member
        // again doesn't start it over.
        if (avatar?.CurrentAvatarData?.Id != member.userId) avatar?.ShowPlayer(member.userId);
        username?.Value = (member.AvatarData?.Name ?? "").AsTyped();
    }

    public void UpdateAppearance()
    {
        // With no member nothing is drawn and the last look stays. This lets ClubOverview set
        // ViewMode on a fresh card before it has a Member.
        if (Member is not { } member) return;
        ShowName(member);
        canvasGroup?.Alpha = member.status == Member.UserStatus.Confirmed ? 1 : Faint;
        var state = member.OnlineState;
        // Somebody offline with a known time gets "clubs.last_online" and the time since then as
        // suffix. Without that time he gets the text of his state, and the suffix is emptied so
        // that none is left from before.
        bool wasHere = state == Member.OnlineStatus.Offline && member.LastActiveSet;
        onlineStatus?.TranslationSlug = wasHere ? "clubs.last_online" : "clubs." + state.ToLowerString();
        onlineStatus?.Suffix = wasHere ? " " + (App.Instance.Data.ServerTime - member.LastActive).Readable(true, true, true, 1).Trim() : "";
        onlineLamp?.Address = "clubs/icons/" + state.ToLowerString();
        _ = slotIcon?.LoadUrl(member.LastGame?.RoundThumbnailUrl ?? "");
        slotIcon?.SceneObject.SetActive(member.LastGame != null);
        clubLeader?.SetActive(member.role == Member.UserRole.Leader);
        bestContributor?.SetActive(member.IsBestContributor);
        own?.SetActive(member.userId == App.Instance.Data.User.Id);
        highestBetsize?.SetActive(member.LastMaxBet != null);
        // A missing bet is written as 0, while highestBetsize is switched off for it.
        betSize?.Value = shortBetSize ? (member.LastMaxBet ?? 0).ToNarrowChipString() : (member.LastMaxBet ?? 0).ToChipString();
        // Exactly one of the three views is on. In Manage mode a requested member gets
        // newMemberView and a confirmed one with the plain role gets manageView. The rest keep
        // displayView, among them the leader, so he finds no buttons on his own card.
        bool isManaged = ViewMode == MemberViewMode.Manage, isNew = isManaged && member.status == Member.UserStatus.Requested;
        bool canChange = isManaged && member is { status: Member.UserStatus.Confirmed, role: Member.UserRole.Member };
        newMemberView?.SetActive(isNew);
        manageView?.SetActive(canChange);
        displayView?.SetActive(!isNew && !canChange);
    }

    // ---- what the leader does with the one whose name he sees

    public void AcceptJoinRequest() => Decide(member => new MemberConfirmRequest(member.userId));
    public void RejectJoinRequest() => Decide(member => new MemberRefuseRequest(member.userId));

    private async void Decide(Func<Member, ClubsRequest<Network.Response.MemberResponse>> request)
    {
        // One flag serves both answers, so accepting and rejecting can't both be under way from
        // this card.
        if (_isBusy || Member == null) return;
        _isBusy = true;
        await request(Member).RequestAsync();
        _isBusy = false;
    }

    public void MakeClubLeader()
    {
        // The member is taken before the popup opens. The request then concerns the one named
        // there, even if the card shows another by the time it is confirmed.
        if (Member is { } member) Feature.ShowPopup(PopupLayouts.MakeClubLeader(member, () => new TransferLeaderRequest(member.userId).Request()));
    }

    public void KickMember()
    {
        // Sends the same request as turning down somebody who wants to join.
        if (Member is { } member) Feature.ShowPopup(PopupLayouts.KickMember(member, () => new MemberRefuseRequest(member.userId).Request()));
    }
}
