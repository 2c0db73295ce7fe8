using Newtonsoft.Json.Linq;
using Source.Core.SceneManagement;
using Source.Data;
using TavoNative;

namespace Source.Core.Network.Socket;

/// <summary>What happens while the player plays a game: bets, wins, levels, jokers and jackpots.</summary>
public sealed class PayloadParser : IMessageParser
{
    /// <summary>Seconds that a game needs to show a win; the wallet waits for it.</summary>
    private const double WinAnimation = 2.5;

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is not JObject payload || payload["user"] is not JObject user) return;
        var player = App.Instance.Data.User;
        var games = App.Instance.Data.Games;
        if ((int?)user["level"] is { } level) player.Level = level;
        if ((float?)user["levelProgress"] is { } progress) player.LevelProgress = progress;
        if ((bool?)user["maxLevel"] is { } isMaxLevel) player.IsMaxLevel = isMaxLevel;
        if ((int?)user["jackpotJoker"] is { } jokers) player.WalletJoker = jokers;
        foreach (var jackpot in user.SelectToken("jackpotData.jackpots") as JArray ?? [])
            games.SetJackpotAmount((string?)jackpot["slug"], (long)jackpot["amount"]!);
        if (user["levelUp"] is JObject levelUp) ShowLevelUp(levelUp, player.IsMaxLevel);

        var wallet = user["wallet"] as JObject;
        if (payload["round"] is JObject round)
        {
            switch ((long?)payload["winAmount"] ?? -1)
            {
                case > 0 and var win:
                    Log.Print($"Received Win with Amount: {win}", "mainsocket");
                    games.GameWinReceived(win);
                    if (wallet != null) player.ChangeWalletLater(() => WalletParser.Apply(wallet), WinAnimation);
                    return;
                case -1:
                    var bet = (long?)round["betAmount"] ?? 0;
                    Log.Print($"Received Bet with Amount: {bet}", "mainsocket");
                    games.GameBetReceived(bet);
                    break;
            }
        }
        if (wallet != null) WalletParser.Apply(wallet);
    }

    private static void ShowLevelUp(JObject levelUp, bool isMaxLevel) => App.Instance.Scenes.ShowPopupScene(
        isMaxLevel ? "levelup/scenes/MaxLevel" : "levelup/scenes/LevelUp",
        new SceneParameter
        {
            ["level"] = (int)levelUp["newLevel"]!,
            ["rewardParams"] = (levelUp.SelectToken("cards.newCards") as JArray ?? []).Select(ReadCard).ToList(),
        });

    private static RewardHelper.LevelUpRewardParams ReadCard(JToken card) => new()
    {
        // What is no feature is a reward.
        rewardType = Enum.TryParse((string?)card["type"], ignoreCase: true, out RewardHelper.RewardType type) ? type : default,
        slug = (string?)card["slug"] ?? "",
        amount = (long?)card["amount"] ?? 0,
        difference = (long?)(card["diffAbs"] ?? card["bonusAbs"]) ?? 0,
        diffPercentage = (int?)(card["diffPct"] ?? card["bonusPct"]) ?? 0,
    };
}
