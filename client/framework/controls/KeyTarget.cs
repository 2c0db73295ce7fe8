namespace Source.Components.Common;

/// <summary>What a hand cuts, pulls or throws: the keyboard reaches it here, and a press does it in one go. A tap means nothing.</summary>
public sealed class KeyTarget : Component, IClickHandler
{
    public Listeners onKey = new();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.IsFromKeyboard) onKey.Invoke();
    }
}
