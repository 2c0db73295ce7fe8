using Engine;
using Source.Components.TopBar;
using Source.Utils;

namespace Source.Components.Misc;

/// <summary>Lets chips fly from one object to another, over all screens. The wallet counts up while they land there.</summary>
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

    /// <summary>Of chips that the wallet has already: it shows them only when they have flown there.</summary>
    public void HoldBack(long chips) => Wallet.FindSeen(SceneObject.Scene)?.HoldBack(chips);

    public void MakeItRain()
    {
        var wallet = end == null ? Wallet.FindSeen(SceneObject.Scene) : null;
        if ((end ?? wallet?.Goal) is not { } goal) return;
        var (first, last) = Effects.ChipsStream(start ?? Transform, goal, amount, time, flyLinear);
        wallet?.CountWhileLanding(first, last);
    }
}
