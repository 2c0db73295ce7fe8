namespace Source.Features.Clubs.Components;

/// <summary>The house of the player's club with everybody in it. Its leader can change what he likes.</summary>
public sealed class ClubOverview : Component
{
    public ClubCard? clubMainInfo;
    public SkinableText? memberAmount;
    public MemberCard? memberCardPrefab;

    /// <summary>A window for each place that is free.</summary>
    public SceneObject? freePlace;
    public Box? memberCardHolder;

    /// <summary>What members see, and what the leader sees while he changes something.</summary>
    public SceneObject? overviewPanel, editPanel;
    public SceneObject? jackpotOverview;

    /// <summary>In the order in which they are shown.</summary>
    private readonly List<MemberCard> memberCardInstances = [];
    private readonly List<SceneObject> _freePlaces = [];

    private MemberCard.MemberViewMode _mode;

    protected override void OnEnable()
    {
        Feature.Instance.Updated += Refresh;
        Refresh(Feature.Instance);
    }

    protected override void OnDisable() => Feature.Instance.Updated -= Refresh;

    private void Refresh(Feature clubs)
    {
        if (!clubs.IsUserInClub || clubs.MyClub is not { } club) return;
        if (!clubs.IsUserClubLeader) StopManageClub();
        jackpotOverview?.SetActive(clubs.ClubJackpot != null);
        UpdateMemberCards(clubs.ClubMembers);
        clubMainInfo?.Club = club;
        ShowFreePlaces(club.userTotal - clubs.ClubMembers.Length);
        memberAmount?.Value = $"{club.userCurrent}/{club.userTotal}";
    }

    private void ShowFreePlaces(int count)
    {
        for (; _freePlaces.Count < count; _freePlaces.Add(freePlace!.Copy(memberCardHolder!.SceneObject))) { }
        for (int i = 0; i < _freePlaces.Count; i++) _freePlaces[i].SetActive(i < count);
    }

    /// <summary>Each member keeps his card while others come and go, so nobody presses a button that has just become another's.</summary>
    public void UpdateMemberCards(Member[] members)
    {
        foreach (var card in memberCardInstances.FindAll(card => !Array.Exists(members, member => member.userId == card.Member?.userId)))
        {
            memberCardInstances.Remove(card);
            card.SceneObject.Destroy();
        }
        for (int i = 0; i < members.Length; i++)
        {
            var card = memberCardInstances.Find(card => card.Member!.userId == members[i].userId);
            if (card == null)
            {
                card = memberCardPrefab!.Copy(memberCardHolder!.SceneObject);
                card.ViewMode = _mode;
            }
            else memberCardInstances.Remove(card);
            memberCardInstances.Insert(i, card);
            card.SceneObject.SiblingIndex = i;
            card.Member = members[i];
        }
    }

    public void ManageClub() => SetMode(MemberCard.MemberViewMode.Manage);
    public void StopManageClub() => SetMode(MemberCard.MemberViewMode.Display);

    private void SetMode(MemberCard.MemberViewMode mode)
    {
        if (_mode == mode) return;
        _mode = mode;
        overviewPanel?.SetActive(mode == MemberCard.MemberViewMode.Display);
        editPanel?.SetActive(mode == MemberCard.MemberViewMode.Manage);
        foreach (var card in memberCardInstances) card.ViewMode = mode;
    }
}
