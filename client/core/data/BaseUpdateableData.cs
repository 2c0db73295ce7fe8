namespace Source.Core.Data;

/// <summary>A record that tells its listeners of all changes of a frame at once, late in that frame.</summary>
/// <typeparam name="T">The record itself.</typeparam>
public abstract class BaseUpdateableData<T> where T : BaseUpdateableData<T>
{
    private bool _isDirty = true;

    protected BaseUpdateableData() => App.OnAppLateUpdate += Publish;

    public event Action<T>? Updated;

    public void Dirty() => _isDirty = true;

    /// <summary>Tells a component of each change, for as long as it lives.</summary>
    public void KeepInformed(Component listener, Action<T> tell)
    {
        Updated += tell;
        listener.Gone += () => Updated -= tell;
    }

    private void Publish()
    {
        if (!_isDirty) return;
        Updated.InvokeEach((T)this);
        // Changes made by the listeners are part of this round.
        _isDirty = false;
    }
}
