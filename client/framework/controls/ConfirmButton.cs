using Source.Core.Localization;

namespace Source.Components.UI;

/// <summary>The button that says yes; its screen may change what it says and what it looks like.</summary>
public class ConfirmButton : DefaultButton
{
    public LocalizedText? label;
    public SkinableImage? background;
}
