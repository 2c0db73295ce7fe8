using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Marks a text member that holds the address of an asset, so that the content check can look it up.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AssetAddressAttribute : Attribute;

/// <summary>Marks a text member that holds the key of a translated text.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class TextKeyAttribute : Attribute;

/// <summary>One field or property that a file may set.</summary>
internal sealed class AuthoredMember(MemberInfo member)
{
    private readonly FieldInfo? _field = member as FieldInfo;
    private readonly PropertyInfo? _property = member as PropertyInfo;

    public string Name { get; } = AuthoredType.Plain(member.Name);
    public Type Type => _field?.FieldType ?? _property!.PropertyType;
    public bool IsAddress { get; } = member.IsDefined(typeof(AssetAddressAttribute));
    public bool IsTextKey { get; } = member.IsDefined(typeof(TextKeyAttribute));

    public object? Get(object target) => _field != null ? _field.GetValue(target) : _property!.GetValue(target);

    public void Set(object target, object? value)
    {
        if (_field != null) _field.SetValue(target, value);
        else _property!.SetValue(target, value);
    }
}

/// <summary>What files may set on a class: public fields, and whatever is marked [Authored], inherited ones first.</summary>
internal sealed class AuthoredType
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
    private static readonly ConcurrentDictionary<Type, AuthoredType> Known = [];

    private readonly Dictionary<string, AuthoredMember> _byName = [];

    private AuthoredType(Type type)
    {
        Type = type;
        if (type.BaseType != null && type.BaseType != typeof(object) && type.BaseType != typeof(ValueType))
            foreach (var member in Of(type.BaseType).Members) _byName[member.Name] = member;
        foreach (var field in type.GetFields(Own))
        {
            bool isOpen = field.IsPublic && !field.FieldType.IsAssignableTo(typeof(Delegate));
            if (!field.IsInitOnly && (isOpen || field.IsDefined(typeof(AuthoredAttribute)))) Add(field);
        }
        foreach (var property in type.GetProperties(Own))
            if (property.CanWrite && property.IsDefined(typeof(AuthoredAttribute))) Add(property);
        Members = [.. _byName.Values];
    }

    public Type Type { get; }
    public AuthoredMember[] Members { get; }

    public static AuthoredType Of(Type type) => Known.GetOrAdd(type, static type => new AuthoredType(type));

    /// <summary>Files write a member without a leading underscore and with a small first letter.</summary>
    public static string Plain(string name)
    {
        name = name.TrimStart('_');
        return char.ToLowerInvariant(name[0]) + name[1..];
    }

    public AuthoredMember? Find(string name) => _byName.GetValueOrDefault(Plain(name));

    /// <summary>Entries may stand right in the owner of their list: a "clip" belongs to its "clips".</summary>
    public AuthoredMember? FindListOf(string entry) => Find(entry) == null ? Find(entry + "s") : null;

    public object Create() => Activator.CreateInstance(Type, nonPublic: true)!;

    private void Add(MemberInfo member)
    {
        var authored = new AuthoredMember(member);
        _byName[authored.Name] = authored;
    }
}

/// <summary>Finds component and settings classes of the engine and the program by name.</summary>
internal static class AuthoredClasses
{
    private static readonly Lock Gate = new();
    private static Dictionary<string, List<Type>> _byName = [];
    private static int _assemblies;

    public static IEnumerable<string> Names
    {
        get
        {
            lock (Gate) return [.. _byName.Keys];
        }
    }

    /// <summary>
    /// Classes of one name belong to different features: the one wins whose namespace is named like the file's own folder, or like its
    /// beginning, as "piggybank-summer" and "dailybonuscalendarlane" are variants of a feature. All others mean the class from which
    /// the features' own derive.
    /// </summary>
    public static Type? Find<TBase>(string name, string address, out string problem)
    {
        problem = "";
        var found = Candidates(name[(name.LastIndexOf('.') + 1)..]).FindAll(typeof(TBase).IsAssignableFrom);
        if (name.Contains('.')) found = found.FindAll(t => t.FullName!.EndsWith('.' + name, StringComparison.Ordinal));
        if (found.Count > 1)
        {
            var folder = address.Split('/')[0];
            int Nearness(Type type) => (type.Namespace ?? "").Split('.').Max(part => folder.StartsWith(part, StringComparison.OrdinalIgnoreCase) ? part.Length : 0);
            int most = found.Max(Nearness);
            found = found.FindAll(type => Nearness(type) == most);
            if (found.Find(type => found.TrueForAll(type.IsAssignableFrom)) is { } common) found = [common];
        }
        if (found.Count == 1) return found[0];
        problem = found.Count == 0
            ? $"There is no component '{name}'.{Nearest.Hint(name, Names)}"
            : $"'{name}' may be {string.Join(" or ", found.Select(t => t.FullName))}; write more of its full name.";
        return null;
    }

    private static List<Type> Candidates(string name)
    {
        lock (Gate)
        {
            if (_byName.TryGetValue(name, out var found)) return found;
            // Assemblies arrive when they are first used, so a name that is missing may just not have arrived yet.
            var assemblies = AppDomain.CurrentDomain.GetAssemblies();
            if (assemblies.Length == _assemblies) return [];
            _assemblies = assemblies.Length;
            var engine = typeof(Component).Assembly;
            bool UsesEngine(Assembly a) =>
                a == engine || !a.IsDynamic && a.GetReferencedAssemblies().Any(r => r.Name == engine.GetName().Name);
            _byName = assemblies.Where(UsesEngine).SelectMany(a => a.GetTypes())
                .Where(t => t.IsSubclassOf(typeof(Component)) || t.IsSubclassOf(typeof(SettingsAsset)))
                .Where(t => !t.IsAbstract && !t.IsGenericType)
                .GroupBy(t => t.Name).ToDictionary(g => g.Key, g => g.ToList());
            return _byName.GetValueOrDefault(name) ?? [];
        }
    }
}
