namespace Source.Core.L10n;

/// <summary>Values for the placeholders of a text, in the order in which they were first named.</summary>
public sealed class TextReplacement
{
    public TextReplacement() { }
    public TextReplacement(string replacementKey, string? replacementValue) => AddOrReplace(replacementKey, replacementValue);

    public OrderedDictionary<string, string?> ReplacementKeys { get; } = [];

    public void AddOrReplace(string replacementKey, string? replacementValue) => ReplacementKeys[replacementKey] = replacementValue;
}
