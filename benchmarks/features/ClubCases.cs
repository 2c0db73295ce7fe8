/*
 * Compares the time to add and show one chat message in a club with 1,000 messages with the same
 * in one with 50. Pushing joins a club and opens its messages once, and both measures then use
 * that open scene. Push swaps the whole chat for one of the wanted length, lets it settle for 30
 * frames and times 40 new messages.
 */
using Engine;
using Newtonsoft.Json;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.Clubs;
using Source.Features.Clubs.Scenes;

namespace Benchmarks;

/// <summary>A club that talks much must not make its chat slow.</summary>
internal static class ClubCases
{
    private const int Runs = 40;

    public static readonly BenchCase[] All = [new("clubs: a pushed message in a chat of 1,000, against one in a chat of 50", 2, Pushing)];

    private static double Pushing()
    {
        using var lobby = new LobbyRun(60);
        LobbyRun.Until(() => Feature.Instance.AvailableLogos.Length > 0);
        Feature.Instance.JoinClub();
        // The popup has to be gone as well as the club joined before the scene is opened.
        LobbyRun.Until(() => Feature.Instance.IsUserInClub && !Feature.HasPopup);
        App.Instance.Scenes.ShowOverlayScene(Feature.MainScene, new SceneParameter("goto", "messages"));
        LobbyRun.Until(() => Scene.FindAnywhere<ClubsScene>() != null);
        return BenchCase.InTurns(() => Push(1000), () => Push(50));
    }

    /// <summary>How long reading it and showing it takes.</summary>
    private static double Push(int messages)
    {
        // A new list each time, so that messages pushed in an earlier turn don't pile up.
        Feature.Instance.Messages = [.. Enumerable.Range(1, messages).Select(Say)];
        for (int i = 0; i < 30; i++) Wait();
        var times = new double[Runs];
        for (int i = 0; i < Runs; i++)
        {
            double start = WorkTime.Now;
            // Ids go on where the chat ends: after 50 messages come 51 to 90.
            Feature.Instance.AddMessage(Say(messages + i + 1));
            Loop.RunFrame(1 / 60.0);
            times[i] = WorkTime.Since(start);
        }
        return times.Order().ElementAt(Runs / 4);
    }

    /// <summary>
    /// The id decides everything: nine senders take turns, and a higher id also has a later time.
    /// </summary>
    private static Message Say(int id) => JsonConvert.DeserializeObject<Message>(
        $$"""{ "messageId": {{id}}, "userId": "companion-00{{id % 9}}", "text": "One more spin, then bed. I mean it. {{id}}", "created": {{1780000000 + id * 60}} }""");

    private static void Wait()
    {
        Loop.RunFrame(1 / 60.0);
        Thread.Sleep(2);
    }
}
