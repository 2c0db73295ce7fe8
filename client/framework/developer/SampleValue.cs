using System.Linq.Expressions;
using System.Reflection;
using Newtonsoft.Json;

namespace Source.Components.Testing;

/// <summary>
/// Makes what a sample gives to a screen from the text in its file. The sample names the type, so that no list here has to know it:
/// a record as the backend writes it, many of them in brackets, a member of an enumeration, or an operation that makes the value.
/// </summary>
public static class SampleValue
{
    public static object Read(string text, string? type)
    {
        if (type == null) return ReadPlain(text);
        if (type == "Callback") return (Action<object?>)(_ => { });
        if (Find(type) is not { } found) return Make(type);
        if (found.IsEnum) return Enum.Parse(found, text, ignoreCase: true);
        // Screens get rewards as features read them from the backend's words.
        if (found == typeof(RewardHelper.Reward))
            return text.StartsWith('[') ? Parse<List<SerializedReward>>(text).ConvertAll(reward => reward.ToReward()) : Parse<SerializedReward>(text).ToReward();
        return JsonConvert.DeserializeObject(text, text.StartsWith('[') ? typeof(List<>).MakeGenericType(found) : found)!;
    }

    private static object ReadPlain(string text) =>
        int.TryParse(text, out int number) ? number
        : text.EndsWith('L') && long.TryParse(text[..^1], out long large) ? large
        : bool.TryParse(text, out bool isTrue) ? isTrue
        : App.Instance.Data.Games.GetGame(text) is { IsValid: true } game ? game : text;

    private static T Parse<T>(string text) => JsonConvert.DeserializeObject<T>(text)!;

    /// <summary>Where several have the name, it is written with that of the room before it: "Bailout.DataResponse".</summary>
    private static Type? Find(string name)
    {
        var found = typeof(SampleValue).Assembly.GetTypes().Where(type => $".{type.FullName}".Replace('+', '.').EndsWith("." + name)).ToList();
        return found.Count < 2 ? found.FirstOrDefault() : throw new ContentException($"'{name}' may be {string.Join(" or ", found)}.");
    }

    /// <summary>What it wants to call back does nothing.</summary>
    private static object Make(string name)
    {
        int dot = name.LastIndexOf('.');
        var operation = dot < 0 ? null : Find(name[..dot])?.GetMethod(name[(dot + 1)..], BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy);
        if (operation == null) throw new ContentException($"There is no type '{name}'.");
        return operation.Invoke(null, [.. operation.GetParameters().Select(parameter => DoNothing(parameter.ParameterType))])!;
    }

    private static Delegate DoNothing(Type type) =>
        Expression.Lambda(type, Expression.Empty(), type.GetMethod("Invoke")!.GetParameters().Select(parameter => Expression.Parameter(parameter.ParameterType))).Compile();
}
