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

    /// <summary>What finds no room now is written with the next change.</summary>
    public void Save() => SafeFile.TryKeep("settings", () => SafeFile.Write(path, ExactJson.Write(_values, Formatting.Indented)), "settings");

    private static Dictionary<string, string> Read(string path) =>
        SafeFile.Parse(path, ExactJson.Read<Dictionary<string, string>>) ?? [];
}
