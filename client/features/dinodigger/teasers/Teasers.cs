using System.Numerics;
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Teasers;

/// <summary>In the lobby it explains the dig; beside a game it opens it.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void ClickedInLobbyScene()
    {
        if (Event.Instance.IsUnlocked) Event.Instance.OpenInfoLayer();
    }

    protected override void ClickedInPlayScene()
    {
        if (Event.Instance.IsUnlocked) App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
    }
}

/// <summary>The bookmark beside a game: which map is being dug, and how many shovels the player has.</summary>
public sealed class TabTeaser : DefaultFeatureTeaser
{
    /// <summary>Each stands in a row of its own.</summary>
    public SkinableText? shovelsCount, stages;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        Event.Instance.KeepInformed(this, UpdateTabTeaser);
        UpdateTabTeaser(Event.Instance);
    }

    private void UpdateTabTeaser(Event inEvent)
    {
        var data = inEvent.Data;
        SetBadgeVisibility(data is { HasNews: true });
        bool isPlaying = data is { Status: GameStatus.Playing };
        stages!.SceneObject.Parent!.SetActive(isPlaying);
        shovelsCount!.SceneObject.Parent!.SetActive(isPlaying);
        // The rows need its place, and its own timer would show it again.
        countDownContent!.Transform.LocalScale = isPlaying ? Vector3.Zero : Vector3.One;
        if (!isPlaying) return;
        var stage = data!.GameData?.Stages;
        stages.Value = $"{stage?.Current}/{stage?.Total}";
        shovelsCount.Value = $"{data.ShovelData?.Amount + data.UserData?.ShovelAmount}";
    }
}
