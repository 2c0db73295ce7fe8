namespace Engine;

/// <summary>The sprites of one address, and their hold on the pages that they are cut out of.</summary>
internal sealed class SpriteSet : IDisposable
{
    private static readonly SharedValues<(Bundle Bundle, Bundle.Slice Page), Texture> Pages = new(static page => page.Dispose());

    private readonly List<SharedValues<(Bundle, Bundle.Slice), Texture>.Share> _pages = [];

    public Sprite[] Sprites { get; private set; } = [];

    /// <summary>Decoded pages in memory.</summary>
    internal static int LoadedPages => Pages.Count;

    public static async Task<SpriteSet> LoadAsync(Bundle bundle, Bundle.Entry entry)
    {
        var set = new SpriteSet();
        try
        {
            var textures = new Dictionary<Bundle.Slice, Texture>();
            foreach (var page in entry.Sprites!.Select(sprite => sprite.Page).Distinct())
            {
                var share = Pages.Take((bundle, page), () => Task.FromResult(bundle.ReadPage(page)));
                set._pages.Add(share);
                var texture = textures[page] = await share.Value.ConfigureAwait(false);
                // Else the frame that shows it first would read it again.
                if (texture.Rests) await Task.Run(texture.Wake).ConfigureAwait(false);
            }
            set.Sprites = bundle.CutSprites(entry, page => textures[page]);
            return set;
        }
        catch
        {
            set.Dispose();
            throw;
        }
    }

    public void Dispose() => _pages.ForEach(Pages.Return);
}
