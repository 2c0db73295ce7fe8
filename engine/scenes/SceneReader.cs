/*
 * Reads the XML of a scene or template into a tree of drafts and hands it to BlueprintWriter.
 * ReadObject makes a draft from an element; ReadUse reads a template with a NameScope of its own
 * and comes back through ReadTemplate for templates within templates. Change puts an element's
 * words on a draft, for new objects, used templates and change elements alike, so what is applied
 * later wins. Samples are applied last, when all names are known. Mistakes are collected in the
 * shared list and reading goes on, with null for what could not be made.
 */
using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Engine;

/// <summary>Turns a file, with the templates it uses, into a blueprint. A mistake does not stop it, so all are found in one go.</summary>
internal sealed partial class SceneReader(SheetStore sheets, MistakeList mistakes, ContentNames? names = null)
{
    /// <summary>
    /// On an element that uses a template these go to the template's root object; every other
    /// attribute but "template" is taken for a parameter. So no parameter may bear one of these
    /// names.
    /// </summary>
    private static readonly string[] OwnAttributes =
        ["name", "tag", "active", "at", "anchors", "pivot", "pos", "size", "width", "height", "margin", "scale", "turn", "if", "slot"];

    /// <summary>Templates that every screen uses; their names are elements of their own.</summary>
    private const string CommonFolder = "common/";

    /// <summary>
    /// What was said for an old place and is dropped with a new "at". Size and pivot outlive it.
    /// </summary>
    private static readonly string[] PlaceAttributes = ["anchors", "pos", "margin"];

    /// <summary>
    /// Addresses of the templates being read, outermost first. ReadUse refuses one that is on it,
    /// which ends circles: if b uses c and c uses b, the list is b, c when b comes up again.
    /// </summary>
    private readonly List<string> _using = [];

    /// <summary>Reads a scene or template, with the changes of one of its samples if that is asked for.</summary>
    public Blueprint? Read(Sheet sheet, string? sample = null)
    {
        var scope = new NameScope(sheet);
        List<Draft> roots;
        if (sheet.Kind == "scene")
        {
            roots = ReadChildren(sheet.Root, scope);
            if (roots.Count == 0) mistakes.Add(sheet.Root, "The scene is empty.");
        }
        else
        {
            if (ReadTemplate(sheet, scope) is not { } root) return null;
            roots = [root];
        }
        // Only now do all names have their drafts, and the writer has not yet run.
        if (sample != null) Apply(sample, sheet, scope);
        return roots.Count == 0 ? null : new BlueprintWriter(sheets, mistakes, names).Write(sheet, roots);
    }

    public Draft? ReadTemplate(Sheet sheet) => ReadTemplate(sheet, new NameScope(sheet));

    private Draft? ReadTemplate(Sheet sheet, NameScope scope)
    {
        foreach (var attribute in sheet.Root.Attributes())
        {
            var name = attribute.Name.LocalName;
            if (OwnAttributes.Contains(name)) mistakes.Add(attribute, $"Every object has a '{name}'; call the parameter something else.");
            // A root attribute is a parameter with its default. TryAdd keeps the value that
            // ReadUse has put there first.
            scope.Parameters.TryAdd(name, new SourceText(attribute.Value, attribute, scope));
        }
        // Counted before any "if" is looked at, so an object that is left out still counts.
        int count = sheet.Root.Elements().Count(e => e.Name.LocalName != "sample");
        if (count != 1) mistakes.Add(sheet.Root, $"A template has one object in it, not {count}.");
        var roots = ReadChildren(sheet.Root, scope);
        if (roots.Count == 0) return null;
        var root = roots[0];
        // A name from a template inside belongs to that template's scope, so a root that is itself
        // a use without a name takes this file's name.
        if (root.NamedIn != scope) root.Name = sheet.ShortName;
        // Only a slot written in this template counts, not one of a template inside it. When the
        // slot sits on a used template below the root, part.Slot leads on to that one's own slot.
        foreach (var part in root.Below.Prepend(root))
            if (part.Attributes.TryGetValue("slot", out var slot) && slot.Scope == scope) root.Slot = part == root ? root : part.Slot;
        return root;
    }

    private List<Draft> ReadChildren(XElement parent, NameScope scope)
    {
        var children = new List<Draft>();
        foreach (var element in parent.Elements())
            if (element.Name.LocalName != "sample" && ReadObject(element, scope) is { } child) children.Add(child);
        return children;
    }

    private Draft? ReadObject(XElement element, NameScope scope)
    {
        // Comes first, so nothing in an element that is left out is read or can be a mistake.
        if (IsLeftOut(element, scope)) return null;
        var kind = element.Name.LocalName;
        if (kind == "use")
        {
            if (element.Attribute("template") is { } link) return ReadUse(element, scope, Fill(link, scope).Text.ToLowerInvariant(), link);
            mistakes.Add(element, "Which template? Write <use template=\"folder/name\" />.");
            return null;
        }
        if (char.IsUpper(kind[0]))
        {
            mistakes.Add(element, $"The component '{kind}' belongs into an object.");
            return null;
        }
        // Before components: the building blocks mean the same everywhere, whatever classes a feature brings.
        var common = CommonFolder + kind.Replace('.', '/');
        // A dot in the element's name stands for a folder: "list.row" is the template
        // "common/list/row".
        if (sheets.Exists(common)) return ReadUse(element, scope, common, element);
        var draft = new Draft(element, scope) { IsPlain = kind == "node" };
        if (kind is not ("box" or "node"))
        {
            var type = AuthoredClasses.Find<Component>(char.ToUpperInvariant(kind[0]) + kind[1..], scope.Sheet.Address, out var problem);
            if (type == null)
            {
                // Find's own message is passed on when it holds " may be "; the test hangs on that
                // wording.
                mistakes.Add(element, problem.Contains(" may be ") ? problem : $"'{kind}' is no object.{Nearest.Hint(kind, ObjectNames)}");
                return null;
            }
            draft.Components.Add(draft.Main = new ComponentDraft(AuthoredType.Of(type)));
        }
        Change(draft, element, scope, null);
        if (draft.Name != null) scope.Add(draft.Name, draft);
        return draft;
    }

    /// <summary>
    /// Only an empty text and "false" leave out: "{icon}" with an empty parameter does, "0" does
    /// not.
    /// </summary>
    private bool IsLeftOut(XElement element, NameScope scope) =>
        element.Attribute("if") is { } condition && Fill(condition, scope).Text is "" or "false";

    private IEnumerable<string> ObjectNames =>
    [
        "box", "node", "use", .. AuthoredClasses.Names.Select(AuthoredType.Plain),
        .. sheets.Source.Addresses.Where(a => a.StartsWith(CommonFolder)).Select(a => a[CommonFolder.Length..].Replace('/', '.')),
    ];

    /// <param name="link">What names the template, for messages.</param>
    private Draft? ReadUse(XElement element, NameScope scope, string address, XObject link)
    {
        if (sheets.Get(address, mistakes) is not { Kind: "template" } sheet)
        {
            var hint = Nearest.Hint(address, sheets.Source.Addresses);
            if (!sheets.Exists(address)) mistakes.Add(link, $"There is no template '{address}'.{hint}");
            else if (sheets.Get(address, mistakes) != null) mistakes.Add(link, $"'{address}' is no template.");
            return null;
        }
        if (_using.Contains(address))
        {
            mistakes.Add(link, $"'{address}' would contain itself.");
            return null;
        }

        var inner = new NameScope(sheet, scope);
        foreach (var attribute in element.Attributes())
        {
            var name = attribute.Name.LocalName;
            if (name == "template" || OwnAttributes.Contains(name)) continue;
            var known = sheet.Root.Attributes().Select(a => a.Name.LocalName);
            // Filled with the caller's scope, so braces in the value mean the caller's parameters,
            // not those of the template.
            if (known.Contains(name)) inner.Parameters[name] = Fill(attribute, scope);
            else mistakes.Add(attribute, $"The template has no '{name}'.{Nearest.Hint(name, known.Concat(OwnAttributes))}");
        }
        if (ContentOf(element, scope) is { } content)
        {
            if (sheet.Root.Attribute("text") != null) inner.Parameters["text"] = content;
            else mistakes.Add(content.At, "Text between the tags is the parameter 'text', which this template does not have.");
        }
        _using.Add(address);
        var draft = ReadTemplate(sheet, inner);
        _using.RemoveAt(_using.Count - 1);
        if (draft == null) return null;

        // After the template has been read, so that the element's words replace the template's.
        Change(draft, element, scope, inner);
        // A name that came from within the template stays there; only one given here is made known
        // in the caller's scope.
        if (element.Attribute("name") != null) scope.Add(draft.Name!, draft);
        return draft;
    }

    /// <summary>Puts on an object what an element says: attributes, components and children. Later words replace earlier ones.</summary>
    /// <param name="inner">The names inside the template, when the element uses one.</param>
    private void Change(Draft draft, XElement element, NameScope scope, NameScope? inner)
    {
        bool isUse = inner != null, isChange = element.Name.LocalName == "change";
        // Only ReadUse passes inner. Main is then left alone, because the other attributes were
        // taken as parameters already.
        var main = isUse ? null : draft.Main;
        // Before the attributes are read, so a margin or pos beside the new "at" stays: over a
        // template with pos "0 5", at "top" with margin "0 10 0 0" drops the pos and keeps the new
        // margin.
        if (element.Attribute("at") != null)
            foreach (var old in PlaceAttributes) draft.Attributes.Remove(old);
        if (element.Attribute("size") != null)
        {
            draft.Attributes.Remove("width");
            draft.Attributes.Remove("height");
        }
        foreach (var attribute in element.Attributes())
        {
            var name = attribute.Name.LocalName;
            if (name == "name")
            {
                // In a change the name is the path to the object, not a new name for it.
                if (!isChange) (draft.Name, draft.NamedIn) = (Fill(attribute, scope).Text, scope);
            }
            else if (OwnAttributes.Contains(name))
            {
                // An attribute whose parameter is empty leaves what was there before.
                if (Fill(attribute, scope) is { IsUnset: false } text) draft.Attributes[name] = text;
            }
            else if (isUse) continue;
            else if (main != null) Set(main, attribute, scope);
            else mistakes.Add(attribute, $"An object has no '{name}'.{Nearest.Hint(name, OwnAttributes)}");
        }
        if (main != null) SetContent(main, element, scope);

        // Two components of one class are two, whether the template has any or not.
        var free = isUse || isChange ? draft.Components.ToList() : [];
        // The list above is a copy that ReadComponent uses up: with one Button in the template,
        // the first Button here changes it and a second one is added.
        foreach (var child in element.Elements())
        {
            var kind = child.Name.LocalName;
            if (kind == "change")
            {
                if (inner == null) mistakes.Add(child, "<change> stands in a <use> or <sample>.");
                else ChangeInside(child, scope, inner);
            }
            else if (char.IsUpper(kind[0])) ReadComponent(draft, child, scope, free);
            else if (ReadObject(child, scope) is { } made) (isUse ? draft.Slot : draft).Children.Add(made);
        }
    }

    /// <summary>
    /// Finds the object among the names in inner, but fills the values in scope, that of the
    /// writer. Change gets no inner here, so attributes reach the object's main component and
    /// children go into the object itself, not its slot.
    /// </summary>
    private void ChangeInside(XElement element, NameScope scope, NameScope inner)
    {
        if (element.Attribute("name") is not { } path)
        {
            mistakes.Add(element, "Which object? Write <change name=\"title\" …>.");
            return;
        }
        if (inner.Find(path.Value, out var problem) is { } target) Change(target, element, scope, null);
        else mistakes.Add(path, problem);
    }

    /// <param name="free">The components that it may change instead of adding one.</param>
    private void ReadComponent(Draft draft, XElement element, NameScope scope, List<ComponentDraft> free)
    {
        if (IsLeftOut(element, scope)) return;
        var type = AuthoredClasses.Find<Component>(element.Name.LocalName, scope.Sheet.Address, out var problem);
        if (type == null)
        {
            mistakes.Add(element, problem);
            return;
        }
        // A special kind of button takes the place of the template's plain one, with all that was said about that.
        var component = free.Find(c => c.Type.Type == type) ?? free.Find(c => type.IsSubclassOf(c.Type.Type));
        if (component == null) draft.Components.Add(component = new ComponentDraft(AuthoredType.Of(type)));
        else free.Remove(component);
        component.Type = AuthoredType.Of(type);
        foreach (var attribute in element.Attributes())
            if (attribute.Name.LocalName != "if") Set(component, attribute, scope);
        foreach (var child in element.Elements())
        {
            // An entry of a list stands right in the component, so the member is given the whole
            // component element; any other child is the member's own element.
            var list = component.Type.FindListOf(child.Name.LocalName);
            if ((list ?? Member(component, child, child.Name.LocalName)) is not { } member) continue;
            // A member has either a text or an element, and the later one wins; Set does the
            // reverse.
            component.Elements[member] = (list == null ? child : element, scope);
            component.Texts.Remove(member);
        }
        SetContent(component, element, scope);
    }

    private void Set(ComponentDraft component, XAttribute attribute, NameScope scope)
    {
        if (Member(component, attribute, attribute.Name.LocalName) is { } member) Set(component, member, Fill(attribute, scope));
    }

    private static void Set(ComponentDraft component, AuthoredMember member, SourceText text)
    {
        if (text.IsUnset) return;
        component.Texts[member] = text;
        component.Elements.Remove(member);
    }

    /// <summary>Text between the tags is the component's value; long texts with tags of their own stand there as CDATA.</summary>
    private void SetContent(ComponentDraft component, XElement element, NameScope scope)
    {
        if (ContentOf(element, scope) is not { } text) return;
        if (component.Type.Find("value") is { } member) Set(component, member, text);
        else mistakes.Add(text.At, $"A {component.Type.Type.Name} takes no text between its tags.");
    }

    private SourceText? ContentOf(XElement element, NameScope scope)
    {
        // CDATA is an XText too. Only the first text that is not blank counts.
        if (element.Nodes().OfType<XText>().FirstOrDefault(t => !string.IsNullOrWhiteSpace(t.Value)) is not { } text) return null;
        // Lines may be indented like the rest of the file.
        return Fill(string.Join('\n', text.Value.Trim().Split('\n', StringSplitOptions.TrimEntries)), text, scope);
    }

    private AuthoredMember? Member(ComponentDraft component, XObject at, string name)
    {
        if (component.Type.Find(name) is { } member) return member;
        mistakes.Add(at, $"A {component.Type.Type.Name} has no '{name}'.{Nearest.Hint(name, component.Type.Members.Select(m => m.Name))}");
        return null;
    }

    /// <summary>The names of a screen's samples: they stand in its own file or in one beside it, called "….samples.xml".</summary>
    public static IEnumerable<string?> Samples(Sheet sheet, SheetStore sheets, MistakeList mistakes) =>
        SampleElements(sheet, sheets, mistakes).Select(s => s.Attribute("name")?.Value);

    /// <summary>
    /// The screen's own samples come first, so of two with the same name Apply takes that one.
    /// </summary>
    private static IEnumerable<XElement> SampleElements(Sheet sheet, SheetStore sheets, MistakeList mistakes) =>
        sheet.Root.Elements("sample").Concat(sheets.Get(sheet.Address + ".samples", mistakes)?.Root.Elements("sample") ?? []);

    /// <summary>Makes the changes of a sample.</summary>
    private void Apply(string sample, Sheet sheet, NameScope scope)
    {
        var samples = SampleElements(sheet, sheets, mistakes).ToList();
        var element = samples.Find(e => e.Attribute("name")?.Value == sample);
        if (element == null)
        {
            var hint = Nearest.Hint(sample, samples.Select(s => s.Attribute("name")?.Value ?? ""));
            mistakes.Add(sheet.Root, $"There is no sample '{sample}'.{hint}");
            return;
        }
        // The screen's own scope serves both to find the objects and to fill the values. Parameter
        // elements with a name are let pass; the method Parameters reads them on its own.
        foreach (var child in element.Elements())
            if (child.Name.LocalName == "change") ChangeInside(child, scope, scope);
            else if (child.Name.LocalName != "parameter" || child.Attribute("name") == null)
                mistakes.Add(child, "A sample holds <change name=\"…\" /> and <parameter name=\"…\" value=\"…\" />.");
    }

    /// <summary>What a sample gives to the screen's controller. Mistakes are told by who builds the screen.</summary>
    public static IEnumerable<SampleParameter> Parameters(Sheet sheet, SheetStore sheets, string sample) =>
        SampleElements(sheet, sheets, new MistakeList()).Where(s => s.Attribute("name")?.Value == sample).Elements("parameter")
            .Select(p => new SampleParameter(p.Attribute("name")?.Value ?? "", p.Attribute("value")?.Value ?? p.Value, p.Attribute("type")?.Value));

    private SourceText Fill(XAttribute attribute, NameScope scope) => Fill(attribute.Value, attribute, scope);

    /// <summary>Puts the parameters of a template in the place of their names in braces. Other braces stay as they are.</summary>
    private SourceText Fill(string text, XObject at, NameScope scope)
    {
        var parameters = scope.Parameters;
        if (!text.Contains('{') || parameters.Count == 0) return new SourceText(text, at, scope);
        // "{a} {b}" gets in here too; "a} {b" is no parameter, so it goes on to the replacement
        // below.
        if (text[0] == '{' && text[^1] == '}')
        {
            var name = text[1..^1];
            // Keeps the place where the value was written, so messages point there. An empty value
            // unsets the attribute only when it is all of the text: "{size}" is unset, "Hello
            // {name}" becomes "Hello ".
            if (parameters.TryGetValue(name, out var whole)) return whole with { IsUnset = whole.Text == "" };
            // Texts have braces of their own, so only what looks like a parameter is one written wrongly.
            var hint = Nearest.Hint(name, parameters.Keys);
            if (hint != "") mistakes.Add(at, $"The template has no parameter '{name}'.{hint}");
        }
        // One pass: braces in a value that was put in are not filled again.
        var filled = Braces().Replace(text, m => parameters.TryGetValue(m.Groups[1].Value, out var part) ? part.Text : m.Value);
        return new SourceText(filled, at, scope);
    }

    /// <summary>
    /// Matches word characters only, so "{0:N2}" is never a match, and "{0}" stays unless a
    /// parameter is called 0.
    /// </summary>
    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Braces();
}
