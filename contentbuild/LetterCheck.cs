using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using Engine;

namespace ContentBuild;

/// <summary>Letters that are too small for a window of 1280x720, also those to which a long text may shrink.</summary>
internal static class LetterCheck
{
    private const float Smallest = 13;

    public static IEnumerable<Mistake> Run(string content) =>
        from file in Directory.EnumerateFiles(content, "*.xml", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
        from size in SmallSizes(file)
        let place = (IXmlLineInfo)size
        select new Mistake(Path.GetRelativePath(content, file).Replace('\\', '/'), place.LineNumber, place.LinePosition,
            $"{size.Name}=\"{size.Value}\": nobody can read letters below {Smallest}.");

    private static IEnumerable<XAttribute> SmallSizes(string file)
    {
        XDocument document;
        try
        {
            document = XDocument.Load(file, LoadOptions.SetLineInfo);
        }
        catch (XmlException)
        {
            return []; // the check of scenes says where it is broken
        }
        return document.Descendants().Attributes()
            .Where(attribute => attribute.Name.LocalName is "fontSize" or "minFontSize"
                && float.TryParse(attribute.Value, CultureInfo.InvariantCulture, out float size) && size < Smallest);
    }
}
