using Source.Events.ChipOlymp.Network;

namespace Source.Events.ChipOlymp.Components;

/// <summary>A step of the stairs: what it asks for, and what it pays.</summary>
public sealed class Rung : Component
{
    /// <summary>One look for each state.</summary>
    public SceneObject? next, current, previous;
    public SkinableText[] targets = [], rewards = [];

    public void Fill(Step step)
    {
        foreach (var target in targets) target.Value = step.Target.ToChipString();
        foreach (var reward in rewards) reward.Value = "+" + step.Win.ToChipString();
    }

    public void Show(State state)
    {
        next?.SetActive(state == State.Next);
        current?.SetActive(state == State.Current);
        previous?.SetActive(state == State.Previous);
    }
}
