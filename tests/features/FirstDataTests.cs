using Backend.Core;
using Source.Core;
using Tests.Core;

namespace Tests.Features;

/// <summary>What features ask for at the start. Who asks for something new there is tested by that.</summary>
public class FirstDataTests
{
    [Theory]
    [InlineData("status=500")]
    [InlineData("status=503")]
    [InlineData("drop=before")]
    public void Each_first_answer_may_fail_once(string fault)
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AwakeAfterStartup };
        var common = Start(world);
        world.Backend.Change(App.Instance.UserId, player =>
        {
            while (player.Level < 200) player.Advance(Levels.Cost(player.Level));
        });
        world.Features.AddRange(AppScene.Features);
        var asked = Start(world).Except(common).Where(path => !Tells.Any(path.StartsWith)).ToList();
        Refresh(world);
        var offered = Offered;
        Assert.True(asked.Count > 20, "The start asks for nothing.");

        foreach (var path in asked) world.Backend.Faults.Add(Fault.Parse($"{path} {fault} times=1"));
        var heard = Start(world);
        // At least two, for what is asked only after another answer. Broken connections are tried again by themselves, seconds later.
        for (int heartbeats = 0; heartbeats < 2 || heartbeats < 8 && Unanswered().Any(); heartbeats++)
            heard.AddRange(Refresh(world));
        Assert.Empty(Unanswered());
        Assert.Equal(offered, Offered);
        Assert.DoesNotContain("common/scenes/Error", ClientWorld.Scenes.Shown.Select(shown => shown.Address));

        IEnumerable<string> Unanswered() => asked.Where(path => heard.Count(path.Equals) < 2);
    }

    /// <summary>Here nobody waits for an answer, or not for a first one.</summary>
    private static readonly string[] Tells = ["socket.io", "localstore", "offers/trigger"];

    private static string[] Offered => [.. App.Instance.Teasers.Features.Select(feature => $"{feature.FeatureName} {feature.HasNotification}").Order()];

    private static List<string> Refresh(ClientWorld world) =>
        [.. world.Listen(() => ClientWorld.RunFrame(3)), .. world.Listen(() => ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync()))];

    /// <summary>Starts anew, and tells what the backend was asked for.</summary>
    private static List<string> Start(ClientWorld world) => world.Listen(() =>
    {
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        // What the lobby does not need is asked for when it stands.
        ClientWorld.RunFrame(10);
    });
}
