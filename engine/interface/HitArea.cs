namespace Engine;

/// <summary>Shows nothing and costs no drawing, but the pointer hits its box.</summary>
public class HitArea : Graphic
{
    protected internal override void Draw(Painter painter) { }
}
