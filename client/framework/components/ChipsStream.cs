using Source.Components.TopBar;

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

    private Wallet? _waiting;

    protected override void OnStart()
    {
        if (flyOnAwake) MakeItRain();
    }

    /// <summary>Of chips that the wallet has already: it shows them only when they have flown there.</summary>
    public void HoldBack(long chips)
    {
        _waiting = Wallet.FindSeen(SceneObject.Scene);
        _waiting?.HoldBack(chips);
    }

    protected override void OnDestroy() => LetGo();

    // Another screen may cover the wallet before the chips fly.
    private void LetGo()
    {
        if (_waiting.IsAlive()) _waiting!.ShowAll();
        _waiting = null;
    }

    public void MakeItRain()
    {
        var wallet = end == null ? Wallet.FindSeen(SceneObject.Scene) : null;
        if (wallet == _waiting) _waiting = null;
        else LetGo();
        if ((end ?? wallet?.Goal) is not { } goal) return;
        var (first, last) = Effects.ChipsStream(start ?? Transform, goal, amount, time, flyLinear);
        wallet?.CountWhileLanding(first, last);
    }
}
