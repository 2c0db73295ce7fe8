using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>A gallery whose pieces are paid in trophies. Every hour others hang there, and of some there are only a few.</summary>
public sealed class TrophyShop : IFeature
{
    /// <summary>On the wall there is room for the best piece and six more.</summary>
    private const int OthersOnTheWall = 6;

    private static readonly TimeSpan Exhibition = TimeSpan.FromHours(1);

    private FeatureHost _host = null!;
    private Piece[] _best = [], _others = [];

    private long Today => _host.Today.ToUnixTimeSeconds();

    private long Hour => _host.StartOf(Exhibition).ToUnixTimeSeconds() / (long)Exhibition.TotalSeconds;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Goods.Own(Goods.Trophies, player => host.Push.Send(player.Id, null, "premiumshop", Wallet(player)));
        host.Answer("premiumshop/userinit", call => new { payload = Wallet(call.Player) });
        host.Answer("premiumshop/items", call => new
        {
            payload = new { items = Wall().Select(piece => Describe(call.Player, piece)), compositionEnd = (host.StartOf(Exhibition) + Exhibition).ToUnixTimeMilliseconds() },
        });
        host.Answer("premiumshop/bookItem", Buy);

        var spins = host.Feature<SpecialSpins>();
        _best =
        [
            new("crown", 400, 1, () => Wearable("crown"), "A crown", "For your portrait, and yours for ever.", "Eine Krone", "Für dein Porträt, und für immer deine."),
            new("peacock", 450, 1, () => Wearable("peacock"), "Peacock feathers", "They spread behind your portrait.", "Pfauenfedern", "Sie schlagen hinter deinem Porträt ein Rad."),
            new("jewels", 420, 1, () => Wearable("jewels"), "A jewelled frame", "Your portrait has earned it.", "Ein Rahmen mit Juwelen", "Dein Porträt hat ihn sich verdient."),
            new("treasure", 380, 1, () => Reward.Chips(1_500_000), "A treasure", "All of it in chips.", "Ein Schatz", "Alles davon in Chips."),
        ];
        _others =
        [
            new("chips-1", 15, 5, () => Reward.Chips(30_000), "A handful of chips", "For the next few spins.", "Eine Handvoll Chips", "Für die nächsten paar Drehs."),
            new("chips-2", 60, 2, () => Reward.Chips(150_000), "A pile of chips", "They go straight into your wallet.", "Ein Stapel Chips", "Sie wandern gleich in deine Kasse."),
            new("chips-3", 150, 1, () => Reward.Chips(450_000), "A mountain of chips", "Somebody has to carry it away.", "Ein Berg Chips", "Irgendwer muss ihn ja wegtragen."),
            new("jokers-1", 25, 3, () => Reward.Jokers(2), "Two jokers", "They help where chips don't.", "Zwei Joker", "Sie helfen, wo Chips nicht helfen."),
            new("jokers-2", 110, 1, () => Reward.Jokers(10), "Ten jokers", "One for every rainy day.", "Zehn Joker", "Einer für jeden Regentag."),
            new("spins-1", 30, 3, () => spins.Spins(10, SlotMachine.Bets[4]), "Ten free spins", "The next game you open plays them.", "Zehn Freispiele", "Das nächste Spiel, das du öffnest, spielt sie."),
            new("spins-2", 90, 2, () => spins.Spins(25, SlotMachine.Bets[6]), "25 free spins", "At a bet that is worth it.", "25 Freispiele", "Mit einem Einsatz, der sich lohnt."),
            new("xp", 40, 3, () => host.Goods.Offer(new Reward("xp-booster", 30) { Multiplier = "2" }, Reward.Chips(90_000)), "Something for your level", "It takes you up faster.", "Etwas für dein Level", "Damit geht es schneller nach oben."),
            new("cards", 50, 2, () => host.Goods.Offer(new Reward("symbolsboosterpack"), Reward.Jokers(4)), "For collectors", "Open it when nobody is looking.", "Für Sammler", "Öffne es, wenn niemand zusieht."),
            new("jackpot", 70, 2, () => host.Goods.Offer(new Reward(Orvanta.Growth, 200_000), Reward.Chips(170_000)), "More for your jackpot", "It goes into your own pot.", "Mehr für deinen Jackpot", "Es wandert in deinen eigenen Topf."),
        ];
    }

    /// <summary>This hour's pieces; the best one is the fourth that clients hang up.</summary>
    private IEnumerable<Piece> Wall() =>
        [.. _others.OrderBy(piece => Company.Luck($"gallery/{Hour}/{piece.Name}")).Take(OthersOnTheWall), _best[(int)(Hour % _best.Length)]];

    private object Buy(Call call)
    {
        var player = call.Player;
        long id = call.Number("itemId");
        var piece = Wall().FirstOrDefault(piece => IdOf(piece) == id) ?? throw new Refusal(Refusal.NotAllowed, "This piece has been taken down.");
        int count = CountOf(player, piece);
        if (piece.Most > 0 && count >= piece.Most) throw new Refusal(Refusal.NotAllowed, "This piece is sold out.");
        _host.Goods.Pay(player, Goods.Trophies, piece.Price);
        _host.Goods.Book(player, GoodOf(player, piece));
        var bought = Recall(player);
        bought.Pieces[piece.Name] = count + 1;
        _host.Players.Remember(player, nameof(TrophyShop), bought);
        return new { payload = new { wallet = new { amount = Balance(player) }, boughtItem = new { id, bought = count + 1 } } };
    }

    private object Describe(Player player, Piece piece)
    {
        bool isGerman = player.IsGerman;
        return new
        {
            id = IdOf(piece),
            title = isGerman ? piece.German : piece.English,
            description = isGerman ? piece.GermanText : piece.EnglishText,
            prize = piece.Price,
            rewards = new[] { GoodOf(player, piece) },
            maximum = piece.Most,
            bought = CountOf(player, piece),
        };
    }

    private Reward GoodOf(Player player, Piece piece) => _host.Goods.Fit(player, piece.Good());

    /// <summary>How many the player has bought. What he could not use now counts as sold out.</summary>
    private int CountOf(Player player, Piece piece)
    {
        var good = GoodOf(player, piece);
        bool isOfUse = good.Type switch
        {
            "cosmetic" => !_host.Feature<Cosmetics>().Owns(player, good.SubType!),
            Orvanta.Growth => _host.Feature<Orvanta>().CanGrow(player),
            "symbolsboosterpack" => _host.Feature<LevelRoadmap>().IsOpen(player, "symbols"),
            _ => true,
        };
        return isOfUse ? Recall(player).Pieces.GetValueOrDefault(piece.Name) : piece.Most;
    }

    /// <summary>Holds for one hour: who has an old wall before him can't buy what he doesn't see.</summary>
    private long IdOf(Piece piece) => Hour * 100 + Array.IndexOf([.. _best, .. _others], piece);

    private object Wallet(Player player) => new { wallet = new { amount = Balance(player) } };

    private long Balance(Player player) => _host.Goods.Balance(player, Goods.Trophies);

    private static Reward Wearable(string slug) => new("cosmetic") { SubType = slug, Slug = slug };

    private Bought Recall(Player player) =>
        _host.Players.Recall<Bought>(player, nameof(TrophyShop)) is { } bought && bought.Day == Today ? bought : new Bought(Today, []);

    /// <param name="Most">How often a player may buy it in a day; 0 for as often as he likes.</param>
    private sealed record Piece(string Name, int Price, int Most, Func<Reward> Good, string English, string EnglishText, string German, string GermanText);

    private sealed record Bought(long Day, Dictionary<string, int> Pieces);
}
