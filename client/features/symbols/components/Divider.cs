namespace Source.Features.Symbols.Components;

/// <summary>Separates the books of a list, and says what follows.</summary>
public sealed class Divider : Component
{
    public SkinableText? textComponent;

    public SkinableText? TextComponent => textComponent;

    public string Text
    {
        get => textComponent?.Value ?? "";
        set
        {
            // Else the translation would come back as soon as the divider is seen.
            textComponent?.GetComponent<LocalizedText>()?.Destroy();
            textComponent?.Value = value;
        }
    }

    public string TranslationSlug { get => textComponent?.GetSlug() ?? ""; set => textComponent?.SetSlug(value); }
}

/// <summary>Leads to the books of a year.</summary>
public sealed class YearEntry : DefaultButton
{
    public SkinableText? yearText;

    private int _year;

    public int Year
    {
        get => _year;
        set
        {
            _year = value;
            yearText?.Value = value.ToString();
        }
    }
}
