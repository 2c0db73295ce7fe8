using System.Collections.Concurrent;
using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>One parsed content file.</summary>
internal sealed record Sheet(string Address, XElement Root)
{
    public string File => Address + ".xml";
    public string Kind => Root.Name.LocalName;

    /// <summary>The feature's folder and the file's own name, without the folders between.</summary>
    public string ShortName => Address[(Address.LastIndexOf('/') + 1)..];
}

/// <summary>Parses every file once, however many others use it.</summary>
internal sealed class SheetStore(IContentSource source)
{
    private readonly ConcurrentDictionary<string, Type[]> _rootClasses = [];
    private readonly ConcurrentDictionary<string, (Sheet? Sheet, XmlException? Error)> _sheets = [];

    public IContentSource Source => source;

    /// <summary>The file, or nothing: either there is none, or it is no XML, which is then among the mistakes.</summary>
    public Sheet? Get(string address, MistakeList mistakes)
    {
        var (sheet, error) = _sheets.GetOrAdd(address, Parse);
        if (error != null) mistakes.Add(address + ".xml", error.LineNumber, error.LinePosition, error.Message.Split(" Line ")[0]);
        return sheet;
    }

    /// <summary>What a template has on its first object, so that fields that hold it can be checked.</summary>
    public Type[] RootClasses(string address) => _rootClasses.GetOrAdd(address, ReadRootClasses);

    private Type[] ReadRootClasses(string address)
    {
        // The template's own mistakes are told when it is read for itself.
        var mistakes = new MistakeList();
        var root = new SceneReader(this, mistakes).ReadTemplate(Get(address, mistakes)!);
        return root == null ? [] : [.. root.Components.Select(c => c.Type.Type)];
    }

    public bool Exists(string address) => _sheets.GetOrAdd(address, Parse) is not (null, null);

    private (Sheet?, XmlException?) Parse(string address)
    {
        if (source.ReadText(address) is not { } text) return default;
        try
        {
            var document = XDocument.Parse(text, LoadOptions.SetLineInfo);
            var sheet = new Sheet(address, document.Root!);
            document.AddAnnotation(sheet);
            return (sheet, null);
        }
        catch (XmlException e)
        {
            return (null, e);
        }
    }
}
