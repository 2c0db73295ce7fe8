using System.Xml.Linq;

namespace Engine;

/// <summary>A text of a file together with its place, and the names that it may refer to.</summary>
internal readonly record struct SourceText(string Text, XObject At, NameScope Scope)
{
    /// <summary>A parameter without a value: whoever asked for it keeps the default.</summary>
    public bool IsUnset { get; init; }
}

/// <summary>The names of one file. A template used inside another keeps its own, so that both may have a 'title'.</summary>
internal sealed class NameScope(Sheet sheet, NameScope? outer = null)
{
    private readonly Dictionary<string, List<Draft>> _names = [];

    public Sheet Sheet { get; } = sheet;
    public int Depth { get; } = outer == null ? 0 : outer.Depth + 1;

    /// <summary>Values for the words in braces.</summary>
    public Dictionary<string, SourceText> Parameters { get; } = [];

    public void Add(string name, Draft draft)
    {
        if (!_names.TryGetValue(name, out var drafts)) _names[name] = drafts = [];
        drafts.Add(draft);
    }

    /// <summary>The object at a path: a name of this file, then names below it ("frame/title").</summary>
    public Draft? Find(string path, out string problem)
    {
        var steps = path.Split('/');
        var found = Single(_names.GetValueOrDefault(steps[0]) ?? [], steps[0], _names.Keys, out problem);
        for (int i = 1; i < steps.Length && found != null; i++)
        {
            var below = found.Below.Where(d => d.Name != null).ToList();
            var named = below.FindAll(d => d.Name == steps[i]);
            // The names of the template itself go before those of the templates it uses.
            if (named.Count > 1) named = named.FindAll(d => d.Scope.Depth == named.Min(n => n.Scope.Depth));
            found = Single(named, steps[i], below.Select(d => d.Name!), out problem);
        }
        return found;
    }

    private static Draft? Single(List<Draft> found, string name, IEnumerable<string> known, out string problem)
    {
        problem = found.Count switch
        {
            0 => $"No object is named '{name}'.{Nearest.Hint(name, known)}",
            1 => "",
            _ => $"{found.Count} objects are named '{name}'.",
        };
        return found.Count == 1 ? found[0] : null;
    }
}

/// <summary>An object of a file while all that changes it is still being gathered.</summary>
internal sealed class Draft(XElement at, NameScope scope)
{
    public XElement At { get; } = at;

    /// <summary>The file it is written in.</summary>
    public NameScope Scope { get; } = scope;
    public string? Name { get; set; }

    /// <summary>The file that gave the name.</summary>
    public NameScope? NamedIn { get; set; }

    /// <summary>The component that the element is called after; attributes that objects do not have are its.</summary>
    public ComponentDraft? Main { get; set; }

    /// <summary>Where children go that a user of the template puts into it.</summary>
    public Draft Slot { get => field ?? this; set; }
    public bool IsPlain { get; init; }
    public Dictionary<string, SourceText> Attributes { get; } = [];
    public List<ComponentDraft> Components { get; } = [];
    public List<Draft> Children { get; } = [];
    public int Index { get; set; }

    public IEnumerable<Draft> Below => Children.SelectMany(child => child.Below.Prepend(child));
}

/// <summary>A component of a draft with all that the files say about its fields.</summary>
internal sealed class ComponentDraft(AuthoredType type)
{
    public AuthoredType Type { get; set; } = type;
    public Dictionary<AuthoredMember, SourceText> Texts { get; } = [];
    public Dictionary<AuthoredMember, (XElement Element, NameScope Scope)> Elements { get; } = [];
    public int Index { get; set; }
}
