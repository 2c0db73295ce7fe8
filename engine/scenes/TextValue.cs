/*
 * Turns the short texts in content files into typed values. Read goes through its branches by
 * type: shapes made of several numbers take the table and Numbers, curves take ReadCurve, and what
 * is left goes to Convert. A text that does not fit gives null and a sentence in the problem,
 * which stays empty on success. Numbers parsed here use the invariant culture, so the machine's
 * language does not change what a file means.
 */
using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>Reads numbers, colours, vectors and the like as files write them.</summary>
internal static class TextValue
{
    /// <summary>Whether a value of the type is written as one short text.</summary>
    public static bool IsPlain(Type type) =>
        type.IsEnum || type.IsPrimitive || type == typeof(string) || type == typeof(decimal) || Shapes.ContainsKey(type)
        || type == typeof(Color) || type == typeof(Curve) || type == typeof(MoveKeys);

    /// <summary>
    /// IsPlain looks here too, so a new entry also makes its type plain. Numbers returns exactly
    /// Count numbers or null, which is why Make may index without a check.
    /// </summary>
    private static readonly Dictionary<Type, (int Count, string Example, Func<float[], object> Make)> Shapes = new()
    {
        [typeof(Vector2)] = (2, "10 20", n => new Vector2(n[0], n[1])),
        [typeof(Vector3)] = (3, "1 2 3", n => new Vector3(n[0], n[1], n[2])),
        [typeof(Vector4)] = (4, "1 2 3 4", n => new Vector4(n[0], n[1], n[2], n[3])),
        [typeof(Edges)] = (4, "10, '10 20' (sides, top and bottom) or 'left top right bottom", n => new Edges(n[0], n[1], n[2], n[3])),
        [typeof(Rect)] = (4, "x y width height", n => new Rect(n[0], n[1], n[2], n[3])),
    };

    /// <summary>Reads a text as a value of the type, or says what it should look like.</summary>
    public static object? Read(Type type, string text, out string problem)
    {
        problem = "";
        object? value = null;
        // Strings leave before the trimming, so blanks at their ends are kept.
        if (type == typeof(string)) return text;
        text = text.Trim();
        if (type == typeof(bool)) value = text switch { "true" => true, "false" => false, _ => null };
        else if (type.IsEnum)
        {
            // TryParse also takes digits such as '3', so the first character must be a letter. An
            // empty text already fails in TryParse, and text[0] is then not reached. With digits
            // the value is set despite the refusal, so the return goes by the problem.
            if (!Enum.TryParse(type, text, true, out value) || !char.IsLetter(text[0]))
                problem = $"'{text}' is no {type.Name}.{Nearest.Hint(text, Enum.GetNames(type).Select(AuthoredType.Plain))}";
            return problem == "" ? value : null;
        }
        else if (type == typeof(Color)) value = Color.TryParse(text, out var color) ? color : null;
        else if (type == typeof(Curve)) value = ReadCurve(text);
        else if (type == typeof(MoveKeys)) value = MoveKeys.Read(text);
        else if (Shapes.TryGetValue(type, out var shape))
        {
            if (Numbers(text, shape.Count, type == typeof(Edges)) is { } numbers) value = shape.Make(numbers);
            if (value == null) problem = $"'{text}' is no {type.Name}; write '{shape.Example}'.";
            return value;
        }
        else
        {
            try
            {
                // '1.5' for an int is a FormatException and '300' for a byte an OverflowException;
                // both leave the value null for the message below.
                value = Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
            }
            catch (Exception e) when (e is FormatException or OverflowException or InvalidCastException) { }
        }
        if (value == null) problem = $"'{text}' is no {Describe(type)}.";
        return value;
    }

    /// <summary>
    /// The order counts: bool and the types with fractions are primitive too, or would fall to the
    /// last arm, so they stand before 'whole number'.
    /// </summary>
    private static string Describe(Type type) => type switch
    {
        _ when type == typeof(bool) => "'true' or 'false'",
        _ when type == typeof(Color) => "colour like #FFD467 or #FFD46780",
        _ when type == typeof(Curve) => "curve; write the name of an ease or points like '0 0, 0.5 1.2, 1 1'",
        _ when type == typeof(MoveKeys) => "row of numbers like '0 5 -3'",
        _ when type == typeof(float) || type == typeof(double) || type == typeof(decimal) => "number",
        _ when type.IsPrimitive && type != typeof(char) => "whole number",
        _ => type.Name,
    };

    /// <summary>Numbers with blanks between them. One stands for all; of edges, two stand for the sides and for top and bottom.</summary>
    public static float[]? Numbers(string text, int count, bool edges = false)
    {
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var numbers = new float[parts.Length];
        for (int i = 0; i < parts.Length; i++)
            if (!float.TryParse(parts[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i])) return null;
        // '5' with a count of 3 becomes 5 5 5, the edges '10 20' become left 10, top 20, right 10,
        // bottom 20, and '1 2' as a Vector3 gets 0 for z. Any other number of parts, none
        // included, fails the check on the count.
        if (numbers.Length == 1) numbers = [.. Enumerable.Repeat(numbers[0], count)];
        else if (edges && numbers.Length == 2) numbers = [numbers[0], numbers[1], numbers[0], numbers[1]];
        else if (count == 3 && numbers.Length == 2) numbers = [.. numbers, 0];
        return numbers.Length == count ? numbers : null;
    }

    private static Curve? ReadCurve(string text)
    {
        // A letter at the front settles that it is the name of an ease, in any case of letters; an
        // unknown name is not tried as points.
        if (text.Length > 0 && char.IsLetter(text[0])) return Enum.TryParse(text, true, out Ease ease) ? ease : null;
        var points = text.Split(',').Select(p => p.Contains(' ') ? Numbers(p, 2) : null).ToArray();
        return points.Contains(null) ? null : new Curve([.. points.Select(p => new Vector2(p![0], p[1]))]);
    }
}
