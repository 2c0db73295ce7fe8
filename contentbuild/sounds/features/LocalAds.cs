using static ContentBuild.Sounds.Instruments;
using static ContentBuild.Sounds.Music;

namespace ContentBuild.Sounds.Features;

/// <summary>What runs under the clips of the house: a merry walk, as long as a clip.</summary>
internal sealed class LocalAds : IPage
{
    public Dictionary<string, Func<Track>> Recipes => new()
    {
        ["localads/sounds/tune"] = () => Phrases.Piece([F, Dm, Bb, C, F, Am, Gm, C], 0.47, [0, 2, 1, 3, 0, 2, 3, 1], Marimba, "81 . 84 81 77 . 81 . 82 . 86 82 84 . . . 81 . 84 88 86 . 84 . 82 81 79 77 79", Bell),
    };
}
