/*
 * Checks small helpers that need no scene: times, INI and JSON reading, enum names, flags,
 * digests, deep copies, text icons and device ids. Most tests call a static helper and compare its
 * result directly. Only the countdown test changes shared state, the clock of UnixTime, and puts
 * it back afterwards.
 */
using System.Runtime.Serialization;
using Newtonsoft.Json.Linq;
using Plugins.NativeLibrary;
using Source.Utils;

namespace Tests.Foundation;

public class UtilitiesTests
{
    /// <summary>
    /// The wire name differs from the member's name, and None holds 0, the value an unknown name
    /// falls back to.
    /// </summary>
    private enum Store
    {
        None,
        [EnumMember(Value = "play-store")] PlayStore,
    }

    [Fact]
    public void UnixTimesGoThereAndBack()
    {
        var now = DateTime.Now;
        // Stamps count whole seconds, so the fraction is cut off first; otherwise the way back
        // could not give the same time.
        var local = now.AddTicks(-(now.Ticks % TimeSpan.TicksPerSecond));
        int stamp = UnixTime.ToTimestamp(local);
        Assert.Equal(new DateTimeOffset(local).ToUnixTimeSeconds(), stamp);
        // A time without a kind is taken as local.
        Assert.Equal(stamp, UnixTime.ToTimestamp(DateTime.SpecifyKind(local, DateTimeKind.Unspecified)));
        Assert.Equal(local, UnixTime.ToDateTime(stamp));
        // Milliseconds are cut towards zero: -1999 gives -1, not -2.
        Assert.Equal((1, -1), (UnixTime.FromMilliseconds(1999), UnixTime.FromMilliseconds(-1999)));
        // The distance of 4,000,000,000 is beyond the range of int, so the subtraction must not be
        // done in int.
        Assert.Equal(TimeSpan.FromSeconds(4_000_000_000), UnixTime.Difference(-2_000_000_000, 2_000_000_000));
    }

    /// <summary>
    /// A clock that stands still in a zone built by hand, which makes the result independent of the
    /// machine's zone and its data. The zone is one hour ahead of UTC and two in summer; week 5 in
    /// the rules means the last Sunday of the month.
    /// </summary>
    private sealed class Berlin(DateTimeOffset now) : TimeProvider
    {
        private static readonly TimeZoneInfo Zone = TimeZoneInfo.CreateCustomTimeZone("B", TimeSpan.FromHours(1), "B", "B", "B",
        [
            TimeZoneInfo.AdjustmentRule.CreateAdjustmentRule(DateTime.MinValue.Date, DateTime.MaxValue.Date, TimeSpan.FromHours(1),
                TimeZoneInfo.TransitionTime.CreateFloatingDateRule(new DateTime(1, 1, 1, 2, 0, 0), 3, 5, DayOfWeek.Sunday),
                TimeZoneInfo.TransitionTime.CreateFloatingDateRule(new DateTime(1, 1, 1, 3, 0, 0), 10, 5, DayOfWeek.Sunday)),
        ]);

        public override TimeZoneInfo LocalTimeZone => Zone;
        public override DateTimeOffset GetUtcNow() => now;
    }

    [Fact]
    public void ACountdownIsRightAcrossAChangeOfClocks()
    {
        // Noon UTC on the day before the clocks go back. That is 14 o'clock locally, and a day
        // later it is 13, so subtracting wall clock times would give 23 hours instead of 24.
        var now = new DateTimeOffset(2026, 10, 24, 12, 0, 0, TimeSpan.Zero);
        var clock = UnixTime.Clock;
        UnixTime.Clock = new Berlin(now);
        try
        {
            var end = UnixTime.ToDateTime((int)now.AddDays(1).ToUnixTimeSeconds());
            Assert.Equal(TimeSpan.FromDays(1), end - UnixTime.Now);
            Assert.Equal((14, 13), (UnixTime.ToWallClock(UnixTime.Now).Hour, UnixTime.ToWallClock(end).Hour));
        }
        finally
        {
            UnixTime.Clock = clock;
        }
    }

    /// <summary>
    /// Keys get their section as a prefix and lose the spaces around them. The first b wins over
    /// the second, and the comment, the line with two equals signs, the open bracket and the plain
    /// word yield nothing.
    /// </summary>
    [Fact]
    public void IniLinesThatMakeNoSenseArePassedOver() =>
        Assert.Equal(
            new Dictionary<string, string> { ["a"] = "1", ["s.b"] = "2" },
            IniReader.Read("a=1\r\n[s]\n b = 2\nb=3\n; x=4\nc=d=e\n[\nplain"));

    [Fact]
    public void JsonTreesMergeAndKeepWhatCameFirst()
    {
        var root = new JTokenNode();
        root.Append("features", JObject.Parse("{x: 1, list: [1, 2], late: null}"));
        // The second tree adds y and replaces the null of late, but x keeps its 1 although an
        // object arrives for it. The text '3' is later read as a number because the default given
        // is one.
        root.Append("features", JObject.Parse("{x: {deeper: 2}, y: '3', late: {z: true}}"));
        var features = root["features"]!;
        Assert.Equal((1, 3, 9), (features.GetValueFrom("x", 9), features.GetValueFrom("y", 9), features.GetValueFrom("missing", 9)));
        Assert.True(features["late"]!.GetValueFrom("z", false));
        Assert.Equal(2, features.GetValueFrom("list", new JArray()).Count);
        Assert.Null(root["missing"]);
        // Asking a plain value for children throws, whereas a missing name gives null.
        Assert.Throws<InvalidCastException>(() => features["x"]);
    }

    [Fact]
    public void WireNamesFindTheirMember()
    {
        Assert.Equal(Store.PlayStore, TavoUtils.GetValueFromEnumMember<Store>("play-store"));
        // Case counts. An unknown name gives the default value, and so does a type that is no
        // enum.
        Assert.Equal(Store.None, TavoUtils.GetValueFromEnumMember<Store>("Play-Store"));
        Assert.Equal(0, TavoUtils.GetValueFromEnumMember<int>("x"));
    }

    [Fact]
    public void FlagsDigestsAndAddresses()
    {
        // 5 is 4 + 1, so 4 is set and 2 is not. A flag of 0 counts as not set, which a plain
        // comparison of (5 & 0) with 0 would get wrong.
        Assert.Equal((true, false, false), (FlagsHelper.IsSet(5, 4), FlagsHelper.IsSet(5, 2), FlagsHelper.IsSet(5, 0)));
        Assert.Equal(4, FlagsHelper.Unset(FlagsHelper.Set(4, 3), 3));
        Assert.Equal("d41d8cd98f00b204e9800998ecf8427e", Encryption.GetMD5Hash(""));
        Assert.Equal("a9993e364706816aba3e25717850c26c9cd0d89d", Encryption.GetSHA1Hash("abc"));
        // The slash in the id must be escaped, or it would split the path.
        Assert.EndsWith(
            "/embed/a%2Fb?modestbranding=1&playsinline=1&autoplay=1&start=30&controls=0",
            TavoUtils.YoutubeVideoIDtoEmbeddedURL("a/b", true, false, false, 30));
        Assert.True(TavoUtils.IsAction(typeof(Action<int, string>)) && !TavoUtils.IsAction(typeof(Func<int>)));
    }

    [Fact]
    public void CopiesShareNothing()
    {
        var original = new List<int[]> { new[] { 1 } };
        var copy = TavoUtils.SerializableDeepCopy(original);
        // Changes the inner array; a copy of the list alone would share it and show 2.
        original[0][0] = 2;
        Assert.Equal(1, copy[0][0]);
    }

    [Fact]
    public void IconsAreTagsOfTheTextRenderer()
    {
        Assert.Equal("<sprite=\"bigchips\" name=\"gold\">", TextIcons.Chip("gold"));
        // The closing size of 100% keeps the text after the icon from being enlarged.
        Assert.Equal("<size=150%><voffset=-0.13em><sprite=\"common\" name=\"joker\"></voffset><size=100%>", TextIcons.JokerBig);
        Assert.Contains("\"trophy\" color=\"#999999\">", TextIcons.TrophyPremiumShopUnavailable);
        Assert.Contains("diamond", TextIcons.GetLoyaltySymbol(8));
        // Levels 0 and 9 and a reward name in the wrong case give empty text instead of a broken
        // tag.
        Assert.Equal(("", "", ""), (TextIcons.GetLoyaltySymbol(0), TextIcons.GetLoyaltySymbol(9), TextIcons.GetRewardSymbol("Joker")));
    }

    [Fact]
    public void EachApplicationHasItsOwnLastingDeviceId()
    {
        var id = new NativeBridge().GetDeviceId("a");
        // A second bridge must give the same id, so it cannot live in the instance.
        Assert.Equal((32, id), (id.Length, new NativeBridge().GetDeviceId("a")));
        Assert.NotEqual(id, new NativeBridge().GetDeviceId("b"));
    }
}
