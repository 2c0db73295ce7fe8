/*
 * Feeds the client damaged server answers and damaged local files and checks that it carries on.
 * For answers, a real one is recorded first, DamageEachMember makes variants of it, and each is
 * served in turn while the player's identity must stay the same. For files, each stored one is
 * spoilt in three ways, with a full start after each.
 */
using Backend.Core;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Network.Endpoints.Games;
using Source.Network.Endpoints.Init;
using Source.Network.Endpoints.Login;
using Source.Utils;

namespace Tests.Core;

public class DamageTests
{
    /// <summary>The answer with each of its members damaged in turn, and what was done. One entry stands for a whole list, or table.</summary>
    internal static IEnumerable<(string Damage, JObject Answer)> DamageEachMember(JObject answer)
    {
        var root = (JObject)answer.DeepClone();
        // The status is kept out of the damage and put back as 200 on each copy, so the client
        // takes the answer for a success and reads its members.
        root.Remove("status");
        // Lists and tables are cut to one entry to keep the number of variants small. ToList is
        // needed because the tree changes during the loop.
        foreach (var list in root.Descendants().OfType<JArray>().ToList())
            while (list.Count > 1) list.Last!.Remove();
        foreach (var table in root.Descendants().OfType<JObject>().Where(IsTable).ToList())
            while (table.Count > 1) table.Last!.Remove();
        // Properties are skipped, as their values come up themselves. Each value gets four
        // damages; an integer gets -5 in place of an empty object.
        foreach (var member in root.Descendants().Where(token => token is not JProperty))
            foreach (var damage in (string[])["null", "[null]", "\"\"", member.Type == JTokenType.Integer ? "-5" : "{}"])
            {
                var copy = (JObject)root.DeepClone();
                copy.SelectToken(member.Path)!.Replace(JToken.Parse(damage));
                copy.AddFirst(new JProperty("status", 200));
                yield return ($"{member.Path} = {damage}", copy);
            }
    }

    /// <summary>
    /// A table is an object whose values are all objects with the same member names in the same
    /// order. {"a":{"id":1},"b":{"id":2}} gives "id" once and counts; a plain value gives null and
    /// an empty object gives nothing, so neither counts.
    /// </summary>
    private static bool IsTable(JObject data) =>
        data.PropertyValues().Select(entry => entry is JObject row ? string.Join(' ', row.Properties().Select(member => member.Name)) : null).Distinct().ToList() is [not null];

    [Theory]
    [InlineData("init")]
    [InlineData("quickSignup")]
    [InlineData("heartbeat")]
    [InlineData("games/getAllGames")]
    [InlineData("games/lobbyClusters")]
    [InlineData("play")]
    public void A_damaged_member_costs_itself_or_the_answer_but_never_the_player(string path)
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // Playing needs a game from this list.
        ClientWorld.Await(new GamesRequest().RequestAsync());
        ClientWorld.Scenes.HasLobby = true;
        var data = App.Instance.Data;
        Func<Task> ask = path switch
        {
            "init" => () => new InitRequest("").RequestAsync(),
            "quickSignup" => () => new DeviceLoginRequest().RequestAsync(),
            "heartbeat" => () => App.Instance.Session.LoadSessionDataAsync(),
            "games/getAllGames" => () => new GamesRequest().RequestAsync(),
            "games/lobbyClusters" => data.ContentControl.ReloadClustersAsync,
            _ => PlayAsync,
        };
        var answer = "";
        // Spoil hands the text back unchanged; it only records the genuine answer.
        world.Backend.Faults.Add(new Fault(path) { Spoil = text => answer = text });
        Ask();
        var player = (data.User.Id, data.User.DeviceId);

        foreach (var (_, damaged) in DamageEachMember(JObject.Parse(answer)))
        {
            // The former fault goes first, so just one damage is in force.
            world.Backend.Faults.Clear();
            world.Backend.Faults.Add(new Fault(path) { Body = damaged.ToString(Formatting.None) });
            Ask();
            Assert.Equal(player, (data.User.Id, data.User.DeviceId));
        }
        Assert.Empty(world.Failures);

        void Ask()
        {
            var answered = ask();
            ClientWorld.RunUntil(() => answered.IsCompleted && !App.Instance.Api.IsBusy);
            // Throws here if the request itself failed.
            answered.GetAwaiter().GetResult();
        }
        // Turns the callback into a task. If a damaged answer kept the callback from coming,
        // RunUntil would time out.
        Task PlayAsync()
        {
            var answered = new TaskCompletionSource();
            data.Games.CreateGameSession(data.Games.Games[0].Id, _ => answered.SetResult(), 0);
            return answered.Task;
        }
    }

    [Fact]
    public void Whatever_is_damaged_on_the_device_the_client_starts()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        Start();
        App.Instance.Data.Games.AddGameToPlayedHistory(App.Instance.Data.Games.Games[0]);
        // The fixed seed gives the same sequence of random bytes in each run.
        var random = new Random(5);
        foreach (var file in Directory.GetFiles(LocalStorage.Root, "*", SearchOption.AllDirectories))
        {
            var bytes = File.ReadAllBytes(file);
            // Replaces bytes 25, 75, 125 and so on; a file of 25 bytes or fewer stays as it is.
            var flipped = bytes.Select((letter, i) => i % 50 == 25 ? (byte)random.Next(256) : letter).ToArray();
            // Empty, cut in half, and scattered wrong bytes. The file is not restored afterwards,
            // so damage can add up over the files.
            foreach (var damaged in new[] { [], bytes[..(bytes.Length / 2)], flipped })
            {
                File.WriteAllBytes(file, damaged);
                LocalStorage.Root = LocalStorage.Root; // forgets the settings, as a new process
                Start();
                // No favourite was ever set, so damage must not invent one; the one played game
                // may survive or be lost.
                Assert.Empty(App.Instance.Data.Games.LocalFavorites);
                Assert.InRange(App.Instance.Data.Games.PlayedGamesHistory.Count, 0, 1);
            }
        }

        static void Start()
        {
            ClientWorld.Start();
            ClientWorld.RunUntilStarted();
        }
    }
}
