namespace Backend.Core;

/// <summary>One purchase that was paid, while its goods are given. Money has changed hands: it can't be refused any more.</summary>
public sealed class Sale(Player player, string item, int cents, string receiptId, string? note, string? terms = null)
{
    public Player Player => player;
    public string Item => item;
    public int Cents => cents;
    public string ReceiptId => receiptId;

    /// <summary>What <see cref="Sales.Terms"/> said when he ordered. Money may come hours later.</summary>
    public string Terms => terms ?? "";

    /// <summary>What the player gets; the answer shows it to him.</summary>
    public List<Reward> Rewards { get; internal set; } = [];

    /// <summary>What the feature put into the cart.</summary>
    public T? Note<T>() where T : class => note == null ? null : Json.Read<T>(note);
}

/// <summary>What features sell for money. Prices are price tiers: cents, and each is a product of the store.</summary>
public sealed class Sales
{
    /// <summary>What is left of a cart's life once nobody can be paying any more.</summary>
    private static readonly TimeSpan CartLifetime = TimeSpan.FromDays(7);

    private readonly FeatureHost _host;
    private readonly Dictionary<string, (int? Price, Func<Sale, IEnumerable<Reward>> Deliver)> _items = new(StringComparer.OrdinalIgnoreCase);

    internal Sales(FeatureHost host)
    {
        _host = host;
        host.Database.Run("""
            create table if not exists carts (
                id text primary key, player text not null references players (id), item text not null, price integer not null,
                note text, time integer not null
            ) without rowid
            """);
        host.Players.Deleting += player => host.Database.Run("delete from carts where player = $1", player.Id);
    }

    /// <summary>Before the goods of a purchase are booked: happy hours and boosters may change <see cref="Sale.Rewards"/>.</summary>
    public event Action<Sale>? Delivering;

    /// <summary>What a player is promised at this moment beyond the goods themselves. Whoever knows that sets this.</summary>
    public Func<Player, string> Terms { get; set; } = static _ => "";

    /// <summary>Offers an item to everybody, always at the same price. Buttons name it by its slug.</summary>
    /// <param name="deliver">
    /// Runs once for each purchase, in its transaction. It does what the feature has to do and names the goods, which are
    /// then booked and shown. It must not refuse: if it fails, the player gets chips for his money.
    /// </param>
    public void Sell(string item, int price, Func<Sale, IEnumerable<Reward>> deliver) => _items.Add(item, (price, deliver));

    /// <summary>Sells an item only through carts.</summary>
    public void Sell(string item, Func<Sale, IEnumerable<Reward>> deliver) => _items.Add(item, (null, deliver));

    /// <summary>Puts an item at a price of its own into a cart for one player; the client pays with the cart's id.</summary>
    /// <param name="note">Comes back with <see cref="Sale.Note{T}"/>: which slot, how many spins.</param>
    public string FillCart(Player player, string item, int price, object? note = null)
    {
        if (!_items.ContainsKey(item)) throw new ArgumentException($"Nobody sells \"{item}\".");
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(price);
        var now = _host.Now.ToUnixTimeSeconds();
        _host.Database.Run("delete from carts where time < $1", now - (long)CartLifetime.TotalSeconds);
        var id = Tokens.Random(12);
        _host.Database.Run("insert into carts (id, player, item, price, note, time) values ($1, $2, $3, $4, $5, $6)",
            id, player.Id, item, price, note == null ? null : Json.Write(note), now);
        return id;
    }

    /// <summary>What a player is about to pay for; none when nobody sells that to him.</summary>
    internal Ordered? Find(Player player, string? cart, string? slug)
    {
        if (!string.IsNullOrEmpty(cart))
            return _host.Database.One("select item, price, note from carts where id = $1 and player = $2",
                row => new Ordered(row.GetString(0), row.GetInt32(1), row.IsDBNull(2) ? null : row.GetString(2)), cart, player.Id);
        return slug != null && _items.TryGetValue(slug, out var item) && item.Price is { } price ? new Ordered(slug, price, null) : null;
    }

    /// <summary>A cart is paid once; whoever wants the same again gets a new one.</summary>
    internal void Empty(string? cart) => _host.Database.Run("delete from carts where id = $1", cart);

    /// <summary>Gives a player what he has paid for.</summary>
    internal void Deliver(Sale sale)
    {
        var isKnown = _items.TryGetValue(sale.Item, out var item);
        if (!isKnown || !_host.Try(item.Deliver, () => Give(sale, item.Deliver(sale))))
            Give(sale, [Reward.Chips(_host.Goods.Fit(sale.Player, sale.Cents * ChipsForCent))]);
    }

    /// <summary>What money is worth without any feature: for purchases whose item is gone.</summary>
    internal const long ChipsForCent = 1000;

    private void Give(Sale sale, IEnumerable<Reward> rewards)
    {
        sale.Rewards = [.. rewards];
        foreach (var listener in Delegate.EnumerateInvocationList(Delivering)) _host.Try(listener, () => listener(sale));
        _host.Goods.Book(sale.Player, sale.Rewards);
    }

    internal sealed record Ordered(string Item, int Price, string? Note);
}
