namespace Engine;

/// <summary>Throws out many small sprites that fly, turn, grow and fade.</summary>
public sealed class ParticleEmitter : Graphic
{
    [Authored] public Sprite? Sprite { get; set; }

    protected internal override void Draw(Painter painter) { }
}
