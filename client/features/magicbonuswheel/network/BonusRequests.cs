/*
 * Holds the wheel's two requests and the answer they share. In both, FinalizeResponse fills the
 * answer from the JSON and HandleResponse applies it to the game. A collect sets the wallet and
 * passes the answer to SetCollected, which also reloads the session; a reduction passes it to
 * SetShortened and reloads the session itself.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Network;

namespace Source.Features.MagicBonusWheel.Network;

/// <summary>Collects what the wheel has shown.</summary>
public sealed class BonusRequest : GenericRequest<BonusResponse>
{
    /// <summary>Backends may ask for it, also where the content has no such screen.</summary>
    private const string FeedbackPrompt = "feedback/scenes/Feedback";

    /// <param name="doubleReward">For a video that was watched to its end; the backend knows whether there was one.</param>
    public BonusRequest(bool doubleReward) : base(ApiEndpoints.Bonus)
    {
        AddField("type", "magicwheel");
        // Sent as "True" or "False", with a capital, as bool.ToString writes it.
        AddField("doubleReward", doubleReward.ToString());
    }

    protected override BonusResponse? FinalizeResponse(BonusResponse response, JObject objectResponse, string jsonResponse)
    {
        response.Read(objectResponse);
        // Without a wallet in the answer the present chips are kept, so HandleResponse doesn't
        // empty the wallet.
        response.Chips = objectResponse.Read<long>("user.wallet.chips") ?? App.Instance.Data.User.WalletChips;
        return response;
    }

    protected override void HandleResponse(BonusResponse answer)
    {
        Log.Print("Magic Bonus -> BonusRequest - HandleResponse");
        App.Instance.Data.User.WalletChips = answer.Chips;
        Feature.Instance.SetCollected(answer);
        if (IsTimeForFeedback() && App.Instance.Scenes.DoesSceneExist(FeedbackPrompt))
            App.Instance.Scenes.Conductor.Suggest(Unasked.News, FeedbackPrompt, type: ScenesManager.SceneType.Overlay);
    }

    private static bool IsTimeForFeedback()
    {
        var settings = App.Instance.Data.RemoteConfig;
        int starts = StartUp.TotalAppStartsSinceInstall;
        // Not asked on Windows. With a first show at 5 and a repeat of 20, it is time at starts 5,
        // 20, 40 and so on. A repeat of 0 turns the repetition off and also keeps the modulo from
        // dividing by zero.
        return Device.CurrentPlatform != Device.Platform.Windows
            && (starts == settings.FeedbackFirstShowAfterAppStarts || settings.FeedbackShowAfterEachAppStarts is not 0 and var each && starts % each == 0);
    }
}

/// <summary>A video was watched: the next turn comes earlier.</summary>
public sealed class BonusVideoReductionRequest() : GenericRequest<BonusResponse>(ApiEndpoints.VideoReductionBonus)
{
    protected override BonusResponse? FinalizeResponse(BonusResponse response, JObject objectResponse, string jsonResponse)
    {
        response.Read(objectResponse);
        return response;
    }

    protected override void HandleResponse(BonusResponse answer)
    {
        // Read turns a missing nextBook into 0, which SetShortened would take as a wheel that is
        // due now. So the token itself is checked, and without it only the reload happens.
        if (ObjectResponse?.SelectToken("magicwheelBonus.nextBook") != null) Feature.Instance.SetShortened(answer);
        App.Instance.Session.Reload(false);
    }
}

public sealed class BonusResponse : BaseResponse
{
    public int Amount { get; set; }
    public int NextBook { get; set; }
    public long Chips { get; set; }

    internal void Read(JObject answer)
    {
        // A missing value counts as 0.
        Amount = answer.Read<int>("magicwheelBonus.amount") ?? 0;
        NextBook = answer.Read<int>("magicwheelBonus.nextBook") ?? 0;
    }
}
