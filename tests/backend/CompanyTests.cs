/*
 * Checks the scores and deeds that Company yields, with fixed times passed in instead of a clock.
 * What is expected therefore depends on the arguments alone. A newly made instance must give the
 * same score as the one asked throughout, so an answer may not hang on earlier calls.
 */
using Backend.Core;

namespace Tests.Backend;

public class CompanyTests
{
    private static readonly DateTimeOffset Start = new(2026, 5, 1, 12, 0, 0, TimeSpan.Zero);
    private readonly Company _company = new();

    [Fact]
    public void Scores_only_grow_and_are_the_same_for_everybody_who_asks()
    {
        foreach (var who in _company.All)
        {
            // Seconds -1 to 1198: the first lies before the start and has to score 0, the last is
            // what course[^1] holds.
            var course = Enumerable.Range(-1, 1200).Select(second => _company.Score(who, Start, Start.AddSeconds(second), 60)).ToList();
            Assert.Equal(0, course[0]);
            Assert.Equal(course.Order(), course);
            // Twenty minutes at 60 a minute are about 1200; nobody stands still, and nobody runs away.
            Assert.InRange(course[^1], 300, 2500);
            Assert.Equal(course[^1], new Company().Score(who, Start, Start.AddSeconds(1198), 60));
        }
    }

    [Fact]
    public void Not_always_the_same_one_leads()
    {
        var leaders = Enumerable.Range(0, 20).Select(day => Start.AddDays(day))
            .Select(from => _company.All.MaxBy(who => _company.Score(who, from, from.AddHours(1), 1000)));
        Assert.True(leaders.Distinct().Count() > 3);
    }

    [Fact]
    public void What_happened_stays_as_it_was_told_while_the_clock_goes_on()
    {
        var every = TimeSpan.FromMinutes(10);
        var before = _company.Latest("jackpot", every, Start, 20);
        var after = _company.Latest("jackpot", every, Start.AddHours(1), 20);
        Assert.All(before, deed => Assert.True(deed.At <= Start));
        Assert.Equal(20, after.Count);
        // An hour at one deed in ten minutes pushes about six old ones out of the twenty, so ten
        // are compared, which leaves a margin.
        Assert.Equal(before.Take(10), after.Where(deed => deed.At <= Start).Take(10));
    }
}
