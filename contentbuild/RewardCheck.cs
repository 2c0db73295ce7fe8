using System.Text.RegularExpressions;
using Engine;

namespace ContentBuild;

/// <summary>Every kind of reward needs a picture and a name, or the player wins a nameless gift.</summary>
internal static partial class RewardCheck
{
    private const string Pictures = "rewards/pictures.xml", Texts = "rewards/texts.ini";

    public static IEnumerable<Mistake> Run(string content, IReadOnlySet<string> assets, IReadOnlySet<string> texts)
    {
        // Templates and lists lie there as well. A factor has a picture of its own, but seldom a name.
        var pictured = assets.Where(asset => asset.StartsWith("rewards/", StringComparison.Ordinal) && !File.Exists(Path.Combine(content, asset + ".xml")))
            .ToLookup(asset => Factor().Replace(asset["rewards/".Length..], ""));
        foreach (var kind in pictured)
            if (!texts.Contains("rewards." + kind.Key))
                yield return At(content, Pictures, $"\"{kind.Key}", $"The reward \"{kind.Key}\" has no name. Write rewards.{kind.Key} = English | German in {Texts}.");
        foreach (var text in texts.Where(text => text.StartsWith("rewards.", StringComparison.Ordinal) && text != "rewards.booster_spins"))
            if (!pictured.Contains(Factor().Replace(text["rewards.".Length..], "")))
                yield return At(content, Texts, text + " ", $"The reward \"{text["rewards.".Length..]}\" has no picture. Add it to {Pictures}.");
    }

    private static Mistake At(string content, string file, string named, string message)
    {
        var path = Path.Combine(content, file);
        int line = File.Exists(path) ? Array.FindIndex(File.ReadAllLines(path), text => text.Contains(named, StringComparison.Ordinal)) : 0;
        return new Mistake(file, Math.Max(0, line) + 1, 1, message);
    }

    [GeneratedRegex(@"_x[\d.]+$")]
    private static partial Regex Factor();
}
