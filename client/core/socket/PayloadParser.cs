/*
 * Carries a game message over into the player's data, the games and the scenes. ParseMessage notes
 * the chips, lets ReadRound report a win or bet and apply the wallet, then copies level, jokers
 * and jackpots. A level-up comes last, since ShowLevelUp uses the new level, the flag for the
 * highest level and the chips gained meanwhile. Members that are missing or unreadable leave the
 * player's old values in place.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Data;

namespace Source.Core.Network.Socket;

/// <summary>What happens while the player plays a game: bets, wins, levels, jokers and jackpots.</summary>
/// <remarks>The wallet comes first, and a member that makes no sense costs only itself.</remarks>
public sealed class PayloadParser : IMessageParser
{
    /// <summary>Seconds that a game needs to show a win; the wallet waits for it.</summary>
    private const double WinAnimation = 2.5;

    /// <summary>So many have room beside each other.</summary>
    private const int MostCards = 6;

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is not JObject payload || payload["user"] is not JObject user) return;
        var player = App.Instance.Data.User;
        // Must be taken before ReadRound, which may change the chips. The difference afterwards
        // tells ShowLevelUp how many have come.
        long before = player.WalletChips;
        ReadRound(payload, user["wallet"] as JObject);
        if (user.Read<int>("level") is { } level) player.Level = level;
        if (user.Read<float>("levelProgress") is { } progress) player.LevelProgress = progress;
        if (user.Read<bool>("maxLevel") is { } isMaxLevel) player.IsMaxLevel = isMaxLevel;
        if (user.Read<int>("jackpotJoker") is { } jokers) player.WalletJoker = jokers;
        foreach (var jackpot in List(user, "jackpotData.jackpots"))
            if (jackpot.Read<long>("amount") is { } amount) App.Instance.Data.Games.SetJackpotAmount(jackpot["slug"]?.ToString(), amount);
        if (user["levelUp"] is JObject levelUp) ShowLevelUp(levelUp, player, player.WalletChips - before);
    }

    private static void ReadRound(JObject payload, JObject? wallet)
    {
        var games = App.Instance.Data.Games;
        if (payload["round"] is JObject round)
        {
            // A missing winAmount becomes -1 and means a bet. An amount of 0 is neither win nor
            // bet, so just the wallet is applied.
            switch (payload.Read<long>("winAmount") ?? -1)
            {
                case > 0 and var win:
                    Log.Print($"Received Win with Amount: {win}", "mainsocket");
                    games.GameWinReceived(win);
                    // The return below keeps the wallet from being applied at once as well, which
                    // would show the new balance before the win.
                    if (wallet != null) App.Instance.Data.User.ChangeWalletLater(() => WalletParser.Apply(wallet), WinAnimation);
                    return;
                case -1:
                    long bet = round.Read<long>("betAmount") ?? 0;
                    Log.Print($"Received Bet with Amount: {bet}", "mainsocket");
                    games.GameBetReceived(bet);
                    break;
            }
        }
        if (wallet != null) WalletParser.Apply(wallet);
    }

    /// <summary>
    /// Gives an empty sequence when the path is missing or holds no array, and skips entries that
    /// are no objects.
    /// </summary>
    private static IEnumerable<JObject> List(JObject data, string path) => (data.SelectToken(path) as JArray ?? []).OfType<JObject>();

    /// <param name="more">Chips that have come with it.</param>
    private static void ShowLevelUp(JObject levelUp, UserData player, long more)
    {
        const string rewards = "rewardParams";
        var (conductor, address) = (App.Instance.Scenes.Conductor, player.IsMaxLevel ? "levelup/scenes/MaxLevel" : "levelup/scenes/LevelUp");
        // He may have risen more than once before there was time to celebrate it.
        var before = conductor.FindWaiting(address)?.GetValueAs<List<RewardHelper.LevelUpRewardParams>>(rewards) ?? [];
        var cards = List(levelUp, "cards.newCards").Select(ReadCard).ToList();
        // Converted at once from this message's cards, before Join adds amounts of level-ups that
        // still wait. Otherwise chips could be held back twice.
        var chips = cards.FindAll(card => card.slug == "chips").ConvertAll(card => new SerializedReward { Type = card.slug, Amount = $"{card.amount}" }.ToReward());
        conductor.Suggest(Unasked.Rise, address, new SceneParameter
        {
            ["level"] = levelUp.Read<int>("newLevel") ?? player.Level,
            [rewards] = before.Concat(cards).GroupBy(card => card.slug).Select(Join).Take(MostCards).ToList(),
        });
        // With 500 chips among the cards and a balance that rose by 300, mayBeCounted is true;
        // with a rise of 500 it is false.
        App.Instance.Purse.HoldBackForPopup(address, chips, mayBeCounted: more < chips.Sum(reward => reward.Amount));
    }

    /// <summary>
    /// Waiting cards stand before new ones, so the last is the newest. Amounts of 200 and 300
    /// become one card with 500, whose other values are those of the newest.
    /// </summary>
    private static RewardHelper.LevelUpRewardParams Join(IEnumerable<RewardHelper.LevelUpRewardParams> cards)
    {
        var latest = cards.Last();
        latest.amount = cards.Sum(card => card.amount);
        return latest;
    }

    /// <summary>
    /// The difference comes from diffAbs, else bonusAbs, else 0, and the percentage likewise. An
    /// unknown type becomes the enum's default.
    /// </summary>
    private static RewardHelper.LevelUpRewardParams ReadCard(JObject card) => new()
    {
        // What is no feature is a reward.
        rewardType = Enum.TryParse(card["type"]?.ToString(), ignoreCase: true, out RewardHelper.RewardType type) ? type : default,
        slug = card["slug"]?.ToString() ?? "",
        amount = card.Read<long>("amount") ?? 0,
        difference = card.Read<long>("diffAbs") ?? card.Read<long>("bonusAbs") ?? 0,
        diffPercentage = card.Read<int>("diffPct") ?? card.Read<int>("bonusPct") ?? 0,
    };
}
