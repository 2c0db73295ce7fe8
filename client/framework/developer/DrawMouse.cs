namespace Source.Components.Testing;

/// <summary>Put on a small image at the lower left, it marks where the client believes the pointer to be.</summary>
public class DrawMouse : Component
{
    protected override void OnFrame() => Box.AnchoredPosition = Pointers.MousePosition / Display.Scale;
}
