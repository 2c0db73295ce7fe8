using System.Xml;
using System.Xml.Linq;

namespace ContentBuild;

/// <summary>Reads the XML files of the content, and says where in them a mistake is.</summary>
internal static class ContentFile
{
    /// <summary>The outermost element. A file that is no XML becomes a problem, and gives nothing.</summary>
    public static XElement? Read(string file, ICollection<string> problems)
    {
        try
        {
            var document = XDocument.Load(file, LoadOptions.SetLineInfo);
            document.AddAnnotation(file);
            return document.Root;
        }
        catch (XmlException broken)
        {
            problems.Add($"{file}: {broken.Message}");
            return null;
        }
    }

    /// <summary>The file and the line of an element.</summary>
    public static string Place(this XElement element) => $"{element.Document!.Annotation<string>()}({((IXmlLineInfo)element).LineNumber})";
}
