using System.Text.Json;

namespace Backend.Core;

/// <summary>Answers a request with an error that the client knows by its code. Nothing the call did is kept.</summary>
public sealed class Refusal(int code, string message) : Exception(message)
{
    public const int AccountDeleted = 4;
    public const int SessionExpired = 6;
    public const int WrongPassword = 100;
    public const int FacebookRefused = 110;
    public const int LinkedElsewhere = 111;
    public const int Banned = 115;
    public const int NameTaken = 212;
    public const int MailTaken = 221;
    public const int BadRequest = 400;
    public const int NotAllowed = 403;
    public const int SignOnRefused = 422;
    public const int TooManyTries = 429;

    public int Code => code;
}

/// <summary>
/// Given in place of an answer by whoever has to compute something slow, such as a password's hash: all players wait while
/// a call is answered. It runs aside, without players and database, and gives what then answers the call.
/// </summary>
public sealed record LongWork(Func<Func<Call, object?>> Run);

/// <summary>One request while it is being answered: what was sent, and by whom.</summary>
public sealed class Call(JsonElement body, Uri address, Player? player)
{
    /// <summary>The signed-in player. Changes to him are saved with everything else the call did.</summary>
    public Player Player => player ?? throw new Refusal(Refusal.SessionExpired, "Please sign in again.");

    public Player? PlayerOrNone => player;

    /// <summary>The backend's address as this client reaches it.</summary>
    public Uri Address => address;

    /// <summary>The full address of one of the backend's own files; nothing for none.</summary>
    public string Link(string path) => path == "" ? "" : new Uri(address, path).ToString();

    public string? Text(string field) => Find(field, JsonValueKind.String) is { } text ? Read(text) : null;

    public string RequiredText(string field) =>
        Text(field) is { Length: > 0 } text ? text : throw new Refusal(Refusal.BadRequest, $"The field \"{field}\" is missing.");

    public bool Flag(string field) => Find(field, JsonValueKind.True) != null;

    public long Number(string field) => Find(field, JsonValueKind.Number) is { } number ? ReadNumber(number) : 0;

    public List<string> Texts(string field) => Find(field, JsonValueKind.Array) is { } list
        ? [.. list.EnumerateArray().Where(item => item.ValueKind == JsonValueKind.String).Select(Read)]
        : [];

    public List<long> Numbers(string field) => Find(field, JsonValueKind.Array) is { } list
        ? [.. list.EnumerateArray().Where(item => item.ValueKind == JsonValueKind.Number).Select(ReadNumber)]
        : [];

    /// <summary>An object inside the call, to be read as the call itself.</summary>
    public Call? Part(string field) => Find(field, JsonValueKind.Object) is { } part ? new Call(part, address, player) : null;

    private static long ReadNumber(JsonElement number) => number.GetDouble() is var value && Math.Abs(value) <= Player.MostChips ? (long)value : 0;

    private static string Read(JsonElement text)
    {
        try
        {
            return text.GetString()!;
        }
        catch (InvalidOperationException)
        {
            throw new Refusal(Refusal.BadRequest, "A text has unreadable letters.");
        }
    }

    private JsonElement? Find(string field, JsonValueKind kind) =>
        body.TryGetProperty(field, out var value) && value.ValueKind == kind ? value : null;
}
