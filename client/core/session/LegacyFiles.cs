using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.KpiManagement;
using Source.Core.Network;

namespace Source.Core;

/// <summary>What the files of the older app tell. Each may be missing.</summary>
internal sealed class LegacyFiles
{
    private const string Tag = "session";

    public required string Folder { get; init; }
    public LegacySession? Session { get; private set; }
    public LegacyAutoLogin? AutoLogin { get; private set; }
    public LegacyConfig? Config { get; private set; }
    public LegacyDeviceId? DeviceId { get; private set; }

    public static LegacyFiles Load(string folder)
    {
        Log.Print("[Solar2d] Legacy user importer uses as root path: " + folder, Tag);
        var files = new LegacyFiles { Folder = folder };
        try
        {
            files.Session = LoadSolar2dLegacyJson<LegacySession>(folder, "session", "cfg");
            files.AutoLogin = LoadSolar2dLegacyJson<LegacyAutoLogin>(folder, "autologin", "cfg");
            files.Config = LoadSolar2dLegacyJson<LegacyConfig>(folder, "localConfig", "json");
            files.DeviceId = LoadSolar2dLegacyJson<LegacyDeviceId>(folder, "______deviceId", "cfg");
        }
        catch (Exception e)
        {
            // One damaged file makes the ones after it doubtful, too.
            Log.Error("[Solar2d] Failed to load and parse resources", Tag);
            Log.Trace("[Solar2d] resources", Secrets.Describe(e));
        }
        return files;
    }

    private static T? LoadSolar2dLegacyJson<T>(string path, string fileName, string fileType) where T : class
    {
        var fullName = $"{path}/{fileName}.{fileType}";
        if (File.Exists(fullName)) return ExactJson.Read<T>(File.ReadAllText(fullName));
        Log.Print(fullName + " not found", Tag);
        return null;
    }

    internal sealed record LegacySession(LegacySession.SessionPart? Session, LegacySession.UserPart? User)
    {
        internal sealed record SessionPart(string? Id, long ValidUntil);
        internal sealed record UserPart(string? Id);
    }

    /// <param name="Token">Of Facebook.</param>
    internal sealed record LegacyAutoLogin(string? LastLoginType, string? Pass, string? Email, string? Token, string? UserId, string? AppleIdToken);

    internal sealed record LegacyConfig(string? GoogleSigninToken, string? NativeDeviceId, string[]? FavoriteGames, string? KelvoMigrationToken)
    {
        [JsonExtensionData]
        private Dictionary<string, JToken> Others { get; init; } = [];

        /// <summary>The keys of those that the older app told.</summary>
        public IEnumerable<string> ToldMilestones => LevelKpiEvent.FlagKeys.Where(key =>
            Others.Any(other => other.Key.Equals(key, StringComparison.OrdinalIgnoreCase) && other.Value is JValue { Value: true }));
    }

    internal sealed record LegacyDeviceId(string? UUId);
}
