using Engine;
using SDL;
using Tests.Backend;

namespace Tests.Engine;

/// <summary>What the program takes from the player's desktop: his clock, and the place of the window.</summary>
public class DesktopTests
{
    [Fact]
    public void ASystemClockThatIsSetMovesNoCountdown()
    {
        var system = new TestClock();
        var steady = new SteadyClock(system);
        var before = steady.GetUtcNow();
        system.Advance(TimeSpan.FromHours(-9));
        Assert.InRange(steady.GetUtcNow(), before, before.AddHours(1));
    }

    [Theory]
    [InlineData("100 80 1500 900 0", "100 80 1500 900 0")]
    [InlineData("2000 80 1500 900 1", "2000 80 1280 900 1")] // too wide for that screen
    [InlineData("-1450 80 1500 900 0", null)] // a corner is all that would be seen
    [InlineData("200 1400 1500 900 0", null)] // below all screens
    [InlineData("200 -30 1500 900 0", null)] // nobody could reach its title
    [InlineData("100 80 1500", null)]
    [InlineData("", null)]
    public void TheWindowComesBackWhereItCanBeSeen(string written, string? place)
    {
        SDL_Rect[] screens = [new() { w = 1920, h = 1080 }, new() { x = 1920, w = 1280, h = 1024 }];
        Assert.Equal(place, WindowPlace.Read(written)?.On(screens)?.ToString());
    }
}
