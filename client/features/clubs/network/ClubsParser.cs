/*
 * Turns pushed club events into changes of the shared Feature. ParseMessage picks a case by the
 * event's name, Read turns the JSON into objects, and SetDirty at the end announces the result.
 * Parts that are missing or unreadable leave the known state standing. Some events replace whole
 * objects, others change single fields of what is already there, and a few ask the backend for
 * more.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.Clubs.Network.Request;
using Source.Features.Clubs.Network.Response;

namespace Source.Features.Clubs.Network;

/// <summary>What happens in the club while the player is there. What concerns something that is not known yet comes with the next full answer.</summary>
public sealed class ClubsParser : IMessageParser
{
    private static Feature Clubs => Feature.Instance;

    public void ParseMessage(JObject data)
    {
        // Without a payload object nothing is noted, changed or announced.
        if (data["payload"] is not JObject payload) return;
        var news = payload["event"]?.ToString();
        // An answer that is on its way may not know of it. What every round tells comes again soon, and in a busy club nobody would get an answer.
        if (news is not ("challenge-task-progress" or "club-level-progress" or "jackpot-updated")) App.Instance.Api.NoteChange(ApiEndpoints.GETClub);
        switch (news)
        {
            case "challenge-created" or "challenge-finished" or "challenge-task-finished":
                // News of a challenge older than the known one is dropped, so a late message
                // cannot bring it back.
                if (Read<ClubChallenge>(payload["challenge"]) is not { } changed || changed.IsBefore(Clubs.Challenge)) break;
                // Has to come before the assignment, after which the old challenge is no longer to
                // be had from Clubs.
                changed.Keep(Clubs.Challenge);
                Clubs.Challenge = changed;
                break;
            case "challenge-task-progress":
                UpdateProgress(payload);
                break;
            case "challenge-vault-updated":
                // Vault.Later chooses between the known vault and the new one, so the message does
                // not simply overwrite it.
                if (Clubs.Challenge is { } challenge && Read<Vault>(payload["challenge"]?["vault"]) is { } vault) challenge.vault = Vault.Later(challenge.vault, vault);
                break;
            case "user-request-confirmed" or "user-request-refused" or "user-dismissed":
                if (Read<ClubGetResponse.Root>(payload["data"]) is { } all) Clubs.SetUserClub(all);
                break;
            case "user-joined" or "user-join-request":
                if (Read<Member>(payload["user"]) is { } newcomer) Clubs.AddMember(newcomer);
                break;
            case "user-left":
                if (Read<Member>(payload["user"]) is { } gone) Clubs.RemoveMember(gone);
                break;
            case "user-updated":
                if (Read<Member>(payload["user"]) is not { } member) break;
                // While the player is banned, news of other members is ignored; news of himself
                // makes the client ask for the whole state.
                if (Clubs.MyStatus != Member.UserStatus.Banned) Clubs.UpdateMember(member);
                else if (member.userId == Clubs.Me.userId) new ClubGetRequest().Request();
                break;
            case "club-updated" or "club-level-achieved":
                UpdateClub(payload);
                break;
            case "club-rank-achieved":
                UpdateClub(payload);
                if (Read<ClubRank[]>(payload["rankPath"]) is { } ranks) Clubs.AllRanks = ranks;
                // A rank may bring new signs.
                new GetClubOptionsRequest().Request();
                break;
            case "club-level-progress":
                // A number that is missing counts as 0 here, unlike in the jackpot's update, where
                // the old value stays.
                if (payload["club"] is JObject progress) Clubs.MyClub?.SetRankProgress(progress.Read<int>("rankProgress") ?? 0, progress.Read<int>("rankLevelProgress") ?? 0);
                break;
            case "message-new":
                if (Read<Message?>(payload["message"]) is { } message) Clubs.AddMessage(message);
                break;
            case "jackpot-started":
                if (Read<Jackpot>(payload["jackpot"]) is { } started) Clubs.ClubJackpot = started;
                break;
            case "jackpot-updated":
                // Changes the known jackpot in place, so its game and history stay. With 500 known
                // and no amount in the message, it remains 500; the payout is treated alike.
                if (Clubs.ClubJackpot is { } jackpot && payload["jackpot"] is JObject grown)
                    (jackpot.amount, jackpot.payout) = (grown.Read<long>("amount") ?? jackpot.amount, Read<Jackpot.Payout>(grown["payout"]) ?? jackpot.payout);
                break;
            case "purchase-message-request":
                Log.Warning("'purchase-message-request' not implemented!");
                break;
            default:
                Log.Error($"Clubs socket message not handled! ({news})");
                break;
        }
        // Reached by every event that has a payload, even one that changed nothing or is unknown.
        Clubs.SetDirty();
    }

    private static void UpdateClub(JObject payload)
    {
        if (Read<Club>(payload["club"]) is { } club) Clubs.MyClub = club;
    }

    private static void UpdateProgress(JObject payload)
    {
        if (Clubs.Challenge is not { } challenge) return;
        challenge.bestContributors = Read<string[]>(payload["challenge"]?["bestContributors"]) ?? challenge.bestContributors;
        // A missing taskId becomes -1, which is meant to match no task. A task that is found keeps
        // its progress if the message has none.
        if (payload["task"] is JObject task && challenge.GetTaskById(task.Read<int>("taskId") ?? -1) is { } known) known.progress = task.Read<int>("progress") ?? known.progress;
    }

    /// <summary>None when it is missing or makes no sense.</summary>
    private static T? Read<T>(JToken? token)
    {
        try
        {
            // Only objects and arrays are converted. A missing token, a JSON null or a plain value
            // gives the default without a warning, so "bestContributors": null keeps the old list.
            return token is JContainer ? token.ToObject<T>() : default;
        }
        catch (JsonException e)
        {
            Log.Warning("Unreadable news of a club: " + e.Message);
            return default;
        }
    }
}
