using System.Xml.Linq;
using ContentBuild.Art;
using ContentBuild.Sounds;
using Engine;
using Source.AssetManagement.Assets;

namespace ContentBuild;

/// <summary>Checks the scenes of a content folder against everything that they may name. Nothing has to be built for that.</summary>
public static class SceneCheck
{
    public static List<Mistake> Run(string content)
    {
        // The classes that scenes are made of are found in the assemblies that are loaded.
        _ = typeof(AssetManager).Assembly.GetName();
        var (assets, texts) = (Assets(content), Texts(content));
        return
        [
            .. ContentCheck.Run(new FolderSource(content), new ContentNames(assets, texts)),
            .. RewardCheck.Run(content, assets, texts), .. WordingCheck.Run(content), .. LetterCheck.Run(content),
        ];
    }

    private static HashSet<string> Assets(string content)
    {
        var names = PictureBook.Read(content, []).Select(picture => picture.Address).Concat(SoundBook.Addresses).ToHashSet();
        foreach (var file in Directory.EnumerateFiles(content, "*.xml", SearchOption.AllDirectories))
        {
            if (Path.GetFileName(file) == "colors.xml") names.UnionWith(Names(file, "color", "colors/"));
            else if (Path.GetFileName(file) == "fonts.xml")
                names.UnionWith([.. Names(file, "font", "fonts/"), .. Names(file, "material", "fonts/materials/")]);
            else names.Add(Path.GetRelativePath(content, file)[..^".xml".Length].Replace('\\', '/'));
        }
        // What comes in a bundle of its own is named without that folder.
        names.UnionWith([.. names.Where(name => name.StartsWith("dlc/", StringComparison.Ordinal)).Select(name => name["dlc/".Length..])]);
        return names;
    }

    private static IEnumerable<string> Names(string file, string kind, string folder) =>
        XDocument.Load(file).Root!.Elements(kind).Select(element => folder + (string?)element.Attribute("name"));

    private static HashSet<string> Texts(string content) =>
        Directory.EnumerateFiles(content, "texts.ini", SearchOption.AllDirectories).SelectMany(File.ReadLines)
            .Where(line => line.Contains('=') && !line.StartsWith(';')).Select(line => line.Split('=')[0].Trim()).ToHashSet();
}
