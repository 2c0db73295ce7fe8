/*
 * Holds a scripted support talk for each player and matches what he writes against word lists to
 * pick a prepared answer. Replies are stored at once with the time they are due, and Arrived hides
 * them until then, so no timer is needed. Messages must stay ordered by that time, because the
 * stored Read is a count of those seen from the start. The chat handlers load the talk through Of,
 * which also adds the adviser, and Write ends in the method Read, which trims and stores it.
 */
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// The support: answers common questions with the texts of the help, and asks a little later whether that was enough. Who has an own
/// adviser hears from her first, and never waits for an answer.
/// </summary>
public sealed class SupportChat : IFeature
{
    private const int LongestMessage = 500, MostMessages = 100;
    private static readonly TimeSpan TimeToAnswer = TimeSpan.FromSeconds(3), TimeToAskBack = TimeSpan.FromSeconds(90);

    /// <summary>Parts of words, in the languages of the house, and the answer that fits.</summary>
    private static readonly (string Slug, string[] Words)[] Answers =
    [
        ("support.sound_answer", ["sound", "hear", "music", "quiet", "ton", "hör", "musik", "laut"]),
        ("support.connection_answer", ["connection", "offline", "lost", "verbindung", "abgebrochen", "verloren"]),
        ("support.jackpot_answer", ["jackpot"]),
        ("support.jokers_answer", ["joker"]),
        ("support.money_answer", ["money", "cash", "euro", "geld", "auszahl"]),
        ("support.level_answer", ["level", "lock", "gesperrt", "schloss"]),
        ("support.safe_answer", ["account", "device", "password", "konto", "gerät", "passwort", "chip"]),
    ];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("fresh-desk/setRecoveryId", call =>
        {
            var id = call.RequiredText("recoveryId");
            if (id.Length > 100) throw new Refusal(Refusal.BadRequest, "This is no recovery id.");
            host.Players.Remember(call.Player, "support-id", new Recovery(id));
            return null;
        });
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            if (host.Players.Recall<Recovery>(call.Player, "support-id") is { } known) heartbeat["user"]!["freshDeskRecoveryId"] = known.Id;
        };
        // Messages with a slug come from the support; the player's own have none and don't count.
        host.Answer("support-chat/unread", call => new { unread = Arrived(Of(call.Player)).Skip(Of(call.Player).Read).Count(message => message.Slug != null) });
        host.Answer("support-chat/read", call => Read(call.Player, Of(call.Player)));
        host.Answer("support-chat/write", Write);
    }

    private object Write(Call call)
    {
        var text = call.RequiredText("text").Trim();
        if (text.Length is 0 or > LongestMessage) throw new Refusal(Refusal.BadRequest, "A message has up to 500 letters.");
        // The first entry with a matching word wins: a text with both "lost" and "password" gets
        // the connection answer, which stands earlier. Without a match the default tuple leaves
        // the slug null, which leads to the unknown answer and no question afterwards.
        var slug = Answers.FirstOrDefault(answer => answer.Words.Any(word => text.Contains(word, StringComparison.OrdinalIgnoreCase))).Slug;
        var talk = Of(call.Player);
        // Whoever writes again needs no question whether he was helped.
        var before = talk.Messages.Where(message => message.At <= _host.Now || message.Slug != "supportchat.helped");
        // With an adviser both messages can carry the same time; the sort below is stable, so the
        // text stays ahead of its answer.
        Message[] now = [new(text, null, _host.Now), new(null, slug ?? "supportchat.unknown", _host.Now + (talk.HasAdviser ? TimeSpan.Zero : TimeToAnswer))];
        if (slug != null) now = [.. now, new(null, "supportchat.helped", _host.Now + TimeToAskBack)];
        return Read(call.Player, talk with { Messages = [.. before.Concat(now).OrderBy(message => message.At)] });
    }

    private object Read(Player player, Conversation talk)
    {
        // Messages not yet due count too, and the oldest are dropped: of 102, the first two. This
        // shifts the positions, so the seen count has to be taken afterwards.
        var surplus = Math.Max(0, talk.Messages.Length - MostMessages);
        if (surplus > 0) talk = talk with { Messages = talk.Messages[surplus..] };
        var seen = Arrived(talk).ToArray();
        _host.Players.Remember(player, nameof(SupportChat), talk with { Read = seen.Length });
        return new { messages = seen.Select(message => new { message.Text, message.Slug }) };
    }

    private IEnumerable<Message> Arrived(Conversation talk) => talk.Messages.Where(message => message.At <= _host.Now);

    private Conversation Of(Player player)
    {
        // It begins with a greeting, which nobody needs a badge for.
        var talk = _host.Players.Recall<Conversation>(player, nameof(SupportChat)) ?? new([new(null, "supportchat.hello", DateTimeOffset.UnixEpoch)], 1);
        if (talk.HasAdviser || !_host.Feature<Loyalty>().HasAdviser(player)) return talk;
        // Sorting puts the introduction ahead of answers still to come, and the flag stored with
        // it keeps it from being added again.
        talk = talk with { Messages = [.. talk.Messages.Append(new(null, "supportchat.adviser", _host.Now)).OrderBy(message => message.At)], HasAdviser = true };
        _host.Players.Remember(player, nameof(SupportChat), talk);
        return talk;
    }

    private sealed record Recovery(string Id);
    private sealed record Message(string? Text, string? Slug, DateTimeOffset At);

    /// <param name="HasAdviser">She has introduced herself.</param>
    private sealed record Conversation(Message[] Messages, int Read, bool HasAdviser = false);
}
