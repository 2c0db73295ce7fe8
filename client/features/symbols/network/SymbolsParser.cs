/*
 * Writes the parts of a pushed message into Feature.Instance and calls SetDirty once at the end.
 * Books and config are taken whenever they can be read; the parts checked with Has also need a
 * version that IsNews accepts. A part that is absent leaves its share of the album alone.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.Symbols.Network.Response;

namespace Source.Features.Symbols.Network;

/// <summary>Takes over the parts of the album that the backend pushes.</summary>
public sealed class SymbolsParser : IMessageParser
{
    public void ParseMessage(JObject data)
    {
        var album = Feature.Instance;
        if (data["payload"] is not JObject payload) return;
        if (Read<List<ConfigResponse.BookConfig>>("books") is { } books) album.SetBooks(books);
        if (Read<ConfigResponse.Configuration>("config") is { } config) album.SetConfig(config);
        if (Has("userBooks")) album.SetUserBooks(Read<List<UserBook>>("userBooks"));
        if (Has("userChapters")) album.SetUserChapters(Read<List<UserChapter>>("userChapters"));
        if (Has("userCards")) album.SetUserCards(Read<List<UserCard>>("userCards"));
        if (Has("boosterPacks")) album.SetUserBoosters(Read<List<UserBooster>>("boosterPacks"));
        if (Has("leaderboards")) album.SetLeaderboards(Read<Dictionary<int, GetResponse.RaceRanks>>("leaderboards"));
        // Comes after the user's books and chapters, so that the rewards land on those just set.
        Read<GetResponse.CompletionRewards>("completionRewards")?.WriteTo(album.UserBooks, album.UserChapters);
        if (Has("quickwins") && payload["quickwins"] is JObject quickWins) album.UpdateQuickWins(quickWins);
        album.SetDirty();

        // The key is tested first, so IsNews is not asked about absent parts. A message without a
        // version counts as version 0.
        bool Has(string part) => payload.ContainsKey(part) && album.IsNews(part, payload.Read<long>("version") ?? 0);
        T? Read<T>(string key) where T : class => payload[key]?.ToObject<T>();
    }
}
