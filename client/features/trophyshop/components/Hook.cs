namespace Source.Features.TrophyShop.Components;

/// <summary>A place on the wall: as large as the painting that hangs there, and with the canvas that suits it.</summary>
public sealed class Hook : Component
{
    public Sprite? canvas;
}
