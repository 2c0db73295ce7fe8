using System.Text;
using ContentBuild.Art;
using Engine;

namespace ContentBuild;

/// <summary>One asset before it is packed.</summary>
/// <param name="Skin">The skin that overrides the shared version, or empty for the shared one.</param>
/// <param name="Pictures">What sprites are drawn from; empty for everything else.</param>
/// <param name="Bytes">The asset as the client reads it; empty for sprites.</param>
internal sealed record RawAsset(string Skin, string Address, string Kind, IReadOnlyList<Picture> Pictures, byte[] Bytes)
{
    public static RawAsset Of(IGrouping<(string Skin, string Address), Picture> sprites) => new(sprites.Key.Skin, sprites.Key.Address, "sprite", [.. sprites], []);

    private bool IsLayout => Kind is "scene" or "template" or "settings";

    /// <summary>Scenes and templates refer to each other all the time, so they travel together; the rest goes by feature.</summary>
    public string Folder => IsLayout ? "layouts" : Address.Contains('/') ? Address[..Address.IndexOf('/')] : "common";

    /// <summary>Changes when the packed asset would.</summary>
    public string Hash => Pictures.Count > 0 ? string.Concat(Pictures.Select(picture => picture.Sprite + picture.Hash())) : Catalogue.HashOf(Bytes);

    /// <summary>What the asset's text puts between quotation marks; some of it may be addresses of other assets.</summary>
    public IEnumerable<string> Mentions => IsLayout ? Encoding.UTF8.GetString(Bytes).Split('"').Where((_, place) => place % 2 == 1).Select(text => text.ToLowerInvariant()) : [];
}
