namespace Source.Features.LevelRoadmap.Components;

public interface IActivatable
{
    /// <summary>The player has been there.</summary>
    void Activate(bool activate);
}

/// <summary>One level of the road. What nobody sees is hidden, so that a long road costs no more than a short one.</summary>
public abstract class RoadStop : Component, IActivatable
{
    /// <summary>All that is seen of it.</summary>
    public SceneObject? body;

    /// <summary>Where the player's token stands.</summary>
    public Box? stand;

    public virtual int Level { get; set; }

    public abstract void Activate(bool activate);
}
