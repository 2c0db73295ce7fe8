using Engine;
using Source.Components.TopBar;
using Source.Utils;

namespace Source.Components.Misc;

/// <summary>Lets chips fly from one object to another. The scene needs a pool of chips (common/chip-pool).</summary>
public sealed class ChipsStream : Component
{
    public bool flyOnAwake;

    /// <summary>Its own object when nothing else is said.</summary>
    public Transform? start;

    /// <summary>The player's wallet when nothing else is said.</summary>
    public Transform? end;

    /// <summary>How rich the stream is, from 0 to 1.</summary>
    public float amount = 0.5f;

    /// <summary>Seconds from the first chip to the last.</summary>
    public float time = 2;
    public bool flyLinear;

    protected override void OnStart()
    {
        if (flyOnAwake) MakeItRain();
    }

    public void MakeItRain()
    {
        if ((end ?? FindWallet()) is { } goal) Effects.ChipsStream((start ?? Transform).Position, goal.Position, amount, time, flyLinear);
    }

    /// <summary>That of the top bar, which makes its parts only when it knows the window's shape.</summary>
    private Transform? FindWallet() => SceneObject.Scene?.FindAll<Wallet>(includeInactive: false).FirstOrDefault() is { } wallet
        ? wallet.chipsIcon?.Transform ?? wallet.Transform
        : null;
}
