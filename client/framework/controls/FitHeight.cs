namespace Source.Components.Common;

/// <summary>Makes a frame as high as the group of things in it, so that long texts have room and short ones leave no hole.</summary>
public sealed class FitHeight : Component
{
    public Box? content;

    /// <summary>What else is above and below the content.</summary>
    public float around;

    protected override void OnLateFrame()
    {
        if (content == null) return;
        float height = MathF.Ceiling(Engine.Layout.SizeOf(content, 1).Preferred + around);
        if (height > around && height != Box.Size.Y) Box.SetSize(1, height);
    }
}
