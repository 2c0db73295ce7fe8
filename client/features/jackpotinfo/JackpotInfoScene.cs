/*
 * Loads a game's jackpot winners and shows the first of them in a summary, with the whole list
 * below it. Initialize needs a game in the scene parameter and then calls Load, which hands the
 * answer, or null after a failure, to Show. Show picks between list, empty notice and failure
 * notice, and fills one row per winner. The expand button only moves what is already laid out.
 */
using Source.Network.Endpoints.Jackpot;

namespace Source.Features.JackpotInfo;

/// <summary>Who has won a game's jackpot lately: the last one, and on request all of them.</summary>
public sealed class JackpotInfoScene : SceneController
{
    private const float Expanded = -8, Collapsed = -287.1f, SummaryAbove = -102, SummaryInMiddle = -212;
    private const double MoveTime = 0.5;

    public SceneObject? loadingIndicator, jokerBackground, jackpotBackground, winnerList, noWinnerLabel, showMoreButton, failed;

    /// <summary>Gets a row for each winner.</summary>
    public SceneObject? rows;

    /// <summary>Rises with the list.</summary>
    public Box? winnerContent;

    /// <summary>Stands in the middle of the stage, and makes room when the list rises.</summary>
    public Box? summary;
    public WinnerRowComponent? lastWinner, winnerRow;
    public RemoteImage? gameIcon;
    public SkinableText? gameName;

    /// <summary>
    /// Where the list is or is heading; it flips as soon as a move begins, not when it ends.
    /// </summary>
    private bool _isExpanded;
    private Game? _game;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs("game", out _game))
        {
            CloseScene();
            return;
        }
        jokerBackground?.SetActive(_game.HasJokerJackpot);
        jackpotBackground?.SetActive(!_game.HasJokerJackpot);
        // Stays hidden until SetScore gets a winner, so no unfilled row shows while loading, after
        // a failure or when nobody has won.
        lastWinner?.SceneObject.SetActive(false);
        _ = gameIcon?.LoadUrl(_game.RoundThumbnailUrl);
        gameName?.Value = _game.Name;
        Load();
    }

    public void Load()
    {
        loadingIndicator?.SetActive(true);
        foreach (var part in new[] { showMoreButton, noWinnerLabel, failed }) part?.SetActive(false);
        new JackpotScoreRequest(_game!.Id).Request(answer => Show(answer.GameSession.Scores), _ => Show(null));
    }

    private void Show(List<JackpotScoreResponse.JackpotWinnerScore>? scores)
    {
        // The answer may come after the scene was closed, and its objects must not be touched
        // then.
        if (!this.IsAlive()) return;
        loadingIndicator?.SetActive(false);
        failed?.SetActive(scores == null);
        // Null (failed) and an empty list (nobody has won) both hide the list; the two notices
        // tell them apart.
        bool isEmpty = scores is not { Count: > 0 };
        winnerList?.SetActive(!isEmpty);
        showMoreButton?.SetActive(!isEmpty);
        noWinnerLabel?.SetActive(scores is { Count: 0 });
        if (isEmpty) return;
        // Relies on the backend's order: whoever comes first is shown as the last winner, and gets
        // a row in the list as well.
        lastWinner?.SetScore(scores![0]);
        foreach (var score in scores!)
        {
            var row = winnerRow!.Copy(rows!);
            row.SceneObject.Name = $"{score.UserName}{score.WinAmount}";
            row.SetScore(score);
        }
    }

    public void OnTapExpandButton()
    {
        // Both moves read the flag before it flips: the first tap takes the list to -8 and the
        // summary to -102, the second brings them back to -287.1 and -212.
        winnerContent!.MoveYTo(_isExpanded ? Collapsed : Expanded, MoveTime).SetEase(_isExpanded ? Ease.OutBack : Ease.OutQuad);
        summary!.MoveYTo(_isExpanded ? SummaryInMiddle : SummaryAbove, MoveTime);
        _isExpanded = !_isExpanded;
    }
}

/// <summary>One winner.</summary>
public sealed class WinnerRowComponent : Component
{
    public Avatar? avatar;
    public SkinableText? userName, winAmount, winDate;

    public void SetScore(JackpotScoreResponse.JackpotWinnerScore? score)
    {
        SceneObject.SetActive(score != null);
        if (score == null) return;
        // A path such as "/dist/a.png" gets the website's address in front; other values are used
        // as they come.
        avatar?.AvatarImageUrl = score.AvatarUrl.StartsWith("/dist", StringComparison.Ordinal) ? App.Instance.Config.WebsiteUrl + score.AvatarUrl : score.AvatarUrl;
        userName?.Value = score.UserName.AsTyped();
        winAmount?.Value = score.WinAmount.ToChipString();
        winDate?.Value = score.WinDate.DateFormatted();
    }
}
