using Newtonsoft.Json;

namespace Source.Utils;

/// <summary>Named texts kept in one file. Changes reach the disk with <see cref="Save"/>.</summary>
public class KeyValueStore(string path)
{
    private readonly Dictionary<string, string> _values = Read(path);

    public string? Get(string key) => _values.GetValueOrDefault(key);

    public void Set(string key, string value) => _values[key] = value;

    public void Delete(string key) => _values.Remove(key);

    public void DeleteAll() => _values.Clear();

    public void Save() => SafeFile.Write(path, ExactJson.Write(_values, Formatting.Indented));

    private static Dictionary<string, string> Read(string path) =>
        SafeFile.Parse(path, ExactJson.Read<Dictionary<string, string>>) ?? [];
}
