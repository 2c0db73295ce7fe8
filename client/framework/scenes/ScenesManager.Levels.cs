namespace Source.Core.SceneManagement;

/// <content>Features that still wait for the player's level keep their screens closed, whichever way leads there.</content>
public partial class ScenesManager
{
    /// <summary>Says from which level on a feature is open that has no such popup of its own.</summary>
    internal const string LockedScene = "levelroadmap/scenes/locked";

    /// <summary>Whether the player may come in. If not he hears from which level on, so this is for what he has asked for.</summary>
    public bool LetIn(IFeature feature)
    {
        if (!IsWaiting(feature)) return true;
        ShowPopupScene(feature.LockedScene, new SceneParameter("feature", feature));
        return false;
    }

    private bool LetIn(string address) => FindClosed(address) is not { } feature || LetIn(feature);

    private static bool IsWaiting(IFeature feature) => feature.ActivateLevel > Math.Max(1, App.Instance.Data.User.Level);

    internal static IFeature? FindClosed(string address) =>
        App.Instance.Features.Where(feature => address.StartsWith(feature.Room, StringComparison.OrdinalIgnoreCase)).MaxBy(feature => feature.Room.Length) is { } owner
        && IsWaiting(owner) && !address.Equals(owner.LockedScene, StringComparison.OrdinalIgnoreCase) ? owner : null;
}
