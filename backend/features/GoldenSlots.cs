using Backend.Core;

namespace Backend.Features;

/// <summary>Games that a player has made golden for a day. Their rounds count for tasks that ask for one.</summary>
public sealed class GoldenSlots : IFeature
{
    private const string Name = "goldenslot";
    private const int Days = 1, Price = 199;

    private FeatureHost _host = null!;

    private sealed record Period(DateTimeOffset Started, DateTimeOffset Expired);

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Goods.Own(Name, (player, reward) => Gild(player, reward.SubType ?? "", reward.Amount));
        host.Sales.Sell(Name, sale => [new Reward(Name, Days) { SubType = sale.Note<Cart>()!.Game }]);
        host.Answer("golden-slots/get", call => new
        {
            data = new
            {
                slots = Find(call.Player).ToDictionary(slot => slot.Key,
                    slot => new { started = slot.Value.Started.ToUnixTimeSeconds(), expired = slot.Value.Expired.ToUnixTimeSeconds() }),
                amount = Find(call.Player).Count,
                unlockedDays = Days,
                mobilePriceId = Price,
            },
        });
        host.Answer("golden-slots/buy", call =>
        {
            var game = host.Feature<Games>().Find(call.Text("slotSlug"));
            return new { data = new { shoppingCartId = host.Sales.FillCart(call.Player, Name, Price, new Cart(game.Slug)) } };
        });
    }

    private sealed record Cart(string Game);

    public bool IsGolden(Player player, Game game) => Find(player).ContainsKey(game.Slug);

    private Dictionary<string, Period> Recall(Player player) => _host.Players.Recall<Dictionary<string, Period>>(player, Name) ?? [];

    /// <summary>Those whose time is not over.</summary>
    private Dictionary<string, Period> Find(Player player) => Recall(player).Where(slot => slot.Value.Expired > _host.Now).ToDictionary();

    /// <summary>Who pays again for the same game gets the days on top.</summary>
    private void Gild(Player player, string game, long days)
    {
        // The others stay, also those that seem to be over: the machine's clock may be wrong now.
        var slots = Recall(player);
        var before = slots.TryGetValue(game, out var last) && last.Expired > _host.Now ? last : new Period(_host.Now, _host.Now);
        slots[game] = before with { Expired = before.Expired + days * _host.Day };
        _host.Players.Remember(player, Name, slots);
    }
}
