namespace Source.Features.Symbols.Components;

/// <summary>A book as it stands on the shelf: its leather, its motif and its name.</summary>
public sealed class BookPicture : Component
{
    private static readonly Color Dark = new(0.5f, 0.5f, 0.5f, 1);

    public AlbumPicture? cover;
    public SkinableImage? logo;
    public SkinableText? title;

    public Book? Book
    {
        set
        {
            SceneObject.SetActive(value != null);
            if (value == null) return;
            // What is still closed lies in the dark.
            var light = value.Status == Book.BookStatus.Upcoming ? Dark : Color.White;
            cover?.Color = light;
            logo?.Color = light;
            cover?.Show(Look.Cover(value.Theme), value.BookCoverUrl);
            logo.Picture(Look.Logo(value.Theme));
            title?.Value = Look.Title(value.Title);
        }
    }
}
