using System.Reflection;
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Utils;

/// <summary>Small operations that fit nowhere else.</summary>
public static partial class TavoUtils
{
    private const string Alphabet = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ1234567890";

    /// <summary>Where the video service serves its embedded pages.</summary>
    public static string VideoServiceAddress { get; set; } = "https://www.youtube.com";

    public static DateTime TimestampToDateTime(int unixTimeStamp) => UnixTime.TimestampToDateTime(unixTimeStamp);

    public static string RandomStringGenerator(int length) => length > 0 ? new string(Random.Shared.GetItems<char>(Alphabet, length)) : "";

    /// <param name="trueProbability">In percent.</param>
    public static bool RandomBool(int trueProbability = 50) => Random.Shared.NextDouble() <= trueProbability.ToFloatPercent();

    /// <summary>Whether a type is a callback without a result and with at most two parameters.</summary>
    public static bool IsAction(Type type)
    {
        if (type.IsGenericType) type = type.GetGenericTypeDefinition();
        return type == typeof(Action) || type == typeof(Action<>) || type == typeof(Action<,>);
    }

    public static string JObjectAsString(JObject jObj) =>
        string.Concat(jObj.Properties().Select(property => $"{property.Name}: {property.Value.ToString(Formatting.None)}\n"));

    public static string YoutubeVideoIDtoEmbeddedURL(string videoID, bool autoPlay, bool fullscreen, bool controls, int startAt = 0) =>
        $"{VideoServiceAddress}/embed/{Uri.EscapeDataString(videoID)}?modestbranding=1&playsinline={(fullscreen ? 0 : 1)}"
        + $"&autoplay={(autoPlay ? 1 : 0)}&start={startAt}&controls={(controls ? 1 : 0)}";

    /// <summary>Unloads every scene of that name; the call does not wait for it.</summary>
    public static void UnloadSceneAsyncIfLoaded(string sceneName)
    {
        foreach (var scene in Scene.Loaded)
            if (scene.Name == sceneName) MainThread.Post(scene.Unload);
    }

    /// <summary>In the order of the scene, each object before its children.</summary>
    public static T[] FindObjectsOfTypeInScene<T>(Scene? scene, bool includeInactive = false) where T : class =>
        scene is { IsLoaded: true } ? scene.FindAll<T>(includeInactive).ToArray() : [];

    /// <summary>The enumeration member that JSON calls by this name.</summary>
    public static T? GetValueFromEnumMember<T>(string? value)
    {
        if (string.IsNullOrEmpty(value)) return default;
        if (!typeof(T).IsEnum)
        {
            Log.Error("TavoUtils GetValueFromEnumMember not found: " + value);
            return default;
        }
        foreach (var member in typeof(T).GetFields(BindingFlags.Public | BindingFlags.Static))
            if (member.GetCustomAttribute<EnumMemberAttribute>()?.Value == value) return (T)member.GetValue(null)!;
        Log.Error("TavoUtils GetValueFromEnumMember (after for each) not found: " + value);
        return default;
    }

    public static T SerializableDeepCopy<T>(T obj) => LocalStorage.DeepCopy(obj);
}
