/*
 * Fetches a translation by its slug and writes it, between prefix and suffix, into the text
 * component of the same object. Changes of slug, prefix, suffix, replacements or locale run
 * through UpdateText, which stores the translated string and then writes the shown text. Where
 * several of these components share an object, each keeps its own string, and whichever updates
 * writes the lines of them all into the common text field. The translation is looked up on first
 * use, so values can be set before there is an application object.
 */
using System.Text.RegularExpressions;
using Source.Core.L10n;
using Source.Core.Localization;

namespace Source.Components.Common;

/// <summary>Puts a translation into the text of its object and follows the player's language. Several on one object make several lines.</summary>
public class LocalizedText : Component
{
    [TextKey] public string translationSlug = "";
    public string prefix = "", suffix = "";

    private string _internalText = "";
    private Translation? _translation;
    private Text? _textField;
    private LocalizedText[]? _siblings;

    public Text? TextField => _textField ??= GetComponent<Text>();
    /// <summary>
    /// Looked up once and kept. The list includes this component, hence the comparison with 1
    /// below.
    /// </summary>
    public LocalizedText[] Siblings => _siblings ??= SceneObject.GetComponents<LocalizedText>();
    public bool IsMultiLine => Siblings.Length > 1;

    public string TranslationSlug
    {
        get => translationSlug;
        set
        {
            translationSlug = value;
            // If nothing was fetched before, the getter already looks up the new slug. Without a
            // translation only the field changes, and a later lookup uses it.
            if (Translation is not { } translation) return;
            translation.Slug = value;
            UpdateText();
        }
    }

    public string Prefix
    {
        get => prefix;
        set
        {
            prefix = value;
            UpdateText();
        }
    }

    public string Suffix
    {
        get => suffix;
        set
        {
            suffix = value;
            UpdateText();
        }
    }

    /// <summary>None before there is an application object.</summary>
    public Translation? Translation
    {
        get => _translation ??= App.Instance?.Localization.GetTranslation(translationSlug, null);
        set => _translation = value;
    }

    /// <summary>What is on the screen. Set past the translation, with "\n" and the like made real.</summary>
    public string Text
    {
        get => TextField?.Value ?? "";
        set
        {
            if (TextField is { } shown) shown.Value = Unescape(value);
        }
    }

    public string InternalText
    {
        get => prefix + _internalText + suffix;
        // Redraws nothing, and the next UpdateText overwrites it.
        set => _internalText = value;
    }

    protected override void OnCreate()
    {
        if (App.Instance is { } app) app.Localization.OnLocaleChanged += OnLocaleChanged;
        if (Translation != null) UpdateText();
        else SetTranslation();
    }

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Localization.OnLocaleChanged -= OnLocaleChanged;
    }

    /// <summary>Hidden texts follow, too: they must not come back in the old language.</summary>
    private void OnLocaleChanged(string locale)
    {
        if (Enabled) UpdateText(locale);
    }

    /// <param name="locale">Not needed: the translation knows its language.</param>
    public void UpdateText(string? locale = null)
    {
        // Without a translation the stored string is empty: a single text then shows just prefix
        // and suffix, a multi-line one goes blank altogether.
        _internalText = Translation?.Text ?? "";
        Text = IsMultiLine ? GetMultilineTranslatedText() : InternalText;
    }

    public void SetTranslation()
    {
        if (TextField == null)
        {
            Log.Error($"No text component was found on '{SceneObject.Name}'.", "l10n");
            return;
        }
        if (translationSlug == "" || App.Instance == null) return;
        _translation = App.Instance.Localization.GetTranslation(translationSlug, null);
        UpdateText();
    }

    public void SetReplacements(TextReplacement? textReplacement)
    {
        if (textReplacement == null) return;
        // Fetches the translation again and draws it, so the replacements must be put in
        // afterwards and need the second UpdateText to show.
        SetTranslation();
        if (Translation is { } translation) translation.Replacements = textReplacement;
        UpdateText();
    }

    public void SetReplacements(string replaceKey1, string? replaceValue1, string replaceKey2, string? replaceValue2)
    {
        if (TextField == null) return;
        var replacement = new TextReplacement();
        if (replaceKey1 != "") replacement.AddOrReplace(replaceKey1, replaceValue1);
        if (replaceKey2 != "") replacement.AddOrReplace(replaceKey2, replaceValue2);
        SetReplacements(replacement);
    }

    public void AddReplacement(string replaceKey, string? replaceValue)
    {
        if (TextField == null) return;
        // With no replacements yet, the longer overload makes the set; the empty second key is
        // skipped there.
        if (Translation?.Replacements is not { } replacements) SetReplacements(replaceKey, replaceValue, "", "");
        else
        {
            replacements.AddOrReplace(replaceKey, replaceValue);
            UpdateText();
        }
    }

    /// <summary>
    /// Joins what each sibling stored at its own last update: "Win" and "100" give two lines. One
    /// not updated yet adds only its prefix and suffix.
    /// </summary>
    public string GetMultilineTranslatedText() =>
        Siblings.Any(s => s.Translation == null) ? "" : string.Join('\n', Siblings.Select(s => s.InternalText));

    private static string Unescape(string text)
    {
        if (!text.Contains('\\')) return text;
        try
        {
            return Regex.Unescape(text);
        }
        catch (ArgumentException)
        {
            // An unknown escape such as "\q" makes Regex.Unescape throw. The whole text then stays
            // as it came, its valid escapes included.
            return text;
        }
    }
}
