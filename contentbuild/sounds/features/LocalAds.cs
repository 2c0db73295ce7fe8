using static ContentBuild.Sounds.Instruments;

namespace ContentBuild.Sounds.Features;

/// <summary>What a clip of the house opens with: short, so that it disturbs nobody's music.</summary>
internal sealed class LocalAds : IPage
{
    public Dictionary<string, Func<Track>> Recipes => new()
    {
        ["localads/sounds/jingle"] = () => new Track(3.2).Tune(0, 0.16, "65 69 72 . 74 72 77 . 81", Marimba, 0.4, 0.5).Cheer(1.5, 0.28, "65+69+72 70+74+77 69+72+77+81", 1.2, 0.22).Reverb(0.15, 0.6).Level(-11),
    };
}
