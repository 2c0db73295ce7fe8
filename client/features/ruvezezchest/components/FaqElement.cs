using Source.Components.Scenes.Lobby;

namespace Source.Features.RuvezezsChest.Components;

/// <summary>A question that unfolds its answer with a tap.</summary>
public sealed class FaqElement : DirtySizeFitter, IClickHandler
{
    public void OnPointerClick(PointerEvent pointer)
    {
        AddY = !AddY;
        Layout.RebuildNow(Box);
    }
}
