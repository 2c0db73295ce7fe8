namespace Source.Features.Highroller.Components;

/// <summary>Gives the text or picture on its object another look for high rollers.</summary>
public sealed class SkinableAddressChanger : Component
{
    [AssetAddress] public string imageAddress = "", colorTintAddress = "", materialAddress = "";

    /// <summary>Without one the text keeps its own.</summary>
    public Color rawTextColor = Color.Clear;

    protected override void OnCreate()
    {
        if (!App.Instance.Data.User.IsHighroller) return;
        if (GetComponent<SkinableText>() is { } text)
        {
            if (colorTintAddress != "") text.ColorAddress = colorTintAddress;
            if (materialAddress != "") text.MaterialAddress = materialAddress;
            if (rawTextColor.A > 0) text.Color = rawTextColor;
        }
        if (imageAddress != "" && GetComponent<SkinableImage>() is { } image) image.Address = imageAddress;
    }
}
