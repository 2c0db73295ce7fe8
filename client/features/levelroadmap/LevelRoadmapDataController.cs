using Source.Features.LevelRoadmap.Network.Model;
using Source.Features.LevelRoadmap.Network.Request;
using Source.Features.LevelRoadmap.Network.Response;

namespace Source.Features.LevelRoadmap;

/// <summary>What the client knows of the road.</summary>
public sealed class LevelRoadmapDataController
{
    /// <summary>A game of its own that has no place on the road.</summary>
    private const string NoMilestone = "idle-slot";

    public GetResponse.DataResponse? GetData { get; private set; }
    public CollectResponse.DataResponse? CollectData { get; private set; }

    /// <summary>By their levels.</summary>
    public Dictionary<int, Milestone>? Milestones { get; private set; }

    public event Action? GetDataReceived;

    /// <summary>Tells the level whose reward was collected.</summary>
    public event Action<int>? CollectDataReceived;

    /// <returns>Whether it came.</returns>
    public async Task<bool> RequestGet()
    {
        if (await new GetRequest().ShareAsync() is not { Data: { } data }) return false;
        GetData = data;
        if (data.Milestones is { } milestones) Milestones = Map(milestones);
        GetDataReceived?.Invoke();
        return true;
    }

    /// <summary>One that makes no sense costs only itself.</summary>
    private static Dictionary<int, Milestone> Map(List<Milestone> milestones)
    {
        var map = new Dictionary<int, Milestone>();
        foreach (var milestone in milestones)
            if (milestone is { Level: > 0, Items: [{ } first, ..] } && first.Slug != NoMilestone) map.TryAdd(milestone.Level, milestone);
        return map;
    }

    public async Task<bool> RequestCollect(int milestoneLevel)
    {
        if (await new CollectRequest(milestoneLevel).RequestAsync() is not { } answer) return false;
        CollectData = answer.Data;
        if (CollectData?.Milestones is not [{ } collected, ..]) return true;
        // Known until the next answer tells it.
        if (Milestones?.GetValueOrDefault(collected.Level)?.Items is [{ } item, ..]) item.Collected = true;
        CollectDataReceived?.Invoke(collected.Level);
        return true;
    }

    public bool IsMilestoneLevel()
    {
        if (Milestones != null) return Milestones.ContainsKey(App.Instance.Data.User.Level);
        Log.Warning("IsMilestoneLevel - Milestones is null!");
        return false;
    }

    public int LastMilestoneLevel()
    {
        if (Milestones != null) return Milestones.Keys.DefaultIfEmpty().Max();
        Log.Warning("LastMilestoneLevel - Milestones is null!");
        return 0;
    }

    /// <summary>The island of a feature; those that open beside another have none.</summary>
    public Network.Model.Item? FindIsland(IFeature feature) =>
        Milestones?.Values.Select(milestone => milestone.Items![0]).FirstOrDefault(item => Feature.FindTarget(item.Slug) == feature);

    public bool IsRoadmapActive() => GetData is { CountMilestones: > 0 };
    /// <summary>By the player's present level, for he may have risen since the last answer.</summary>
    public bool HasOpenRewards() =>
        Milestones?.Values.Any(milestone => milestone.Level <= App.Instance.Data.User.Level && milestone.Items![0] is { Collected: false, Rewards.Count: > 0 }) == true;
}
