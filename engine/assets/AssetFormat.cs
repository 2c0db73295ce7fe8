using System.Text.Json;
using System.Text.Json.Serialization;

namespace Engine;

/// <summary>How content is written as JSON. The compiler makes the readers: they need no getting ready when the program starts.</summary>
[JsonSourceGenerationOptions(JsonSerializerDefaults.Web)]
[JsonSerializable(typeof(Catalogue.Content))]
[JsonSerializable(typeof(Bundle.Index))]
[JsonSerializable(typeof(Dictionary<string, string>))]
internal sealed partial class AssetFormat : JsonSerializerContext;
