/*
 * Presents the result of a finished season and lets the player take his reward. SetupUI compares
 * the previous division with the current one and chooses texts, colours, icons and music for
 * holding, rising or falling. Without a reward the OK button appears at once; otherwise ShowReward
 * counts up the chips and then brings the collect button. Collect books the reward and reports
 * whether it worked, and its caller decides between Leave and OfferWayOut. Leave ends in GoOn,
 * which opens the ladder or closes the scene.
 */
using System.Numerics;
using Source.Core.L10n;
using Source.Features.League.Network;

namespace Source.Features.League.Scenes;

/// <summary>A season is over: the way from the old division to the new one, and the chips for it.</summary>
public sealed class SeasonFinaleScene : SceneController
{
    /// <summary>
    /// In seconds. BeforeButton runs from the start of the count, not from its end, so the collect
    /// button comes about 3 seconds after SetupUI, just as the count is done.
    /// </summary>
    private const double BeforeCount = 1, CountTime = 2, BeforeButton = 2;

    /// <summary>By so many degrees the arrows point up or down.</summary>
    private const float Slope = 14;

    public LocalizedText? headline, description, result;
    public string maintainMat = "", promotionMat = "", relegationMat = "";
    public SkinableImage? previousDivision, newDivision;
    public SkinableText? previousDivisionText, newDivisionText;
    public SceneObject? directionIndicator;
    public Image[] directionArrows = [];

    /// <summary>Only who rises is showered with confetti.</summary>
    public SceneObject? party;

    /// <summary>How the new season begins.</summary>
    public SkinableText? currentDivision, currentRank, currentLeaguePoints;
    public SceneObject? winObjects;
    public SkinableText? chipsAmount;
    public SceneObject? collectButton, okButton;

    /// <summary>Appears when the backend could not be asked: the result comes again.</summary>
    public SceneObject? wayOut;
    public ChipsStream? chips;
    public Jukebox? jukebox;

    private Feature _feature = null!;
    /// <summary>
    /// Kept so that OnDestroy can stop it; its callback writes to a text of this scene.
    /// </summary>
    private Tween? _counting;
    private bool _leadsToLadder;

    public override void Initialize(SceneParameter parameter)
    {
        _leadsToLadder = parameter.GetValueAs<bool>("leadsToLadder");
        SetupUI(Feature.Instance);
    }

    public void SetupUI(Feature feature)
    {
        _feature = feature;
        int before = feature.PreviousDivision, now = feature.Division;
        // A lower number is a higher division: from 5 to 4 is a rise, from 5 to 6 a fall. A
        // previous division of 0 means there was none, and that counts as holding.
        bool hasMoved = before != 0 && now != before, hasRisen = hasMoved && now < before;
        string kind = !hasMoved ? "hold" : hasRisen ? "promote" : "relegate";
        headline?.TranslationSlug = $"league.result_title_{kind}";
        (headline?.TextField as SkinableText)?.MaterialAddress = !hasMoved ? maintainMat : hasRisen ? promotionMat : relegationMat;
        description?.TranslationSlug = $"league.result_text_{kind}";
        result?.SetReplacements("rank", feature.PreviousRank.ToString(), "points", feature.PreviousScore.ToChipString());
        // Holding gets the relegation colour too, but then the arrows' indicator is hidden below.
        foreach (var arrow in directionArrows) arrow.Color = hasRisen ? LeagueScene.PromotionColor : LeagueScene.RelegationColor;
        party?.SetActive(hasRisen);
        // When nothing has moved, the current division is taken, because the previous one may be
        // 0.
        ShowDivision(previousDivision, previousDivisionText, hasMoved ? before : now);
        directionIndicator?.SetActive(hasMoved);
        directionIndicator?.Transform.LocalRotation = new Vector3(0, 0, hasRisen ? Slope : -Slope);
        newDivision?.SceneObject.SetActive(hasMoved);
        if (hasMoved) ShowDivision(newDivision, newDivisionText, now);
        else newDivisionText?.Value = "";
        // Alone it stands in the middle.
        if (!hasMoved && newDivision != null && previousDivision != null)
        {
            (previousDivision.Box.AnchoredPosition, previousDivision.Box.Size) = (newDivision.Box.AnchoredPosition, newDivision.Box.Size);
            // The text is placed apart from its icon, so it has to be moved as well.
            if (previousDivisionText != null && newDivisionText != null) previousDivisionText.Box.AnchoredPosition = newDivisionText.Box.AnchoredPosition;
        }

        currentDivision?.Value = feature.UserDivisionTranslated;
        currentRank?.Value = feature.Rank.ToString();
        currentLeaguePoints?.Value = feature.LeaguePoints.ToChipString();
        jukebox?.PlayTrack(!hasMoved ? "stay" : hasRisen ? "up" : "down");
        // With a reward the OK button is not switched on here; the way on then leads through the
        // collect button.
        if (feature.RankingReward <= 0) okButton?.SetActive(true);
        else this.DelayAction(ShowReward, BeforeCount);
    }

    private static void ShowDivision(SkinableImage? icon, SkinableText? text, int division)
    {
        icon?.Address = $"league/icons/division_{division}";
        text?.Value = $"<size=70%>{App.Instance.Localization.GetTranslatedText("league.league")}<size=100%>\n{Feature.TranslatedDivisionName(division)}";
    }

    private void ShowReward()
    {
        winObjects?.SetActive(true);
        // Counts from 0 to the reward and rewrites the text at each step.
        _counting = TavoUtils.NumberStreamEffect(0, _feature.RankingReward, CountTime, amount => chipsAmount?.Value = amount.ToChipString(withChipIcon: true));
        this.DelayAction(() => collectButton?.SetActive(true), BeforeButton);
    }

    public async Task<bool> Collect()
    {
        // A reward already collected counts as success, so the caller can go on and no second
        // request is sent. The flag is set by SeasonRewardCollectRequest when its answer is
        // handled.
        if (_feature.RewardCollected)
        {
            Log.Warning("SeasonFinalScene.Collect() -> RewardCollected is true (already collected)");
            return true;
        }
        var request = new SeasonRewardCollectRequest();
        // A null answer means failure. The error is only logged and false returned; nothing on the
        // screen changes here.
        bool isBooked = await request.RequestAsync() != null;
        if (!isBooked) Log.Error("Could not collect League Final Reward.\n" + request.Error?.Message);
        return isBooked;
    }

    public void OfferWayOut() => wayOut?.SetActive(true);

    /// <summary>The screen goes when the chips have flown.</summary>
    public void Leave()
    {
        // With a reward the wait is the time of the chips plus one second: 3 gives 4, and without
        // a chips object 1 remains. Without a reward there is no wait.
        bool hasReward = _feature.RankingReward > 0;
        collectButton?.SetActive(false);
        if (hasReward) chips?.MakeItRain();
        this.DelayAction(GoOn, hasReward ? (chips?.time ?? 0) + 1 : 0);
    }

    /// <summary>Nobody goes back to a result that he has collected.</summary>
    private void GoOn()
    {
        // The choice was passed in as leadsToLadder when the scene was opened.
        if (_leadsToLadder) App.Instance.Scenes.ShowOverlayScene(Feature.LadderAddress, saveHistory: false);
        else CloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _counting?.Kill();
    }
}
