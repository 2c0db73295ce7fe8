using System.Collections;
using System.Globalization;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Core.Network.Request;

/// <summary>The body of a request: named fields in the order in which they were first added.</summary>
public sealed class RequestPostData
{
    private readonly OrderedDictionary<string, object?> _fields = [];

    /// <summary>A known field gets the new value, also none; a new field without a value is left out.</summary>
    public void Add(string key, object? value)
    {
        if (value != null || _fields.ContainsKey(key)) _fields[key] = value;
    }

    public T? Value<T>(string key) => (T?)_fields[key];

    public byte[] GetBytes() => Encoding.UTF8.GetBytes(ToJson());

    /// <summary>The body as it may appear in logs.</summary>
    public string ToJsonDataSave() => Secrets.Mask(ToJson());

    public string ToJson()
    {
        var text = new StringWriter(CultureInfo.InvariantCulture);
        using (var json = new JsonTextWriter(text)) Write(json, _fields);
        return text.ToString();
    }

    private static void Write(JsonWriter json, object? value)
    {
        switch (value)
        {
            case null: json.WriteNull(); break;
            case bool flag: json.WriteValue(flag); break;
            case string text: json.WriteValue(text); break;
            case JValue leaf: Write(json, leaf.Value); break;
            case IEnumerable<KeyValuePair<string, object?>> members: WriteObject(json, members); break;
            case JObject members: WriteObject(json, members.Properties().Select(p => KeyValuePair.Create(p.Name, (object?)p.Value))); break;
            case IDictionary members:
                WriteObject(json, members.Cast<DictionaryEntry>().Select(m => KeyValuePair.Create(m.Key.ToString()!, m.Value)));
                break;
            case IEnumerable items:
                json.WriteStartArray();
                foreach (var item in items) Write(json, item);
                json.WriteEndArray();
                break;
            case DateTime moment: json.WriteValue(moment); break;
            // The backend expects every number in the short form of a double: 1099.00 goes out as 1099.
            case IConvertible number:
                json.WriteRawValue(number.ToDouble(CultureInfo.InvariantCulture).ToString("G15", CultureInfo.InvariantCulture));
                break;
            default:
                // Times, ids and addresses are leaves, too: what is no tree any more is written as it is.
                var tree = JToken.FromObject(value);
                if (tree is JValue) tree.WriteTo(json);
                else Write(json, tree);
                break;
        }
    }

    private static void WriteObject(JsonWriter json, IEnumerable<KeyValuePair<string, object?>> members)
    {
        json.WriteStartObject();
        foreach (var (key, value) in members)
        {
            json.WritePropertyName(key);
            Write(json, value);
        }
        json.WriteEndObject();
    }
}
