/*
 * Checks FramePace with frames of 20 ms, asked first far too often and then too late.
 */
using Engine;

namespace Tests.Engine;

public class FramePaceTests
{
    [Fact]
    public void EarlyFramesLeaveNoPauseBehindAndALateOneIsMadeUpFor()
    {
        const double Frame = 0.02;
        var pace = new FramePace(0);
        double now = 0;
        for (; now < 1; now += 0.001) pace.Next(now, Frame);
        // If each of the thousand calls had booked a frame, this would be some 20 seconds ahead.
        Assert.InRange(pace.Next(now, Frame), now, now + Frame);

        double due = pace.Next(now + Frame, Frame);
        // Asked 15 ms late, it still answers 20 ms after the last due time.
        Assert.Equal(due + Frame, pace.Next(due + 0.015, Frame), 6);
    }
}
