/*
 * Takes over the position of the reference in OnFrame; with none set it stays put.
 */
namespace Source.Features.RuvezezsChest.Components;

/// <summary>Goes wherever another object goes.</summary>
public sealed class CopyPosition : Component
{
    public Transform? reference;

    protected override void OnFrame()
    {
        if (reference != null) Transform.Position = reference.Position;
    }
}
