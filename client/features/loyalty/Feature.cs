using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Feature;
using Source.Network.Endpoints.Heartbeat;
using Source.Utils;

namespace Source.Features.Loyalty;

/// <summary>The player's loyalty status, from 0 (none) to 8.</summary>
public sealed class Feature() : BaseFeature<Feature>("loyalty")
{
    private static readonly string[] LoyaltyLevelSlugs = ["none", .. TextIcons.LoyaltySymbols];

    private int _level;

    public int Level
    {
        get => _level;
        set
        {
            _level = value;
            SetDirty();
        }
    }

    public static string GetLoyaltyLevelName(int level) => App.Instance.Localization.GetTranslatedText("loyalty." + SlugOf(level));

    public static string GetLoyaltyLevelIconAddress(int level) => "profile/loyalty/ico_" + SlugOf(level);

    protected override Task InitializeAsync()
    {
        App.Instance.Data.HeartbeatReceived += SetLoyaltyData;
        return Task.CompletedTask;
    }

    private void SetLoyaltyData(HeartbeatRequest request)
    {
        if (request.ObjectResponse?["loyalty"] is JObject loyalty && loyalty["level"] is JValue { Type: JTokenType.Integer } level) Level = (int)level;
    }

    // A level that is new to this version must not break the screens that show it.
    private static string SlugOf(int level) => LoyaltyLevelSlugs[Math.Clamp(level, 0, LoyaltyLevelSlugs.Length - 1)];
}
