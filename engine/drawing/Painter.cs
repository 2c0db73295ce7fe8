namespace Engine;

/// <summary>What graphics draw with. It knows the place, opacity and masks of the graphic whose turn it is.</summary>
public sealed class Painter
{
}
