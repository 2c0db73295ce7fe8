using Source.Core;
using static Source.Core.Session.SessionResultType;

namespace Tests.Core;

public class SessionTests
{
    [Fact]
    public void The_first_start_signs_a_guest_in_and_the_next_one_keeps_the_session()
    {
        using var world = new ClientWorld();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        var (player, session) = (App.Instance.Data.User.Id, App.Instance.Session.SessionId);

        world.Start();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        Assert.Equal((player, session), (App.Instance.Data.User.Id, App.Instance.Session.SessionId));
    }
}
