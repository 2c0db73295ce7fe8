using Source.Core.L10n;

namespace Source.Core.Localization;

/// <summary>A text that is looked up at every read, so that it follows the player's language.</summary>
public sealed class Translation(LocalizationManager instance, string slug, TextReplacement? repl = null)
{
    public string Slug { get; set; } = slug;
    public LocalizationManager Localization { get; } = instance;
    public TextReplacement? Replacements { get; set; } = repl;
    public string Text => Localization.GetTranslatedText(Slug, Replacements);
}
