using System.Text.Json;
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Store;
using Microsoft.Data.Sqlite;

namespace Backend.Features;

/// <summary>
/// Credits what players pay in the store. "open" says what somebody is about to buy, "close" brings the store's receipt; each
/// receipt is worth its goods once, however often it comes.
/// </summary>
public sealed class Purchases : IFeature
{
    // Clients give up a purchase for these codes alone.
    internal const int Forged = 421, UsedElsewhere = 422, OtherProduct = 436;

    private FeatureHost _host = null!;
    private ReceiptCheck _check = null!;

    /// <summary>Adds to the answer that tells the player what he got: the state of the payment bar.</summary>
    public event Action<Sale, JsonObject>? WritingReceipt;

    public void Register(FeatureHost host)
    {
        _host = host;
        _check = new ReceiptCheck(host.Options.StoreFolder);
        host.Database.Run("""
            create table if not exists orders (
                id integer primary key, player text not null references players (id), device text not null, product text not null,
                item text not null, cart text, note text, time integer not null, terms text
            )
            """);
        // Older files don't have it.
        if (host.Database.One("select count(*) from pragma_table_info('orders') where name = 'terms'", row => row.GetInt64(0)) == 0)
            host.Database.Run("alter table orders add column terms text");
        host.Database.Run("create index if not exists orders_player on orders (player)");
        host.Database.Run("""
            create table if not exists payments (
                receipt text primary key, player text not null references players (id), item text not null, cents integer not null,
                time integer not null, answer text not null
            ) without rowid
            """);
        host.Database.Run("create index if not exists payments_player on payments (player)");
        host.Players.Deleting += player => host.Database.Run("delete from orders where player = $1", player.Id);
        foreach (var store in new[] { "playstore", "itunes", "windows" })
        {
            host.Answer($"purchase/{store}/open", Open);
            host.Answer($"purchase/{store}/close", Close);
        }
    }

    public bool HasPaid(Player player) => _host.Database.One("select exists (select 1 from payments where player = $1)", row => row.GetBoolean(0), player.Id);

    private object? Open(Call call)
    {
        var product = call.RequiredText("product_id");
        var (cart, slug) = (call.Text("shopping_cart_id"), call.Text("shop_item_slug"));
        if (StoreProducts.PriceOf(product) is not { } price) throw new Refusal(Refusal.BadRequest, "The store doesn't have this product.");
        // Without an item the money buys chips.
        var ordered = string.IsNullOrEmpty(cart) && string.IsNullOrEmpty(slug) ? new Sales.Ordered("", price, null) : _host.Sales.Find(call.Player, cart, slug);
        if (ordered == null) throw new Refusal(Refusal.BadRequest, "This is not for sale.");
        if (ordered.Price != price) throw new Refusal(Refusal.BadRequest, "This has another price.");
        _host.Database.Run("insert into orders (player, device, product, item, cart, note, time, terms) values ($1, $2, $3, $4, $5, $6, $7, $8)",
            call.Player.Id, DeviceOf(call), product, ordered.Item, cart, ordered.Note, Now, _host.Sales.Terms(call.Player));
        return null;
    }

    private object Close(Call call)
    {
        // No final answer: the purchase may be real.
        if (!_check.IsReady) throw new Refusal(Refusal.NotAllowed, "The store's key is missing.");
        if (ReadReceipt(call) is not { } receipt)
            throw new Refusal(Forged, "The store didn't write this receipt.");
        if (Find(receipt.OrderId) is { } known) return Repeat(call.Player, known);

        var order = FindOrder(call, receipt);
        // Somebody may have signed out between paying and now; the goods belong to who ordered them.
        var player = order?.PlayerId is { } id && id != call.Player.Id ? _host.Players.Find(id)! : call.Player;
        var sale = new Sale(player, order?.Item ?? "", receipt.Cents, receipt.OrderId, order?.Note, order?.Terms);
        _host.Sales.Deliver(sale);
        if (order != null)
        {
            _host.Database.Run("delete from orders where id = $1", order.Id);
            _host.Sales.Empty(order.Cart);
        }
        _host.TellPayment(new Payment(player, sale.Cents, sale.Item, receipt.OrderId));
        var answer = new JsonObject { ["transactionId"] = receipt.OrderId, ["goods"] = Json.ToNode(player == call.Player ? sale.Rewards : []) };
        foreach (var writer in Delegate.EnumerateInvocationList(WritingReceipt)) _host.Try(writer, () => writer(sale, answer));
        _host.Database.Run("insert into payments (receipt, player, item, cents, time, answer) values ($1, $2, $3, $4, $5, $6)",
            receipt.OrderId, player.Id, sale.Item, sale.Cents, Now, answer.ToJsonString());
        return WithWallet(answer, call.Player);
    }

    /// <summary>Some stores' clients send the signature beside the receipt, others send both in one text.</summary>
    private Receipt? ReadReceipt(Call call)
    {
        var text = call.RequiredText("receipt");
        if (call.Text("signature") is { } signature) return _check.Read(text, signature);
        try
        {
            return Json.Read<Payload>(text) is { Json: { } signed, Signature: { } proof } ? _check.Read(signed, proof) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Who asks again has missed the answer: he gets it once more, and nothing is booked.</summary>
    private static JsonObject Repeat(Player player, (string PlayerId, string Answer) known) => known.PlayerId == player.Id
        ? WithWallet(JsonNode.Parse(known.Answer)!.AsObject(), player)
        : throw new Refusal(UsedElsewhere, "This receipt was used already.");

    private static JsonObject WithWallet(JsonObject answer, Player player)
    {
        answer["user"] = Json.ToNode(new { player.Wallet });
        return answer;
    }

    private (string PlayerId, string Answer)? Find(string receipt) => _host.Database.One(
        "select player, answer from payments where receipt = $1", row => ((string, string)?)(row.GetString(0), row.GetString(1)), receipt);

    /// <summary>
    /// The order that a receipt pays: the latest of its product before the payment, by this player or at least from his device.
    /// One that seems to come later than now was made before the machine's clock was put back.
    /// </summary>
    private Order? FindOrder(Call call, Receipt receipt)
    {
        var orders = _host.Database.All(
            "select id, player, product, item, cart, note, terms from orders where (player = $1 or device = $2) and (time <= $3 or time > $4) order by player = $1 desc, id desc",
            row => new Order(row.GetInt64(0), row.GetString(1), row.GetString(2), row.GetString(3), TextOrNone(row, 4), TextOrNone(row, 5), TextOrNone(row, 6)),
            call.Player.Id, DeviceOf(call), receipt.Time / 1000 + 1, Now);
        return orders.Find(order => order.Product == receipt.ProductId)
            // Who ordered something and paid for something else wants more than his money is worth.
            ?? (orders.Count > 0 ? throw new Refusal(OtherProduct, "The receipt is for another product.") : null);
    }

    private static string? TextOrNone(SqliteDataReader row, int column) => row.IsDBNull(column) ? null : row.GetString(column);

    private long Now => _host.Now.ToUnixTimeSeconds();

    /// <summary>Devices are known by a secret, which is not kept.</summary>
    private static string DeviceOf(Call call) => call.Text("deviceId") is { Length: > 0 } device ? Tokens.Digest("orders/" + device) : "";

    private sealed record Payload(string? Json, string? Signature);

    private sealed record Order(long Id, string PlayerId, string Product, string Item, string? Cart, string? Note, string? Terms);
}
