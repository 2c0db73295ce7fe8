using System.Reflection;

namespace Engine;

/// <summary>What all lists of listeners share: those that a scene file binds by name.</summary>
public abstract class ListenerList
{
    internal Binding[] Bound = [];

    private protected void CallBound(object? value)
    {
        foreach (var binding in Bound) binding.Call(value);
    }

    /// <summary>One listener of a file: a method of an object or component, perhaps with a fixed argument.</summary>
    internal sealed record Binding(EngineObject Target, MethodInfo Method, bool IsFixed, object? Argument)
    {
        private readonly MethodInvoker _invoker = MethodInvoker.Create(Method);
        private readonly bool _takesValue = Method.GetParameters().Length == 1;

        public object? Call(object? value) =>
            !Target.IsAlive() ? null : _takesValue ? _invoker.Invoke(Target, IsFixed ? Argument : value) : _invoker.Invoke(Target);
    }
}

/// <summary>Listeners of an event without a value; scene files bind them by name, code adds its own.</summary>
public sealed class Listeners : ListenerList
{
    private Action? _added;

    public void Add(Action listener) => _added += listener;
    public void Remove(Action listener) => _added -= listener;

    public void Invoke()
    {
        CallBound(null);
        _added?.Invoke();
    }
}

/// <summary>Listeners of an event with a value; a bound method may take the value or leave it.</summary>
public sealed class Listeners<T> : ListenerList
{
    private Action<T>? _added;

    public void Add(Action<T> listener) => _added += listener;
    public void Remove(Action<T> listener) => _added -= listener;

    public void Invoke(T value)
    {
        if (Bound.Length > 0) CallBound(value);
        _added?.Invoke(value);
    }
}

/// <summary>What a scene file binds to a question: methods that return a <see cref="Task{Boolean}"/>, true when all went well.</summary>
public sealed class Question : ListenerList
{
    /// <summary>Whose methods they are.</summary>
    public IEnumerable<EngineObject> Asked => Bound.Select(binding => binding.Target);

    /// <summary>Asks one after the other, and stops at the first that says no.</summary>
    public async Task<bool> AskAsync()
    {
        foreach (var binding in Bound)
            if (binding.Call(null) is Task<bool> answer && !await answer) return false;
        return true;
    }
}
