using System.Globalization;

namespace Engine;

/// <summary>A movement of a figure by its name, such as "hello" or "crack".</summary>
public sealed class FigureClip
{
    /// <summary>Several names in a row, "1-idle 2-idle", make it the clip of each.</summary>
    public string Name = "";
    public double Seconds = 1;

    /// <summary>It begins anew at its end, and its keys lead back to the first one.</summary>
    public bool Loop;
    public FigureMove[] Moves = [];
    public FigureEvent[] Events = [];

    internal bool IsCalled(string name) => Name == name || Name.Contains(' ') && Name.Split(' ').Contains(name);
}

/// <summary>A moment of a clip that others wait for: the hammer strikes, the lid is open.</summary>
public sealed class FigureEvent
{
    public string Name = "";

    /// <summary>Seconds from the beginning of the clip.</summary>
    public double At;
}

/// <summary>
/// What one part does in a clip. Keys are spread evenly over the time and run softly from one to the next. They count from where the
/// part rests: turns clockwise in degrees; x to the right and y downwards, on a grid of 128 over the figure's longer side.
/// </summary>
public sealed class FigureMove
{
    /// <summary>The name of the object that moves, with all that lies in it.</summary>
    public string Part = "";
    public MoveKeys? Turn, X, Y;

    /// <summary>Parts of its own size. Below 0 it is seen from behind.</summary>
    public MoveKeys? Width, Height;

    /// <summary>Opacity from 0 to 1.</summary>
    public MoveKeys? Fade;

    /// <summary>1 or 0: parts come and go at once, each key holds until the next.</summary>
    public MoveKeys? Show;

    /// <summary>Seconds between which it runs from its first key to its last; before and after it rests there.</summary>
    public double? From, To;

    /// <summary>Its place among the figure's parts, -1 when this figure has no such part.</summary>
    internal int Index = -1;
}

/// <summary>Values that follow each other in time, written "0 5 -3".</summary>
public sealed class MoveKeys(params float[] values)
{
    internal static MoveKeys? Read(string text)
    {
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var values = new float[parts.Length];
        for (int i = 0; i < parts.Length; i++)
            if (!float.TryParse(parts[i], NumberStyles.Float, CultureInfo.InvariantCulture, out values[i])) return null;
        return values.Length == 0 ? null : new MoveKeys(values);
    }

    /// <param name="way">From 0 to 1.</param>
    /// <param name="closed">Whether the last key leads back to the first.</param>
    internal float At(double way, bool closed)
    {
        double place = way * (closed ? values.Length : values.Length - 1);
        int i = (int)place;
        float from = values[i % values.Length], to = values[closed ? (i + 1) % values.Length : Math.Min(i + 1, values.Length - 1)];
        return from == to ? from : from + (to - from) * (1 - MathF.Cos((float)(place - i) * MathF.PI)) / 2;
    }

    /// <summary>The key itself, without a way to the next one.</summary>
    internal float Step(double way, bool closed) =>
        values[closed ? (int)(way * values.Length) % values.Length : (int)(way * (values.Length - 1) + 1e-6)];
}
