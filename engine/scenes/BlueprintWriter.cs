/*
 * Turns the drafts of one file into a flat Blueprint, in which objects and components are known by
 * number, and reads a settings file into a single record. Write first lays out all drafts, which
 * gives out the numbers and adds required components, and only then reads values, because a link
 * may name an object further down. ReadElement takes XML elements apart and hands texts to
 * ReadText, which picks a reader by the member's type. Failures go into the shared mistake list
 * and reading carries on, so one run can report many. The lists and the counter are not cleared,
 * so each call of Write needs a new instance.
 */
using System.Reflection;
using System.Xml.Linq;

namespace Engine;

/// <summary>All addresses and text keys that content may name; a list that is missing is not checked.</summary>
public sealed record ContentNames(IReadOnlySet<string>? Assets = null, IReadOnlySet<string>? Texts = null);

/// <summary>Second half of reading: every object is known now, so types are checked and references found.</summary>
internal sealed class BlueprintWriter(SheetStore sheets, MistakeList mistakes, ContentNames? names)
{
    /// <summary>
    /// An object's position in this list is its Draft.Index, which parents and links use as a
    /// number, so entries may only be appended.
    /// </summary>
    private readonly List<Blueprint.ObjectPlan> _objects = [];
    private readonly List<Blueprint.Setting> _settings = [];
    private readonly List<Draft> _drafts = [];
    /// <summary>
    /// Counts on across objects, so a component's index is unique in the whole blueprint and not
    /// just within its object.
    /// </summary>
    private int _components;

    public Blueprint Write(Sheet sheet, List<Draft> roots)
    {
        foreach (var root in roots) Lay(root, -1);
        // Starts only after the last Lay: until then, objects further on still have index 0 and
        // lack their required components, so links to them would go astray.
        foreach (var component in _drafts.SelectMany(d => d.Components))
        {
            foreach (var (member, text) in component.Texts)
                if (ReadText(member.Type, text, member) is { } value) _settings.Add(new(component.Index, member, value));
            foreach (var (member, (element, scope)) in component.Elements)
                if (ReadElement(member, element, scope) is { } value) _settings.Add(new(component.Index, member, value));
        }
        return new Blueprint(sheet.Address, [.. _objects], [.. _settings]);
    }

    /// <summary>Reads a settings file: one record of a settings class.</summary>
    public Value? ReadSettings(Sheet sheet)
    {
        if (sheet.Kind != "settings" || sheet.Root.Elements().Count() != 1)
        {
            mistakes.Add(sheet.Root, "A settings file holds one record: <settings><SkinManager … /></settings>.");
            return null;
        }
        var element = sheet.Root.Elements().First();
        var type = AuthoredClasses.Find<SettingsAsset>(element.Name.LocalName, sheet.Address, out var problem);
        if (type == null)
        {
            mistakes.Add(element, problem);
            return null;
        }
        // The new scope holds no drafts, so a '#name' link in a settings file finds nothing and is
        // reported.
        return ReadRecord(type, element, new NameScope(sheet));
    }

    /// <summary>
    /// The index is taken just before the object is appended, so it equals its position in the
    /// list. Children follow their parent, whose number is therefore lower than theirs; roots get
    /// -1 as parent.
    /// </summary>
    private void Lay(Draft draft, int parent)
    {
        draft.Index = _objects.Count;
        // Must come before the numbering and the list of types below, or the added components
        // would miss their index.
        AddRequired(draft);
        foreach (var component in draft.Components) component.Index = _components++;
        string Own(string name) => draft.Attributes.TryGetValue(name, out var text) ? text.Text : "";
        // Only a text that reads as false switches an object off. A missing attribute leaves it
        // active, and so does an unreadable one, which is reported.
        bool active = !draft.Attributes.TryGetValue("active", out var flag) || ReadPlain(typeof(bool), flag, null) is not false;
        _drafts.Add(draft);
        // An unnamed object is called after its first component, which may be one that AddRequired
        // has just put in front.
        _objects.Add(new(draft.Name ?? draft.Components.FirstOrDefault()?.Type.Type.Name ?? "Box", Own("tag"), active, parent,
            new PlacementReader(draft, mistakes).Read(), [.. draft.Components.Select(c => c.Type)]));
        foreach (var child in draft.Children) Lay(child, draft.Index);
    }

    /// <summary>What a component requires comes before it, unless the file has it anyway.</summary>
    private static void AddRequired(Draft draft)
    {
        // Inserting at i pushes the asking component one place on, and i++ follows it. If B
        // requires A, [B] becomes [A, B] with i going from 0 to 1, so i still means B. A fitting
        // component that is already there, even further back or of a derived class, is enough and
        // stays where it is.
        for (int i = 0; i < draft.Components.Count; i++)
            foreach (var required in HookSet.Of(draft.Components[i].Type.Type).Required)
                if (!draft.Components.Exists(c => required.IsAssignableFrom(c.Type.Type)))
                    draft.Components.Insert(i++, new ComponentDraft(AuthoredType.Of(required)));
    }

    // ---- values

    private Value? ReadText(Type type, SourceText text, AuthoredMember? member = null)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsAssignableTo(typeof(ListenerList))) return ReadListeners(type, text);
        // Lists are tried before links, because a type such as IReadOnlyList<T> is an interface
        // and IsLink accepts any interface.
        if (EntryType(type) is { } entry)
        {
            // ToArray reads all entries before the check for null, so each bad one is reported,
            // though a single one drops the whole list. An empty text gives an empty list, not
            // null.
            var entries = Split(text.Text).Select(part => ReadText(entry, text with { Text = part }, member)).ToArray();
            return entries.Contains(null) ? null : new Value.Many(entry, type.IsArray, entries!);
        }
        if (TextValue.IsPlain(type)) return ReadPlain(type, text, member) is { } value ? new Value.Constant(value) : null;
        // A leading '#' means an object found through the text's own scope; anything else is taken
        // as the address of a template.
        if (IsLink(type)) return text.Text.StartsWith('#') ? ReadLink(type, text) : ReadTemplateLink(type, text);
        if (type.IsAssignableTo(typeof(EngineObject)))
        {
            var address = text.Text.ToLowerInvariant();
            if (type.IsAssignableTo(typeof(SettingsAsset))) CheckSheet(text, address, "settings");
            else CheckName(names?.Assets, address, text, "asset");
            return new Value.Asset(address, type);
        }
        return ReadRow(type, text);
    }

    /// <summary>A value that has a text form of its own, or nothing after a mistake.</summary>
    private object? ReadPlain(Type type, SourceText text, AuthoredMember? member)
    {
        var value = TextValue.Read(type, text.Text, out var problem);
        if (value == null) mistakes.Add(text.At, problem);
        // Addresses are compared in lower case, text keys exactly as written.
        if (member is { IsAddress: true }) CheckName(names?.Assets, text.Text.ToLowerInvariant(), text, "asset");
        if (member is { IsTextKey: true }) CheckName(names?.Texts, text.Text, text, "text");
        return value;
    }

    /// <summary>A small record whose parts are written in a row: "0.1 0.5".</summary>
    private Value? ReadRow(Type type, SourceText text)
    {
        var parts = text.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // A type without a public parameterless constructor is built by the constructor with as
        // many parameters as there are parts: "0.1 0.5" needs one with two. Reflection does not
        // list a struct's implicit constructor, so plain structs come this way too. Other types
        // are filled member by member below.
        var constructors = type.GetConstructor(Type.EmptyTypes) == null ? type.GetConstructors() : [];
        if (Array.Find(constructors, c => c.GetParameters().Length == parts.Length) is { } constructor)
        {
            var types = constructor.GetParameters().Select(p => p.ParameterType);
            var values = types.Zip(parts, (partType, part) => ReadPlain(partType, text with { Text = part }, null)).ToArray();
            return values.Contains(null) ? null : new Value.Constant(constructor.Invoke(values));
        }
        var members = AuthoredType.Of(type).Members;
        // Parts carry no names, so they are matched to Members by position, and the counts must be
        // equal.
        if (members.Length == parts.Length && members.All(m => TextValue.IsPlain(m.Type)))
        {
            var values = members.Zip(parts, (m, part) => (m, ReadText(m.Type, text with { Text = part }, m))).ToList();
            return values.Exists(v => v.Item2 == null) ? null : new Value.Record(AuthoredType.Of(type), values!);
        }
        mistakes.Add(text.At, $"'{text.Text}' is no {type.Name}. Write its parts as an element inside the component.");
        return null;
    }

    /// <param name="element">The member's own element, or its owner's, in which the entries of a list stand.</param>
    private Value? ReadElement(AuthoredMember member, XElement element, NameScope scope) =>
        ReadElement(member.Type, element, scope, AuthoredType.Plain(element.Name.LocalName) == member.Name ? null : member.Name[..^1]);

    /// <summary>
    /// When entryName is null, the element is the list's own and all its children are entries.
    /// Otherwise it is the owner's element, and only children called after the member without its
    /// last letter count: "Items" takes each &lt;Item&gt;.
    /// </summary>
    private Value? ReadElement(Type type, XElement element, NameScope scope, string? entryName = null)
    {
        // A list without child elements falls through to ReadText, which splits it at commas.
        if (EntryType(type) is { } entry && element.HasElements)
        {
            var entries = (entryName == null ? element.Elements() : element.Elements(entryName)).Select(e => ReadElement(entry, e, scope)).ToArray();
            return entries.Contains(null) ? null : new Value.Many(entry, type.IsArray, entries!);
        }
        bool isText = TextValue.IsPlain(type) || IsLink(type) || type.IsAssignableTo(typeof(ListenerList));
        // A record with neither attributes nor children is read in its row form, as in <Offset>0.1
        // 0.5</Offset>.
        if (isText || !element.HasAttributes && !element.HasElements)
            return ReadText(type, new SourceText(element.Value, element, scope));
        return ReadRecord(type, element, scope);
    }

    /// <summary>
    /// Does not return null: an unknown or unreadable member is reported and left out, and the rest
    /// of the record is kept.
    /// </summary>
    private Value.Record ReadRecord(Type type, XElement element, NameScope scope)
    {
        var record = AuthoredType.Of(type);
        var values = new List<(AuthoredMember, Value)>();
        AuthoredMember? Find(XObject at, string name)
        {
            if (record.Find(name) is { } member) return member;
            mistakes.Add(at, $"A {type.Name} has no '{name}'.{Nearest.Hint(name, record.Members.Select(m => m.Name))}");
            return null;
        }
        foreach (var attribute in element.Attributes())
            if (Find(attribute, attribute.Name.LocalName) is { } member
                && ReadText(member.Type, new SourceText(attribute.Value, attribute, scope), member) is { } value)
                values.Add((member, value));
        // Grouping by name lets three <Item> children fill their list once, with one call that
        // gets the owner's element. Taken singly, each would add the whole list again.
        foreach (var entries in element.Elements().GroupBy(child => child.Name.LocalName))
            if (record.FindListOf(entries.Key) is { } list)
            {
                if (ReadElement(list, element, scope) is { } value) values.Add((list, value));
            }
            else foreach (var child in entries)
                if (Find(child, child.Name.LocalName) is { } member && ReadElement(member, child, scope) is { } value)
                    values.Add((member, value));
        return new Value.Record(record, values);
    }

    /// <summary>Entries of a list stand between commas; those in brackets belong to a listener's argument.</summary>
    private static List<string> Split(string text)
    {
        var parts = new List<string>();
        int start = 0, depth = 0;
        // Runs one step past the end so that the last part is added too. In "#a.Set(1,2),
        // #b.Close" the first comma is met at depth 1 and skipped, the second at depth 0 and
        // splits, which gives two parts. Empty parts are dropped.
        for (int i = 0; i <= text.Length; i++)
        {
            if (i < text.Length && text[i] == '(') depth++;
            else if (i < text.Length && text[i] == ')') depth--;
            else if (i == text.Length || text[i] == ',' && depth == 0)
            {
                if (text[start..i].Trim() is { Length: > 0 } part) parts.Add(part);
                start = i + 1;
            }
        }
        return parts;
    }

    private static Type? EntryType(Type type)
    {
        if (type.IsArray) return type.GetElementType();
        if (!type.IsGenericType) return null;
        var entry = type.GetGenericArguments()[0];
        // Accepts List<T> and whatever a List<T> can be assigned to, such as IEnumerable<T>. Other
        // generic types, Listeners<T> among them, give null.
        return type.IsAssignableFrom(typeof(List<>).MakeGenericType(entry)) ? entry : null;
    }

    // ---- references

    private static bool IsLink(Type type) =>
        type == typeof(SceneObject) || type.IsAssignableTo(typeof(Transform)) || type.IsAssignableTo(typeof(Component)) || type.IsInterface;

    private Value? ReadLink(Type type, SourceText text)
    {
        var (draft, part) = Follow(text, text.Text);
        if (draft == null) return null;
        // A component named after the point must exist even where the link is to the object or its
        // transform and the name is not used further.
        if (part != "" && FindComponent(draft, part, text) == null) return null;
        if (type == typeof(SceneObject)) return new Value.ObjectLink(draft.Index);
        if (type.IsAssignableTo(typeof(Transform)))
        {
            if (type == typeof(Box) && draft.IsPlain) mistakes.Add(text.At, $"'{text.Text}' is a <node> and has no box.");
            return new Value.TransformLink(draft.Index);
        }
        var component = draft.Components.Find(c => (part == "" || c.Type.Type.Name == part) && type.IsAssignableFrom(c.Type.Type));
        if (component != null) return new Value.ComponentLink(component.Index);
        mistakes.Add(text.At, $"'{text.Text}' has no {type.Name}, only {Contents(draft)}.");
        return null;
    }

    /// <summary>Splits "#frame/title.Text" into the object and what stands after the point.</summary>
    private (Draft? Draft, string Part) Follow(SourceText text, string link)
    {
        // The link must start with '#', which both callers check, since its first character is cut
        // off unseen. In "#frame/title.Text" the point is at 12, so the path is "frame/title" and
        // the part "Text". Only the first point splits: "#frame.ShopScene.Close" leaves
        // "ShopScene.Close".
        int point = link.IndexOf('.');
        var path = link[1..(point < 0 ? link.Length : point)];
        var draft = text.Scope.Find(path, out var problem);
        if (draft == null) mistakes.Add(text.At, problem);
        return (draft, point < 0 ? "" : link[(point + 1)..]);
    }

    /// <summary>
    /// Reports the mistake itself, so callers just return on null.
    /// </summary>
    private ComponentDraft? FindComponent(Draft draft, string name, SourceText text)
    {
        var component = draft.Components.Find(c => c.Type.Type.Name == name);
        if (component == null) mistakes.Add(text.At, $"'{text.Text}': there is no {name} on it, only {Contents(draft)}.");
        return component;
    }

    private static string Contents(Draft draft) =>
        draft.Components.Count == 0 ? "an empty box" : string.Join(", ", draft.Components.Select(c => c.Type.Type.Name));

    private Value? ReadTemplateLink(Type type, SourceText text)
    {
        var address = text.Text.ToLowerInvariant();
        if (!CheckSheet(text, address, "template")) return null;
        // Any template can supply an object or a transform; a component or interface must be found
        // on the template's first object.
        bool isAnyObject = type == typeof(SceneObject) || type.IsAssignableTo(typeof(Transform));
        if (!isAnyObject && !sheets.RootClasses(address).Any(type.IsAssignableFrom))
            mistakes.Add(text.At, $"The template '{address}' has no {type.Name} on its first object.");
        return new Value.Template(address, type);
    }

    private bool CheckSheet(SourceText text, string address, string kind)
    {
        if (sheets.Get(address, mistakes) is { } sheet)
        {
            // A sheet that exists but cannot be got adds no message here, as Get was handed the
            // mistake list itself.
            if (sheet.Kind == kind) return true;
            mistakes.Add(text.At, $"'{address}' is a {sheet.Kind}, not a {kind}.");
        }
        else if (!sheets.Exists(address))
        {
            var hint = Nearest.Hint(address, sheets.Source.Addresses);
            mistakes.Add(text.At, $"There is no {kind} '{address}'; an object of this file would be '#{address}'.{hint}");
        }
        return false;
    }

    private void CheckName(IReadOnlySet<string>? known, string name, SourceText text, string kind)
    {
        // Without a list of known names, or with an empty name, nothing is checked.
        if (known == null || name == "" || known.Contains(name)) return;
        mistakes.Add(text.At, $"There is no {kind} '{name}'.{Nearest.Hint(name, known)}");
    }

    // ---- listeners

    private Value.Listening? ReadListeners(Type type, SourceText text)
    {
        // Stays null for events without a value, so that their methods can get an argument only
        // from the file.
        var valueType = type.IsGenericType ? type.GetGenericArguments()[0] : null;
        var bindings = Split(text.Text).Select(call => ReadListener(valueType, text, call, type == typeof(Question))).ToArray();
        return bindings.Contains(null) ? null : new Value.Listening(type, [.. bindings.Select(b => b!.Value)]);
    }

    /// <summary>"#controller.Close", "#frame.ShopScene.Close" or "#panel.SetActive(true)".</summary>
    /// <param name="answers">Only methods that tell whether all went well.</param>
    private (Value Target, MethodInfo Method, Value? Argument)? ReadListener(Type? valueType, SourceText text, string call, bool answers)
    {
        int bracket = call.IndexOf('(');
        // Three cases matter later: null without brackets, "" for "()", and otherwise the text, so
        // "#panel.SetActive(true)" gives "true".
        var argument = bracket < 0 ? null : call[(bracket + 1)..].TrimEnd(')').Trim();
        var link = bracket < 0 ? call : call[..bracket];
        if (!link.StartsWith('#') || !link.Contains('.'))
        {
            mistakes.Add(text.At, $"'{call}' is no listener; write '#object.Method'.");
            return null;
        }
        var (draft, part) = Follow(text, link);
        if (draft == null) return null;
        // With "Close" the point is -1, so the name starts at 0 and all components are searched.
        // With "ShopScene.Close" it is 9, and only components called ShopScene are.
        int point = part.IndexOf('.');
        if (point > 0 && FindComponent(draft, part[..point], text) == null) return null;
        var name = part[(point + 1)..];
        var components = draft.Components.FindAll(c => point < 0 || c.Type.Type.Name == part[..point]);

        bool Fits(MethodInfo method)
        {
            if (method.Name != name || method.IsGenericMethod || answers && method.ReturnType != typeof(Task<bool>)) return false;
            var parameters = method.GetParameters();
            // A method without parameters fits unless the file gives an argument. One with a
            // single parameter needs either a written argument or an event value of a fitting
            // type, so "()" selects only methods without parameters.
            if (parameters.Length == 0) return argument is not { Length: > 0 };
            if (parameters.Length > 1) return false;
            if (argument != null) return argument != "";
            return valueType != null && parameters[0].ParameterType.IsAssignableFrom(valueType);
        }
        // One that takes the value goes before one that leaves it.
        MethodInfo? Method(Type type) => type.GetMethods().Where(Fits).MaxBy(m => m.GetParameters().Length);

        Value? target = null;
        MethodInfo? found = null;
        // The first component in order that has a fitting method wins. The object itself is asked
        // last, and only if the link names no component.
        foreach (var component in components)
            if ((found = Method(component.Type.Type)) != null)
            {
                target = new Value.ComponentLink(component.Index);
                break;
            }
        if (found == null && point < 0 && (found = Method(typeof(SceneObject))) != null) target = new Value.ObjectLink(draft.Index);
        if (found == null)
        {
            // Property accessors and the methods of object are no use as hints. The name itself is
            // left out as well, since a method of that name may exist and merely not fit.
            var known = components.SelectMany(c => c.Type.Type.GetMethods()).Concat(typeof(SceneObject).GetMethods())
                .Where(m => !m.IsSpecialName && m.DeclaringType != typeof(object)).Select(m => m.Name).Distinct();
            mistakes.Add(text.At,
                $"'{call}': there is no such method for this event{(answers ? " that returns a Task<bool>" : "")}.{Nearest.Hint(name, known.Where(k => k != name))}");
            return null;
        }
        // A null argument means that nothing is fixed: the method gets the event's value or is
        // called without one.
        if (argument is not { Length: > 0 }) return (target!, found, null);
        // The argument is read by the parameter's type, so it may itself be a link or a list; if
        // that fails, the listener is dropped.
        var value = ReadText(found.GetParameters()[0].ParameterType, text with { Text = argument });
        return value == null ? null : (target!, found, value);
    }
}
