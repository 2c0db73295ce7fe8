/*
 * Buys jackpot spins for jokers and keeps the game's joker jackpot up to date. A pushed message
 * and the answer to a purchase carry the same data, and both end in SetJokerJackpot, from where
 * the rest of the client learns of it.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Data;
using Source.Core.Network.Socket;
using Source.Network.Endpoints.Games;

namespace Source.Features.JokerJackpot;

/// <summary>A jackpot that is played for with spins which cost jokers.</summary>
public sealed class Feature() : BaseFeature<Feature>("jokerjackpot"), IMessageParser
{
    /// <summary>
    /// Set while a request is under way, so that a second tap doesn't pay twice. Both the answer
    /// and the error must clear it, or nothing could be bought any more.
    /// </summary>
    private bool _isBuying;

    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser("suite_user_jokerJackpot", this);
        return Task.CompletedTask;
    }

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is JObject payload && payload.ToObject<JackpotConfig.JokerData>() is { } joker)
            App.Instance.Data.Games.SetJokerJackpot(JackpotJoker.FromResponse(joker));
    }

    /// <summary>Who has too few jokers is offered some; then neither callback comes.</summary>
    public void BuyJokerJackpotSpins(Game game, Action<JackpotConfig.JokerData>? onPurchasedJokerSpins = null, Action? onPurchasedJokerSpinsFailed = null)
    {
        // The order matters: HasJokerJackpot is asked before the first jackpot is read, and the
        // bailout comes last because it may open a scene.
        if (_isBuying || !game.HasJokerJackpot || App.Instance.Data.User.TryJokerBailout(game.Jackpots[0].Joker?.JokerCost ?? 0, () => { })) return;
        _isBuying = true;
        new BuyJackpotJokerSpinsRequest(game.Slug).Request(answer =>
        {
            _isBuying = false;
            if (answer.JokerJackpot?.Data is not { } data) return;
            // The caller is told before the shared jackpot is set, so it should work with the data
            // it is handed.
            onPurchasedJokerSpins?.Invoke(data);
            App.Instance.Data.Games.SetJokerJackpot(JackpotJoker.FromResponse(data));
        }, error =>
        {
            _isBuying = false;
            // A status of -1 shows no message, but the failure callback still comes.
            if (error.HttpStatus != -1) App.Instance.ShowError(App.Instance.Localization.GetTranslatedText("jokerjackpot.failed"), null, "");
            onPurchasedJokerSpinsFailed?.Invoke();
        });
    }
}

/// <summary>Pays with jokers for spins that play for the game's jackpot.</summary>
public sealed class BuyJackpotJokerSpinsRequest : GenericRequest<BuyJackpotJokerSpinsResponse>
{
    public BuyJackpotJokerSpinsRequest(string gameSlug) : base("playJokerJackpot") => AddField("slug", gameSlug);
}

public sealed class BuyJackpotJokerSpinsResponse : BaseResponse
{
    public JokerJackpotData? JokerJackpot { get; set; }

    public sealed class JokerJackpotData
    {
        public JackpotConfig.JokerData? Data { get; set; }
    }
}
