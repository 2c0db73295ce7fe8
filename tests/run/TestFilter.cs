using Xunit.Abstractions;

namespace Tests.Run;

/// <summary>Chooses tests as "dotnet test" does: a part of the full name, or "DisplayName~text", with "=", "!=", "~", "!~", "&" and "|".</summary>
internal sealed class TestFilter
{
    private static readonly string[] Signs = ["!=", "!~", "=", "~"];

    private readonly List<Func<ITestCase, bool>> _conditions;

    private TestFilter(string text) => (Text, _conditions) = (text.Trim(), text.Split('&').Select(ReadCondition).ToList());

    public string Text { get; }

    /// <returns>What "|" separates: each chooses tests of its own.</returns>
    /// <exception cref="FormatException">The filter makes no sense.</exception>
    public static List<TestFilter> Read(string filter) => filter.Split('|').Select(choice => new TestFilter(choice)).ToList();

    public bool Fits(ITestCase test) => _conditions.TrueForAll(condition => condition(test));

    private static Func<ITestCase, bool> ReadCondition(string text)
    {
        text = text.Trim();
        if (text.Length == 0) throw new FormatException("A filter has an empty part.");
        // The data of a row may hold such signs, too, so the first one counts.
        var sign = Signs.Where(text.Contains).OrderBy(sign => text.IndexOf(sign, StringComparison.Ordinal)).ThenByDescending(sign => sign.Length).FirstOrDefault();
        if (sign == null) return test => Has(test.FullName(), text);
        var parts = text.Split(sign, 2);
        Func<ITestCase, string> name = parts[0].Trim() switch
        {
            "FullyQualifiedName" => TestCases.FullName,
            "DisplayName" => test => test.DisplayName,
            var other => throw new FormatException($"Tests are chosen by FullyQualifiedName or DisplayName, not by \"{other}\"."),
        };
        var wanted = parts[1].Trim();
        return sign switch
        {
            "=" => test => name(test) == wanted,
            "!=" => test => name(test) != wanted,
            "~" => test => Has(name(test), wanted),
            _ => test => !Has(name(test), wanted),
        };
    }

    private static bool Has(string name, string part) => name.Contains(part, StringComparison.OrdinalIgnoreCase);
}
