using System.Text;
using System.Text.RegularExpressions;
using ContentBuild.Art;
using Engine;

namespace ContentBuild;

/// <summary>One asset before it is packed.</summary>
/// <param name="Skin">The skin that overrides the shared version, or empty for the shared one.</param>
/// <param name="Pictures">What sprites are drawn from; empty for everything else.</param>
/// <param name="Bytes">Empty for what is only made when it is packed.</param>
internal record RawAsset(string Skin, string Address, string Kind, IReadOnlyList<Picture> Pictures, byte[] Bytes)
{
    public static RawAsset Of(IGrouping<(string Skin, string Address), Picture> sprites) =>
        new(sprites.Key.Skin, sprites.Key.Address, "sprite", [.. sprites], []);

    public bool IsLayout => Kind is "scene" or "template" or "settings";

    /// <summary>Scenes and templates refer to each other all the time, so they travel together; the rest goes by feature.</summary>
    public string Folder => IsLayout ? "layouts" : Address.Contains('/') ? Address[..Address.IndexOf('/')] : "common";

    /// <summary>Changes when the packed asset would.</summary>
    public virtual string Hash =>
        Pictures.Count > 0 ? string.Concat(Pictures.Select(picture => picture.Sprite + picture.Hash())) : Catalogue.HashOf(Bytes);

    /// <summary>The asset as the client reads it; nothing for sprites.</summary>
    public virtual byte[] Read() => Bytes;

    /// <summary>
    /// Everything in the asset's text that may be the address of another: what stands between quotation marks, and elements
    /// named after common templates.
    /// </summary>
    public IEnumerable<string> Mentions
    {
        get
        {
            if (!IsLayout) return [];
            var text = Encoding.UTF8.GetString(Bytes);
            return text.Split('"').Where((_, place) => place % 2 == 1)
                .SelectMany(value => value.ToLowerInvariant().Split(',', StringSplitOptions.TrimEntries))
                .Concat(Element.Matches(text).Select(match => "common/" + match.Groups[1].Value.Replace('.', '/')));
        }
    }

    private static readonly Regex Element = new(@"<([a-z][\w.-]*)");
}
