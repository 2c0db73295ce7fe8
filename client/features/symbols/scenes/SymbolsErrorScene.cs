namespace Source.Features.Symbols.Scenes;

/// <summary>Says what is not possible in the album, and why.</summary>
public sealed class SymbolsErrorScene : SceneController
{
    public SkinableImage? typeIcon;
    public SkinableText? title, message;

    public enum ErrorType { Error, Spin, Locked }

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.TryGetValueAs("title", out string? titleText)) title?.Value = titleText;
        if (parameter.TryGetValueAs("message", out string? messageText)) message?.Value = messageText;
        if (parameter.TryGetValueAs("errorType", out ErrorType type) && Enum.IsDefined(type)) typeIcon.Picture("symbols/error/icon_" + type.ToString().ToLowerInvariant());
    }
}

/// <summary>Tells once that a card won with a higher bet takes the place of the old one.</summary>
public sealed class BetterBetsizeInfoScene : SceneController
{
    public LocalizedText? replaceBetSize;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.TryGetValueAs("betSize", out long betSize)) replaceBetSize?.SetReplacements("amount", betSize.ToNarrowChipString(), "", "");
        else Log.Error("Scene Parameter 'betSize' missing!");
    }
}
