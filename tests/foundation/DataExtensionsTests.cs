/*
 * Pins down helpers that read, convert and format plain values, mainly at their edges: null,
 * empty, undefined and out of range. The tests call the helpers directly and stand alone, except
 * that the dictionary test also listens to the static log for warnings.
 */
using System.ComponentModel;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Utils;

namespace Tests.Foundation;

public class DataExtensionsTests
{
    /// <summary>
    /// Declared out of order and with a negative value, so that order of value differs from order
    /// of writing; one member has a description.
    /// </summary>
    private enum Suit
    {
        Hearts = 4,
        [Description("Black leaf")] Spades = 2,
        Clubs = -1,
    }

    [Fact]
    public void DictionaryReadsTakeOnlyTheExactType()
    {
        var warnings = new List<string>();
        void Hear(LogLevel level, string text, object? about) => warnings.Add(text);
        // The event is static, so the handler is taken off in `finally` even when an assertion
        // fails.
        TestLog.LineWritten += Hear;
        try
        {
            var values = new Dictionary<string, object?> { ["level"] = 5L, ["name"] = null };
            Assert.True(values.TryGetValueAs("level", out long level));
            Assert.Equal(5, level);
            // A null value and a missing key both give null without a warning.
            Assert.Null(values.GetValueAs<string>("name"));
            Assert.Null(values.GetValueAs<string>("missing"));
            Assert.Empty(warnings);
            // The value is a boxed long; it is not converted to int, but refused with a warning.
            Assert.False(values.TryGetValueAs("level", out int _));
            Assert.Equal("GetValue failed: value from type 'System.Int64' not from type 'System.Int32'!", Assert.Single(warnings));
        }
        finally
        {
            TestLog.LineWritten -= Hear;
        }
    }

    [Fact]
    public void ValuesAreConvertedOrRefused()
    {
        Assert.Equal(12, "12".GetValue<int>());
        Assert.Equal(2.5f, new JValue("2.5").GetValue<float>());
        Assert.Equal(Suit.Spades, new JValue("Spades").GetValue<Suit>());
        Assert.Equal(7, new JValue(7).GetValue<int?>());
        Assert.Null(JValue.CreateNull().GetValue<string>());
        // Text that is no number and a token that is no simple value fail with different
        // exceptions.
        Assert.Throws<FormatException>(() => "x".GetValue<int>());
        Assert.Throws<InvalidCastException>(() => new JObject().GetValue<int>());
    }

    [Theory]
    [InlineData("1.500", 1, 1.5f)]
    [InlineData("12 345", 12345, 12345)]
    [InlineData("-7", 7, 7)]
    [InlineData("1,5", 1, 15)]
    [InlineData("1.2.3", 1, 0)]
    [InlineData("abc", 0, 0)]
    [InlineData("", 0, 0)]
    [InlineData(null, 0, 0)]
    [InlineData("99999999999", 0, 99999999999f)]
    public void DecoratedNumbersAreRead(string? text, int whole, float exact)
    {
        // ToInt skips blanks and stops at a dot or comma, while ToFloat drops commas: "1,5" gives
        // 1 and 15. Both lose the minus sign. A number too large for int gives 0, as does a second
        // dot for ToFloat.
        Assert.Equal(whole, text.ToInt());
        Assert.Equal(exact, text.ToFloat());
    }

    [Fact]
    public void PercentagesAreClampedAndRounded()
    {
        Assert.Equal((99, 100, 0), (0.999f.ToPercentFloored(), 1.7f.ToPercentFloored(), (-1f).ToPercentFloored()));
        // Halves go to the even neighbour: 12.5 becomes 12 and 37.5 becomes 38.
        Assert.Equal((12, 38), (0.125f.ToPercentRound(), 0.375f.ToPercentRound()));
        Assert.Equal((0, 1), ((-5).ToFloatPercent(), 120.ToFloatPercent()));
        // Angles end up from 0 to below 360. The tiny negative one would round to 360 as a float
        // when 360 is added, and must still give 0.
        Assert.Equal([0, 270, 0, 10, 0], new[] { -360f, -90, 360, 730, -1e-9f }.Select(angle => angle.NormalizeAngle()));
    }

    [Fact]
    public void Texts()
    {
        // Zero is an empty text; 4000 and negative numbers are refused.
        Assert.Equal(("MCMXCIV", ""), (1994.ToRoman(), 0.ToRoman()));
        Assert.Throws<ArgumentOutOfRangeException>(() => 4000.ToRoman());
        Assert.Throws<ArgumentOutOfRangeException>(() => (-1).ToRoman());
        Assert.Equal(("abc", "ab"), ("abcdef".Truncate(3), "ab".Truncate(3)));
        Assert.Equal(("[1, 2]", "[]"), (new[] { 1, 2 }.ToDebugString(), Array.Empty<int>().ToDebugString()));
        Assert.Equal("a-b-", "aXbx".ReplaceInsensitive("x", "-"));
    }

    [Fact]
    public void Collections()
    {
        var set = new HashSet<int> { 2 };
        // False because 2 was already there, yet 1 is still added.
        Assert.False(set.AddRange([1, 2]));
        Assert.Equal([1, 2], set.Order());
        // On a tie, the value met first wins.
        Assert.Equal("A", new[] { "A", "B", "B", "A" }.MostContainedObject());
        Assert.Equal("B", new[] { "A", "B", "B" }.MostContainedObject());
        Assert.Null(Array.Empty<string>().MostContainedObject());
        // How often a value occurs does not matter, just which values there are.
        Assert.True(new[] { 1, 1, 2 }.IsSameContent([1, 2, 2]));
        Assert.False(new[] { 1, 3 }.IsSameContent([1, 2]));
        // The argument is the number of rows, filled one after the other.
        Assert.Equal(new[,] { { 1, 2, 3 }, { 4, 5, 6 } }, new[] { 1, 2, 3, 4, 5, 6 }.ToMatrix(2));
        Assert.Equal([0, 2], new[] { 1, 2, 1 }.FindAllIndexOf(1));
        Assert.Equal((1, -1), (new[] { "a", "b" }.IndexOf("b"), new[] { "a" }.IndexOf("b")));
    }

    [Fact]
    public void EnumerationsGoRoundInOrderOfValue()
    {
        // By value the order is Clubs -1, Spades 2, Hearts 4, and the ends join.
        Assert.Equal((Suit.Spades, Suit.Hearts, Suit.Clubs), (Suit.Clubs.Next(), Suit.Spades.Next(), Suit.Hearts.Next()));
        Assert.Equal((Suit.Hearts, Suit.Clubs), (Suit.Clubs.Prev(), Suit.Spades.Prev()));
        // A value outside the enumeration goes on to the lowest one.
        Assert.Equal(Suit.Clubs, ((Suit)99).Next());
        Assert.Equal("Argument System.Int32 is not an Enum", Assert.Throws<ArgumentException>(() => 5.Next()).Message);
        // Without a description the member's name is used.
        Assert.Equal(("Black leaf", "Hearts"), (Suit.Spades.GetEnumDescription(), Suit.Hearts.GetEnumDescription()));
    }
}
