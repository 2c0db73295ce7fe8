namespace Source.Core.Feature;

/// <summary>What the core, the teasers and the rewards know of a feature.</summary>
public interface IFeature
{
    /// <summary>Wants a badge.</summary>
    bool HasNotification { get; }

    /// <summary>Its key in the remote settings and in the heartbeat's table of levels.</summary>
    string FeatureName { get; }

    Task InitializeOnStartUpAsync();

    /// <summary>Priority of its teasers; -1 when the backend does not say.</summary>
    int RemotePriority { get; }

    /// <summary>The player level from which it works.</summary>
    int ActivateLevel { get; }

    /// <summary>The player level from which it counts as unlocked.</summary>
    int UnlockLevel { get; }
    bool IsActive { get; }
    bool IsUnlocked { get; }

    /// <summary>Switched on by the backend and in this build.</summary>
    bool IsEnabled { get; }

    /// <summary>May give one of its own rewards another key.</summary>
    void HandleReward(ref string key, SerializedReward serializedReward);

    /// <summary>The template that shows a reward of this feature; empty for a plain picture.</summary>
    string GetRewardExtension(string modifiedType, string serializedRewardOriginType);

    /// <summary>How the addresses of its screens begin.</summary>
    string Room => FeatureName;

    /// <summary>The popup that says from which level on it is open.</summary>
    string LockedScene => ScenesManager.LockedScene;
}
