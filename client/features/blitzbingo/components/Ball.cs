namespace Source.Events.BlitzBingo.Components;

/// <summary>A drawn ball with its number.</summary>
public sealed class Ball : Component
{
    public SkinableText? numberLabel;

    public void Initialize(int ballNumber) => numberLabel?.Value = ballNumber.ToString();
}
