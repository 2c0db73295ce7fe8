using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>Tells the client, once a minute, everything about its player and what is going on for him.</summary>
public sealed class Heartbeat : IFeature
{
    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("heartbeat", call =>
        {
            host.Feature<LogIn>().Prolong(call);
            var heartbeat = Begin(call, host.Tokens.PushSecret(call, ""));
            host.WriteHeartbeat(call, heartbeat);
            return heartbeat;
        });
    }

    /// <summary>The player as all answers show him.</summary>
    public object User(Player player, Call call) => new
    {
        player.Id,
        player.Name,
        email = player.Email ?? $"{player.Id}@{LogIn.GuestMailDomain}",
        player.Wallet,
        jackpotJoker = player.Jokers,
        player.Level,
        nextLevel = Levels.IsLast(player.Level) ? player.Level : player.Level + 1,
        player.LevelProgress,
        maxLevel = Levels.IsLast(player.Level),
        levelUp = new { cards = NextCards(player) },
        player.Locale,
        status = player.Status.ToString().ToLowerInvariant(),
        newsletter = player.Newsletter ? 1 : 0,
        avatar = call.Link(player.Avatar),
        created = player.Created.ToUnixTimeSeconds(),
        geoCountry = player.Locale[3..],
        isFbUser = player.Facebook != null,
        isSsoUser = (player.Google ?? player.Apple) != null,
        isPayUser = _host.Feature<Purchases>().HasPaid(player),
        purgeDate = player.PurgeAt?.ToUnixTimeSeconds(),
        inventory = new { active = new { }, available = new { } },
    };

    private object[] NextCards(Player player) => Levels.IsLast(player.Level) ? [] :
    [
        new { rewardType = "Reward", slug = "chips", amount = _host.Goods.Raise(player, Levels.Reward(player.Level + 1)) },
        .. _host.Feature<LevelRoadmap>().FindNews(player.Level, player.Level + 1).Select(slug => new { rewardType = "Feature", slug }),
    ];

    /// <summary>What stands there before any feature writes.</summary>
    private JsonObject Begin(Call call, string key) => new()
    {
        ["user"] = Json.ToNode(User(call.Player, call)),
        ["userCosmetics"] = new JsonArray(),
        ["highroller"] = new JsonObject { ["active"] = false },
        ["socketConfigs"] = Json.ToNode(new
        {
            casinoSocket = new { ssl = call.Address.Scheme == "https", call.Address.Host, call.Address.Port, key },
        }),
    };
}
