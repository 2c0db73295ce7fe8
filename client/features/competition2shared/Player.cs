using Competitions2;

namespace Source.Events.Competition2Shared;

/// <summary>Somebody in a race, as the last message told of him.</summary>
public sealed class Player(string userId)
{
    public string UserId { get; } = userId;

    /// <summary>1 for the first.</summary>
    public int Place { get; private set; } = 1;

    /// <summary>In percent of the way; points where there is no line to reach.</summary>
    public long Progress { get; private set; }
    public float ProgressPercent { get; private set; }

    /// <summary>What he would win now.</summary>
    public long Reward { get; private set; }
    public int Index { get; private set; }

    /// <summary>None until somebody has loaded it.</summary>
    public Avatar.AvatarData? Avatar { get; set; }
    public bool IsReady => Avatar != null;

    public bool IsUser => UserId == App.Instance.UserId;

    public Player Update(ClientUser user)
    {
        Place = Math.Max(1, user.Place.ToInt());
        // Numbers next to nothing come as "1e-05".
        Progress = user.Progress?.Contains("e-") == true ? 0 : user.Progress.ToLong();
        ProgressPercent = Progress * 0.01f;
        Reward = user.Reward.ToLong();
        Index = user.Index.ToInt();
        return this;
    }
}
