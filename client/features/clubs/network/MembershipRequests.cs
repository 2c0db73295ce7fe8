/*
 * Sends the calls by which a player joins, leaves, creates or edits a club. The constructors add
 * the fields; on success FullClubRequest stores the returned state in Clubs, and the classes here
 * add the popup that tells the player. ClubDataRequest gathers what creating and editing share and
 * leaves the success popup to its subclasses.
 */
using Source.Core.Localization;
using Source.Features.Clubs.Network.Response;
using Source.Features.Clubs.Scenes;

namespace Source.Features.Clubs.Network.Request;

public sealed class JoinClubRequest : FullClubRequest
{
    private const int NoClubFound = 421;

    public JoinClubRequest(Club club) : base(ApiEndpoints.JoinClub) => AddField("clubId", club.clubId);

    /// <summary>Any club.</summary>
    public JoinClubRequest() : base(ApiEndpoints.JoinClub)
    {
        AddField("autoJoin", true);
        // With a minimum of 5, a player of level 4 sends true and one of level 5 sends false.
        AddField("skipAutoCreate", Core.App.Instance.Data.User.Level < Clubs.Config.clubCreateLevelMin);
    }

    protected override void HandleResponse(ClubGetResponse answer)
    {
        // Comes first, because the status tested below is taken from the stored state.
        base.HandleResponse(answer);
        if (Clubs.MyStatus == Member.UserStatus.Requested) Feature.ShowPopup(PopupLayouts.NotificationRequestSent());
        if (Clubs.MyStatus == Member.UserStatus.Confirmed) Feature.ShowPopup(PopupLayouts.NotificationJoined());
    }

    protected internal override void HandleError(RequestError requestError)
    {
        // The one error that gets a popup of its own here.
        if (requestError.ErrorStatusCode == NoClubFound) Feature.ShowPopup(PopupLayouts.NotificationNoClubFound());
    }
}

/// <param name="isDeleted">Nobody is left in the club then.</param>
public sealed class LeaveClubRequest(bool isDeleted) : FullClubRequest(ApiEndpoints.LeaveClub)
{
    protected override void HandleResponse(ClubGetResponse answer)
    {
        base.HandleResponse(answer);
        // The caller decides on the wording through isDeleted; the answer is not asked.
        Feature.ShowPopup(isDeleted ? PopupLayouts.NotificationClubClosed() : PopupLayouts.NotificationClubLeft());
    }
}

/// <summary>Sends what a leader has chosen for his club. When the backend refuses it, the player reads why.</summary>
public abstract class ClubDataRequest : FullClubRequest
{
    protected ClubDataRequest(string path, Club club) : base(path)
    {
        AddField("name", club.name);
        AddField("logo", club.PureLogoSlug);
        AddField("accessRule", club.accessRule.ToString().ToLowerInvariant());
        // Going to a culture and back brings the locale into the long form, however the club has
        // it written.
        AddField("locale", LocalizationManager.CulturalInfoToLocaleLong(LocalizationManager.LocaleLongToCulturalInfo(club.locale)));
        // A minimum of 0 or less is sent as 1.
        AddField("levelMin", Math.Max(1, club.levelMin));
    }

    protected abstract PopupLayouts.PopupData Success { get; }

    protected override void HandleResponse(ClubGetResponse answer)
    {
        Feature.ShowPopup(Success);
        base.HandleResponse(answer);
    }

    protected internal override void HandleError(RequestError requestError) => Feature.ShowPopup(PopupLayouts.NotificationRequestError(requestError));
}

public sealed class CreateClubRequest : ClubDataRequest
{
    public CreateClubRequest(Club club) : base(ApiEndpoints.CreateClub, club)
    {
        // A new club has no old description to remove, so an empty one is left out.
        if (!string.IsNullOrEmpty(club.description)) AddField("description", club.description);
    }

    protected override PopupLayouts.PopupData Success => PopupLayouts.NotificationCreated();
}

public sealed class EditClubRequest : ClubDataRequest
{
    /// <summary>An empty description is sent, too: it takes the old one away.</summary>
    public EditClubRequest(Club club) : base(ApiEndpoints.EditClub, club) => AddField("description", club.description ?? "");

    protected override PopupLayouts.PopupData Success => PopupLayouts.NotificationEdited();
}
