/*
 * Shows one rank of a race with avatar, name and finish. Setting UserData calls Display, which
 * fills the row or clears it for null. ToggleDisplay switches between date and time: it fades the
 * text out, and DisplayFinishDate then changes and fades it in.
 */
using Source.Features.Symbols.Network.Response;
using Source.Features.Symbols.Scenes.SubViews;

namespace Source.Features.Symbols.Components;

/// <summary>One place of a race, and when its player filled the book. A tap turns the date into the time of day.</summary>
public sealed class RaceUser : Component
{
    private const string Nobody = "–";
    private const double FadeTime = 0.2;

    public SkinableImage? background;
    public Avatar? avatar;
    public SkinableText? rank, userName, finish;

    private GetResponse.RankingUser? _userData;
    private bool _showsTime;

    public RaceOverview.Division Division
    {
        get;
        set
        {
            // The lower-case name of the division completes the picture's address, so renaming an
            // enum value needs a picture to match.
            field = value;
            background.Picture("symbols/ranking/ranking-bg-" + value.ToString().ToLowerInvariant());
        }
    }

    public GetResponse.RankingUser? UserData
    {
        get => _userData;
        set
        {
            _userData = value;
            Display();
        }
    }

    public void Display()
    {
        if (_userData == null)
        {
            Clear();
            return;
        }
        avatar?.SceneObject.SetActive(true);
        rank?.Value = _userData.Rank.ToString();
        // A row that gets another player starts with the date again.
        _showsTime = false;
        DisplayFinishDate();
        userName?.Value = _userData.AvatarData?.Name?.AsTyped() ?? Nobody;
        // Without avatar data the picture is reset, so that the former player's does not stay.
        if (_userData.AvatarData is { } data) avatar?.SetFromAvatarData(data);
        else avatar?.Reset();
    }

    public void ToggleDisplay()
    {
        if (_userData == null) return;
        _showsTime = !_showsTime;
        // The text changes when the fade has ended, so the switch itself is not seen.
        finish?.FadeTo(0, FadeTime).OnComplete(DisplayFinishDate);
    }

    public void Clear()
    {
        avatar?.SceneObject.SetActive(false);
        rank?.Value = Nobody;
        userName?.Value = Nobody;
        finish?.Value = Nobody;
    }

    public void DisplayFinishDate()
    {
        // The player may have been removed during the fade; the dash set by Clear then stays.
        if (_userData == null) return;
        // Collected counts milliseconds and is converted before it becomes a date.
        var time = UnixTime.ToDateTime(UnixTime.FromMilliseconds(_userData.Collected));
        finish?.Value = _showsTime ? time.TimeFormatted() : time.DateFormatted();
        finish?.FadeTo(1, FadeTime);
    }
}
