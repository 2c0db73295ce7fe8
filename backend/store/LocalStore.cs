using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Backend.Core;
using Microsoft.AspNetCore.Http;

namespace Backend.Store;

/// <summary>
/// The app store in small, a program of its own: it shares neither players nor database with the game's backend, which
/// gets only the key that proves receipts. It knows products and prices, takes payments (never money), signs what was paid,
/// and keeps every purchase until the client confirms it.
/// </summary>
public sealed class LocalStore(string folder, TimeProvider clock, Action<string> logFailure) : IDisposable
{
    public const string Root = "localstore";

    private readonly Lock _gate = new();
    private Database? _database;
    private ECDsa? _key;

    /// <summary>Answers what is asked of the store, and leaves all else to the game.</summary>
    public Task Serve(HttpContext http, RequestDelegate next) =>
        HttpMethods.IsPost(http.Request.Method) && http.Request.Path.StartsWithSegments("/" + Root, out var what) ? Answer(http, what.Value!.Trim('/')) : next(http);

    public void Dispose()
    {
        _key?.Dispose();
        _database?.Dispose();
    }

    private async Task Answer(HttpContext http, string what)
    {
        try
        {
            using var text = new MemoryStream();
            await http.Request.Body.CopyToAsync(text, http.RequestAborted);
            var order = Json.Read<StoreCall>(Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length)) ?? throw new JsonException("An object is expected.");
            object? answer;
            lock (_gate) answer = Do(what, order);
            if (answer == null) http.Response.StatusCode = StatusCodes.Status404NotFound;
            else await http.Response.Body.WriteAsync(Json.WriteBytes(answer));
        }
        catch (JsonException)
        {
            http.Response.StatusCode = StatusCodes.Status400BadRequest;
        }
        catch (Exception e) when (e is not (OperationCanceledException or BadHttpRequestException))
        {
            logFailure($"The store failed: {e}");
            http.Response.StatusCode = StatusCodes.Status500InternalServerError;
        }
    }

    private object? Do(string what, StoreCall call) => what switch
    {
        "products" => new { products = (call.Products ?? []).Select(id => StoreProducts.Find(id)).OfType<StoreProduct>() },
        "unconfirmed" => new { purchases = Unconfirmed(call.Customer) },
        "pay" => Pay(call),
        "confirm" => new { confirmed = Data.Run("update purchases set confirmed = 1 where id = $1 and customer = $2", call.Purchase, call.Customer) > 0 },
        _ => null,
    };

    private List<StorePurchase> Unconfirmed(string? customer)
    {
        var purchases = Data.All("select id, product, receipt, signature from purchases where customer = $1 and confirmed = 0 order by time, id", Read, customer);
        // Whoever gets these receipts needs the key that proves them.
        if (purchases.Count > 0) _key ??= LoadKey();
        return purchases;
    }

    /// <summary>
    /// Takes the payment. Clients that missed the answer ask again with the same attempt, and a product that was paid but
    /// never handed over is not paid a second time: both get the purchase that there is.
    /// </summary>
    private StorePurchase? Pay(StoreCall call)
    {
        if (call is not { Customer.Length: > 0, Attempt.Length: > 0, Product: { } product } || StoreProducts.Find(product) is not { } sold) return null;
        var known = Data.One("select id, product, receipt, signature from purchases where customer = $1 and product = $2 and (attempt = $3 or confirmed = 0)",
            Read, call.Customer, product, call.Attempt);
        if (known != null) return known;
        var time = clock.GetUtcNow().ToUnixTimeMilliseconds();
        var id = Tokens.Random(12);
        var receipt = Json.Write(new Receipt(id, product, sold.Cents, time));
        var signature = Convert.ToBase64String((_key ??= LoadKey()).SignData(Encoding.UTF8.GetBytes(receipt), HashAlgorithmName.SHA256));
        Data.Run("insert into purchases (id, customer, product, attempt, receipt, signature, time) values ($1, $2, $3, $4, $5, $6, $7)",
            id, call.Customer, product, call.Attempt, receipt, signature, time);
        return new StorePurchase(id, product, receipt, signature);
    }

    private static StorePurchase Read(Microsoft.Data.Sqlite.SqliteDataReader row) => new(row.GetString(0), row.GetString(1), row.GetString(2), row.GetString(3));

    // Opened with the first purchase or question: the game's start must not wait for it.
    private Database Data
    {
        get
        {
            if (_database != null) return _database;
            Directory.CreateDirectory(folder);
            var database = new Database(Path.Combine(folder, "purchases.db"));
            database.Run("""
                create table if not exists purchases (
                    id text primary key, customer text not null, product text not null, attempt text not null, receipt text not null,
                    signature text not null, time integer not null, confirmed integer not null default 0
                ) without rowid
                """);
            database.Run("create index if not exists purchases_customer on purchases (customer, confirmed)");
            database.Run("create table if not exists keys (pem text not null)");
            return _database = database;
        }
    }

    private ECDsa LoadKey()
    {
        var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        if (Data.One("select pem from keys", row => row.GetString(0)) is { } pem) key.ImportFromPem(pem);
        else Data.Run("insert into keys (pem) values ($1)", key.ExportPkcs8PrivateKeyPem());
        // This is what the shop's owner gets from every store.
        File.WriteAllText(ReceiptCheck.KeyFile(folder), key.ExportSubjectPublicKeyInfoPem());
        return key;
    }
}

/// <summary>What a client may ask; each question uses some of it.</summary>
/// <param name="Customer">A secret of the device: who knows it owns the purchases.</param>
internal sealed record StoreCall(string? Customer, string? Product, string? Attempt, string? Purchase, string[]? Products);

internal sealed record StorePurchase(string Id, string Product, string Receipt, string Signature);

internal sealed record StoreProduct(string Id, int Cents, string Currency, string Title);

/// <summary>What a signed receipt says.</summary>
/// <param name="Time">Milliseconds of the Unix clock.</param>
public sealed record Receipt(string OrderId, string ProductId, int Cents, long Time);

/// <summary>The owner's side of the store: tells real receipts from others by the store's public key.</summary>
public sealed class ReceiptCheck(string storeFolder)
{
    private ECDsa? _key;

    internal static string KeyFile(string folder) => Path.Combine(folder, "public.pem");

    /// <summary>False before the store has shown its key: then nobody can tell real receipts from others.</summary>
    public bool IsReady => _key != null || File.Exists(KeyFile(storeFolder));

    /// <summary>None for a receipt that the store didn't write.</summary>
    public Receipt? Read(string receipt, string signature)
    {
        var proof = new byte[signature.Length];
        if (!Convert.TryFromBase64String(signature, proof, out int length)) return null;
        if (_key == null)
        {
            var key = ECDsa.Create();
            key.ImportFromPem(File.ReadAllText(KeyFile(storeFolder)));
            _key = key;
        }
        return _key.VerifyData(Encoding.UTF8.GetBytes(receipt), proof.AsSpan(0, length), HashAlgorithmName.SHA256) ? Json.Read<Receipt>(receipt) : null;
    }
}
