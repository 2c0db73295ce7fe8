using Source.Features.BoosterInventoryV2.Components;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Scenes;

/// <summary>A popup after which something goes on, whichever way it was left.</summary>
public abstract class StepLayer : SceneController
{
    private Action? _onClosed;

    public override void Initialize(SceneParameter parameter) => _onClosed = parameter.GetValueAs<Action>("closed");

    protected override IEnumerator<Wait> CloseRoutine()
    {
        _onClosed?.Invoke();
        return base.CloseRoutine();
    }
}

/// <summary>Welcomes the player at his first visit.</summary>
public sealed class SplashScreenLayer : StepLayer
{
    public void OnTapLetsGo() => CloseScene();
}

/// <summary>What boosters do.</summary>
public sealed class InfoLayer : SceneController
{
    public SkinableImage? header;

    public override void Initialize(SceneParameter parameter) =>
        header?.Address = BoosterInventoryScene.HeaderAddress + (Feature.HasSaleBooster ? "-sale" : "");
}

/// <summary>Boosters that wait as a present.</summary>
public sealed class FreeBoostersLayer : StepLayer
{
    public Components.BoosterReward? rewardPrefab;
    public SceneObject? rewardsHolder;

    /// <summary>Everything that can be tapped.</summary>
    public CanvasGroup? group;

    public override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        if (!parameter.ContainsKey("boosters")) return;
        if (parameter.GetValueAs<List<BoosterData>>("boosters") is not { Count: > 0 } boosters)
        {
            Log.Error("Invalid scene parameter!");
            CloseScene();
            return;
        }
        Feature.Instance.KeepInformed(this, OnFeatureDataUpdated);
        group!.Interactable = true;
        foreach (var booster in boosters) rewardPrefab!.Copy(rewardsHolder!).Initialize(booster);
    }

    public async void OnTapCollect()
    {
        if (!group!.Interactable) return;
        group.Interactable = false;
        // A failure is told; then he may try again, or leave.
        if (!await Feature.Instance.SendBookFreeBoostersRequest() && this.IsAlive()) group.Interactable = true;
    }

    public void OnFeatureDataUpdated(Feature feature)
    {
        if (feature.Reasons.Contains(ModifiedBy.BookFreeBoosters)) CloseScene();
    }
}
