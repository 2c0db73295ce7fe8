using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using Backend.Games;

namespace Benchmarks.Economy;

/// <summary>A player, who calls the backend as his client does.</summary>
internal sealed class Gamer(World world, string id, string session)
{
    private readonly Dictionary<string, string> _tokens = [];
    private readonly List<PushConnection> _sockets = [];
    private int _rounds;

    public World World => world;
    public long Chips { get; private set; }
    public long Jokers { get; private set; }
    public int Level { get; private set; } = 1;

    /// <summary>Why the last call was refused.</summary>
    public string Refused { get; private set; } = "";

    /// <summary>With which a game opens for him.</summary>
    public long SuggestedBet => SlotMachine.NearestBet(Chips / 100);

    public long Balance(string kind) => Look(player => world.Host.Goods.Balance(player, kind));

    /// <summary>Opens the sockets of the lobby and of the races.</summary>
    public void Come(params string[] sockets)
    {
        Leave();
        _sockets.AddRange(sockets.Append("").Select(name => new PushConnection(null!, name, "") { PlayerId = id }));
        _sockets.ForEach(world.Host.Push.Add);
        Do("heartbeat");
    }

    public void Leave()
    {
        _tokens.Clear();
        _sockets.ForEach(world.Host.Push.Remove);
        _sockets.Clear();
    }

    public void Change(Action<Player> change) => world.Backend.Change(id, player =>
    {
        change(player);
        Note(player);
    });

    public T Look<T>(Func<Player, T> look)
    {
        T result = default!;
        Change(player => result = look(player));
        return result;
    }

    /// <summary>Makes him as rich as a test wants him.</summary>
    public void SetChips(long chips) => Change(player =>
    {
        player.TryPay(player.Chips);
        player.Earn(chips);
    });

    public void SetLevel(int level) => Change(player =>
    {
        while (player.Level < level) player.Advance(Levels.Cost(player.Level));
    });

    private void Note(Player player) => (Chips, Jokers, Level) = (player.Chips, player.Jokers, player.Level);

    /// <summary>One call; nothing when it was refused.</summary>
    public JsonNode? Do(string path, object? body = null) => Do(world.Host.Endpoints[path].Answer, body, readsAnswer: true);

    /// <summary>A command over a feature's socket.</summary>
    public void Command(string socket, object command) => Do(call =>
    {
        world.Host.Sockets[socket].Obey(call);
        return null;
    }, command, readsAnswer: false, world.Host.Sockets[socket].Obey.Method);

    private JsonNode? Do(Func<Call, object?> endpoint, object? body, bool readsAnswer, MethodInfo? method = null)
    {
        var sent = JsonSerializer.SerializeToNode(body ?? new { })!.AsObject();
        sent["sessionId"] = session;
        var call = JsonSerializer.SerializeToElement(sent);
        var ledger = world.Ledger;
        ledger.Caller = World.OwnerOf(method ?? endpoint.Method) ?? "core";
        JsonNode answer = new JsonObject();
        var isDone = Try(() => Change(player =>
        {
            var chips = player.Chips;
            var given = endpoint(new Call(call, world.Backend.Address, player));
            if (readsAnswer) answer = Json.ToNode(given ?? new { })!;
            var price = ledger.Booked(Goods.Chips) - (player.Chips - chips);
            if (price != 0) ledger.Add(ledger.Caller, Goods.Chips, -price);
        }));
        return isDone ? answer : null;
    }

    /// <summary>Plays one round; false when he can't pay it, or the game is closed.</summary>
    public bool Spin(string game, long bet)
    {
        if (!_tokens.TryGetValue(game, out var token))
        {
            if (Do("play", new { gameId = game }) is not { } opened) return false;
            _tokens[game] = token = (string)opened["gameSession"]!["token"]!;
        }
        var ledger = world.Ledger;
        return Try(() => Change(player =>
        {
            // As the game's page does it: free spins come first.
            var free = world.Host.Feature<SpecialSpins>().Next(player, world.Host.Feature<Games>().Find(game))?.Id ?? 0;
            var call = JsonSerializer.SerializeToElement(new { token, round = $"{_rounds++}", bet = SlotMachine.Bets.IndexOf(bet), free });
            var before = player.Chips;
            world.Host.Endpoints["slot/spin"].Answer(new Call(call, world.Backend.Address, null));
            var round = world.Round!;
            var paid = round.IsFree ? 0 : round.Bet;
            // Levels are paid without being booked.
            ledger.Add(Ledger.Levels, Goods.Chips, player.Chips - before + paid - round.Win - ledger.Booked(Goods.Chips));
            ledger.Add(round.IsFree ? Ledger.FreeSpins : Ledger.Reels, Goods.Chips, round.Win - round.FromJackpot);
            ledger.Add(nameof(JackpotWheels), Goods.Chips, round.FromJackpot);
            ledger.Staked += paid;
        }));
    }

    private bool Try(Action work)
    {
        world.Ledger.Close();
        try
        {
            work();
            world.Ledger.Close();
            return true;
        }
        catch (Refusal refusal)
        {
            world.Ledger.TakeBack();
            Refused = refusal.Message;
            return false;
        }
    }

    /// <summary>Buys something in the store, and gives the cents that it costs.</summary>
    public int Buy(string slug)
    {
        var cents = 0;
        Change(player =>
        {
            var sales = world.Host.Sales;
            if (sales.Find(player, null, slug) is not { } order) return;
            var sale = new Sale(player, order.Item, order.Price, Guid.NewGuid().ToString(), order.Note, sales.Terms(player));
            sales.Deliver(sale);
            world.Host.TellPayment(new Payment(player, order.Price, order.Item, sale.ReceiptId));
            cents = order.Price;
        });
        return cents;
    }
}
