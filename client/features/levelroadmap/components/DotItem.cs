namespace Source.Features.LevelRoadmap.Components;

/// <summary>A level at which nothing special waits: a stepping stone.</summary>
public sealed class DotItem : RoadStop
{
    public SkinableImage? activeBg, inactiveBg;

    /// <summary>On the lit stone, and on the dark one.</summary>
    public SkinableText? activeLevel, inactiveLevel;

    public override int Level
    {
        get => base.Level;
        set
        {
            base.Level = value;
            activeLevel!.Value = inactiveLevel!.Value = $"{value}";
        }
    }

    protected override void OnCreate() => Activate(false);

    /// <summary>Loads how it looks when it is lit: the token comes soon, and the stone must not vanish under it.</summary>
    public void Prepare()
    {
        _ = activeBg!.SetSkinAsync(true);
        _ = activeLevel!.SetSkinAsync(true);
    }

    public override void Activate(bool activate)
    {
        activeBg!.SceneObject.SetActive(activate);
        inactiveBg!.SceneObject.SetActive(!activate);
    }
}
