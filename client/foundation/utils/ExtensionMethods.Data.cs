using System.ComponentModel;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Reflection;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;
using Source.Core.Network;

namespace Source.Utils;

/// <summary>Small helpers on texts, numbers, collections, enumerations, timers and interface objects.</summary>
public static partial class ExtensionMethods
{
    // ---- loosely typed values

    /// <summary>Reads a value of exactly this type. Nothing is converted: a long is not read as an int.</summary>
    public static bool TryGetValueAs<T>(this IDictionary<string, object?> dict, string key, [NotNullWhen(true)] out T? value)
    {
        if (dict.TryGetValue(key, out var stored) && stored is T match)
        {
            value = match;
            return true;
        }
        if (stored != null)
            Log.Warning($"GetValue failed: value from type '{stored.GetType().FullName}' not from type '{typeof(T).FullName}'!");
        value = default;
        return false;
    }

    public static T? GetValueAs<T>(this IDictionary<string, object?> dict, string key) =>
        dict.TryGetValueAs(key, out T? value) ? value : default;

    /// <summary>Converts numbers, flags, texts and JSON values to another type; fails when that is not possible.</summary>
    public static T? GetValue<T>(this object? target) => target switch
    {
        T match => match,
        null or JValue { Type: JTokenType.Null } => default,
        IConvertible value =>
            (T)Convert.ChangeType(value, Nullable.GetUnderlyingType(typeof(T)) ?? typeof(T), CultureInfo.InvariantCulture),
        _ => (T)target,
    };

    // ---- listeners

    /// <summary>A listener that fails must stop neither the caller nor the other listeners.</summary>
    public static void InvokeEach<T>(this Action<T>? listeners, T about, string? logTag = null)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(about);
            }
            catch (Exception e)
            {
                Log.Error(Secrets.Describe(e), logTag);
            }
        }
    }

    public static void InvokeEach(this Action? listeners)
    {
        Action<Action> call = static listener => listener();
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) call.InvokeEach(listener);
    }

    // ---- texts

    public static string FirstCharToLower(this string input) =>
        input.Length > 0 ? char.ToLowerInvariant(input[0]) + input[1..] : throw new ArgumentException("The text is empty.", nameof(input));

    public static string ReplaceInsensitive(this string str, string from, string to) =>
        str.Replace(from, to, StringComparison.OrdinalIgnoreCase);

    [return: NotNullIfNotNull(nameof(value))]
    public static string? Truncate(this string? value, int maxLength) =>
        string.IsNullOrEmpty(value) || value.Length <= maxLength ? value : value[..maxLength];

    public static string ToDebugString<T>(this IEnumerable<T> list) => $"[{string.Join(", ", list)}]";

    /// <summary>The language as assets and texts name it: "de"; of all countries only Brazil has its own, "pt-br".</summary>
    public static string ToLanguageCode(this CultureInfo culture) => culture.Name == "pt-BR" ? "pt-br" : culture.TwoLetterISOLanguageName;

    public static string ToLowerString(this Enum e) => e.ToString().ToLowerInvariant();

    public static string ToJson(this object? target) => JsonConvert.SerializeObject(target, Formatting.Indented, new StringEnumConverter());

    private static readonly (int Value, string Letters)[] RomanDigits =
    [
        (1000, "M"), (900, "CM"), (500, "D"), (400, "CD"), (100, "C"), (90, "XC"), (50, "L"), (40, "XL"), (10, "X"), (9, "IX"), (5, "V"),
        (4, "IV"), (1, "I"),
    ];

    public static string ToRoman(this int number)
    {
        if (number is < 0 or > 3999) throw new ArgumentOutOfRangeException(nameof(number), "Insert value betwheen 1 and 3999");
        var text = new StringBuilder();
        foreach (var (value, letters) in RomanDigits)
            for (; number >= value; number -= value)
                text.Append(letters);
        return text.ToString();
    }

    // ---- numbers

    public static int ToInt(this double value) => checked((int)Math.Floor(value));

    public static int ToInt(this long value) => checked((int)value);

    public static float ToFloat(this double value) => (float)value;

    /// <summary>Reads the whole-number part of a decorated text ("12 345", "1.50 €"); 0 when there is none.</summary>
    public static int ToInt(this string? value) =>
        int.TryParse(value?.WildStringToNumber(), CultureInfo.InvariantCulture, out int number) ? number : 0;

    public static long ToLong(this string? value) =>
        long.TryParse(value?.WildStringToNumber(), CultureInfo.InvariantCulture, out long number) ? number : 0;

    /// <summary>Reads digits and full stops and passes over everything else; 0 when no number is left.</summary>
    public static float ToFloat(this string? value)
    {
        var digits = string.Concat((value ?? "").Where(c => char.IsAsciiDigit(c) || c == '.'));
        bool isNumber = float.TryParse(digits, NumberStyles.Float, CultureInfo.InvariantCulture, out float number);
        return isNumber && float.IsFinite(number) ? number : 0;
    }

    /// <summary>The digits of a text without what follows the first full stop or comma of a line.</summary>
    public static string WildStringToNumber(this string s)
    {
        var digits = new StringBuilder(s.Length);
        bool inFraction = false;
        foreach (char c in s)
        {
            if (c == '\n') inFraction = false;
            else if (c is '.' or ',') inFraction = true;
            else if (!inFraction && char.IsAsciiDigit(c)) digits.Append(c);
        }
        return digits.ToString();
    }

    public static TimeSpan ToTimeSpan(this int seconds) => TimeSpan.FromSeconds(seconds);

    public static float ToFloatPercent(this int percent) => Math.Clamp(percent, 0, 100) / 100f;

    public static float ToPercent(this float n) => Math.Clamp(n, 0, 1) * 100;

    public static int ToPercentFloored(this float n) => (int)n.ToPercent();

    public static int ToPercentRound(this float n) => (int)Math.Round((double)n.ToPercent());

    public static bool IsWithin(this int value, int minimum, int maximum) => minimum <= value && value <= maximum;

    public static bool IsWithin(this float value, float minimum, float maximum) => minimum <= value && value <= maximum;

    /// <summary>The same angle from 0 up to, but not including, 360 degrees.</summary>
    public static float NormalizeAngle(this float angleInDegrees)
    {
        float angle = angleInDegrees - 360 * MathF.Floor(angleInDegrees / 360);
        return angle < 360 ? angle : 0;
    }

    // ---- collections

    public static void AddIfNotNull<T>(this ICollection<T> list, T? value)
    {
        if (value is not null) list.Add(value);
    }

    /// <summary>Adds all items and tells whether every one of them was new.</summary>
    public static bool AddRange<T>(this ISet<T> set, IEnumerable<T> items)
    {
        bool allNew = true;
        foreach (var item in items) allNew &= set.Add(item);
        return allNew;
    }

    public static void Each<T>(this IEnumerable<T> items, Action<T> action)
    {
        foreach (var item in items) action(item);
    }

    public static T PopAt<T>(this IList<T> list, int index)
    {
        var item = list[index];
        list.RemoveAt(index);
        return item;
    }

    public static bool IsNullOrEmpty<T>([NotNullWhen(false)] this IReadOnlyCollection<T>? list) => list is not { Count: > 0 };

    public static int FindIndex<T>(this IEnumerable<T> items, Func<T, bool> predicate)
    {
        ArgumentNullException.ThrowIfNull(predicate);
        int index = 0;
        foreach (var item in items)
        {
            if (predicate(item)) return index;
            index++;
        }
        return -1;
    }

    public static int IndexOf<T>(this IEnumerable<T> items, T item) =>
        items.FindIndex(other => EqualityComparer<T>.Default.Equals(other, item));

    public static List<int> FindAllIndexOf<T>(this IEnumerable<T> values, T val) =>
        values.Index().Where(pair => EqualityComparer<T>.Default.Equals(pair.Item, val)).Select(pair => pair.Index).ToList();

    /// <summary>Whether both are equally long and the second holds every item of the first, in any order and number.</summary>
    public static bool IsSameContent<T>(this IReadOnlyCollection<T> list, IReadOnlyCollection<T> compare) =>
        ReferenceEquals(list, compare) || list.Count == compare.Count && list.All(compare.Contains);

    /// <summary>The most frequent item; of equally frequent ones the first, and of two items always the first.</summary>
    public static T? MostContainedObject<T>(this T[] array)
    {
        if (array.Length <= 2) return array.FirstOrDefault();
        return array.Where(item => item is not null).GroupBy(item => item).MaxBy(group => group.Count()) is { } most ? most.Key : default;
    }

    public static T Random<T>(this IReadOnlyList<T> list) => list[System.Random.Shared.Next(list.Count)];

    /// <summary>Fills a matrix of that many rows, one row after the other.</summary>
    public static T[,] ToMatrix<T>(this T[] arr, int rows) => arr.ToMatrix(rows, arr.Length / rows);

    public static T[,] ToMatrixByRow<T>(this IReadOnlyList<T> list, int rows) => list.ToMatrix(rows, list.Count / rows);

    public static T[,] ToMatrixByColumn<T>(this IReadOnlyList<T> list, int column) => list.ToMatrix(column, list.Count / column);

    public static T[,] ToMatrix<T>(this IReadOnlyList<T> list, int height, int width)
    {
        var matrix = new T[height, width];
        for (int i = 0; i < height; i++)
            for (int j = 0; j < width; j++)
                matrix[i, j] = list[width * i + j];
        return matrix;
    }

    // ---- enumerations

    /// <summary>The following member in order of value; the first after the last.</summary>
    public static T Next<T>(this T e) where T : struct
    {
        var members = MembersOf<T>();
        return members[(Array.IndexOf(members, e) + 1) % members.Length];
    }

    public static T Prev<T>(this T e) where T : struct
    {
        var members = MembersOf<T>();
        return members[(Math.Max(Array.IndexOf(members, e), 0) + members.Length - 1) % members.Length];
    }

    private static T[] MembersOf<T>() => typeof(T).IsEnum
        ? Enum.GetValues(typeof(T)).Cast<T>().Distinct().Order().ToArray()
        : throw new ArgumentException($"Argument {typeof(T).FullName} is not an Enum");

    /// <summary>What the member's description says, else its name.</summary>
    public static string? GetEnumDescription(this Enum? e) =>
        e?.GetType().GetFields(BindingFlags.Public | BindingFlags.Static)
            .Where(member => e.Equals(member.GetValue(null)))
            .Select(member => member.GetCustomAttribute<DescriptionAttribute>()?.Description)
            .FirstOrDefault(description => description != null) ?? e?.ToString();
}
