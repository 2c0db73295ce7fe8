using Newtonsoft.Json.Linq;

namespace Source.Utils;

/// <summary>A tree of JSON values that grows by merging objects; the value that came first stays.</summary>
public class JTokenNode
{
    private readonly Dictionary<string, object> _childrenNodes = [];

    public void Append(string key, JToken value)
    {
        if (value is not JObject properties)
        {
            _childrenNodes.TryAdd(key, value);
            return;
        }
        if (!_childrenNodes.TryGetValue(key, out var entry) || IsNull(entry)) _childrenNodes[key] = entry = new JTokenNode();
        if (entry is not JTokenNode child) return;
        foreach (var (name, property) in properties) child.Append(name, property!);
    }

    /// <summary>The child node of a key, none when the key is absent; a plain value there is a cast error.</summary>
    public JTokenNode? this[string parentNodeKey] => (JTokenNode?)_childrenNodes.GetValueOrDefault(parentNodeKey);

    /// <summary>A missing value and a JSON null give the default; a value that cannot be converted is an error.</summary>
    public T GetValueFrom<T>(string key, T defaultValue) =>
        _childrenNodes.TryGetValue(key, out var entry) && !IsNull(entry) ? entry.GetValue<T>()! : defaultValue;

    public Dictionary<string, T?> ToDictionary<T>() => _childrenNodes.ToDictionary(entry => entry.Key, entry => entry.Value.GetValue<T>());

    private static bool IsNull(object entry) => entry is JValue { Type: JTokenType.Null };
}
