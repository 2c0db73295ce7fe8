using Source.Features.LevelRoadmap.Components;

namespace Source.Features.LevelRoadmap;

/// <summary>The way of the levels.</summary>
public sealed class LevelRoadmapScene : SceneController
{
    public RoadmapList? list;

    public override void Initialize(SceneParameter parameter) => list!.Load();

    public void OnTapClose()
    {
        Log.Print("[LevelRoadmapScene] OnTapClose", "roadmap");
        CloseScene();
    }

    /// <summary>Whoever has come to the end may have finished the road. Nobody waits for the answer.</summary>
    protected override void OnRequestCloseScene()
    {
        if (!IsClosing && Feature.Instance.DataController is { } data && App.Instance.Data.User.Level >= data.LastMilestoneLevel()) _ = data.RequestGet();
        base.OnRequestCloseScene();
    }
}
