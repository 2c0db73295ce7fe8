using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Backend.Core;

namespace Backend.Features;

/// <summary>The first call of every client: makes its installation known and hands out the remote settings.</summary>
public sealed partial class Init : IFeature
{
    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Database.Run("""
            create table if not exists devices (
                id text primary key, locale text not null, guest text references players (id)
            ) without rowid
            """);
        host.AnswerAnyone("init", Answer);
    }

    /// <summary>
    /// Guests prove who they are by their device id alone. It comes from the secret that the device keeps, and only its
    /// digest is kept here.
    /// </summary>
    private object Answer(Call call)
    {
        var locale = call.Text("locale") is { } wanted && IsLocale(wanted) ? wanted : "en_GB";
        var device = call.Text("uniqueId") is { Length: > 0 } secret ? Tokens.Digest("device/" + secret)[..32] : Tokens.Random(16);
        _host.Database.Run("insert into devices (id, locale) values ($1, $2) on conflict (id) do update set locale = excluded.locale",
            Tokens.Digest(device), locale);
        // Clients look below "features" for the switches of every single one.
        var settings = new JsonObject { ["languages"] = new JsonArray("en_GB", "de_DE"), ["features"] = new JsonObject() };
        _host.WriteSettings(settings);
        return new
        {
            deviceId = device,
            time = _host.Now.ToUnixTimeSeconds(),
            countryCode = locale[3..],
            config = new { revision = 1, kelvoRemoteSettings = settings },
        };
    }

    /// <summary>The language of the device that sent the call.</summary>
    public string LocaleOf(Call call) => _host.Database.One(
        "select locale from devices where id = $1", row => row.GetString(0), Tokens.Digest(call.Text("deviceId") ?? "")) ?? "en_GB";

    public static bool IsLocale(string text) => Locale().IsMatch(text);

    [GeneratedRegex("""^[a-z]{2}_[A-Z]{2}\z""")]
    private static partial Regex Locale();
}
