using Engine;
using Source.AssetManagement.Assets.Skinable;

namespace Source.Features.Symbols.Components;

/// <summary>A book as it stands on the shelf: its leather, its motif and its name.</summary>
public sealed class BookPicture : Component
{
    public AlbumPicture? cover;
    public SkinableImage? logo;
    public SkinableText? title;

    public Book? Book
    {
        set
        {
            SceneObject.SetActive(value != null);
            if (value == null) return;
            cover?.Show(Look.Cover(value.Theme), value.BookCoverUrl);
            logo?.Address = Look.Logo(value.Theme);
            title?.Value = Look.Title(value.Title);
        }
    }

    public Color Color
    {
        set
        {
            cover?.Color = value;
            logo?.Color = value;
        }
    }
}
