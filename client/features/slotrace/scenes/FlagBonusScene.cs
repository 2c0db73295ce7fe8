/*
 * Lists all steps of the ladder after asking Event.Instance for them. Initialize hides the content
 * and calls Load, which shows the loader until one of two callbacks replaces it with the rows or
 * with the failure display. Both check first that the scene is still alive, since the answer may
 * come after it was closed.
 */
using Source.Events.SlotRace.FlagBonus;
using LevelReward = Source.Events.Competition2Shared.Endpoints.InitDataResponse.LevelReward;

namespace Source.Events.SlotRace.Scenes;

/// <summary>The ladder that flags climb, the highest step above.</summary>
public sealed class FlagBonusScene : SceneController
{
    public SceneObject? list, loader, content, failed;
    public SkinableText? amountLabel;

    /// <summary>Say how it begins, as long as no step is reached.</summary>
    public SceneObject? noPointsInfo, pointer;
    public ListEntry? entryPrefab;

    public override void Initialize(SceneParameter parameter)
    {
        content?.SetActive(false);
        Load();
    }

    public void Load()
    {
        failed?.SetActive(false);
        loader?.SetActive(true);
        Event.Instance.RequestLevelRewards(OnLoaded, () =>
        {
            if (!this.IsAlive()) return;
            loader?.SetActive(false);
            failed?.SetActive(true);
        });
    }

    private void OnLoaded(List<LevelReward> rewards)
    {
        if (!this.IsAlive()) return;
        loader?.SetActive(false);
        content?.SetActive(true);
        amountLabel?.Value = Event.FlagCount.ToChipString();
        foreach (var reward in rewards.OrderByDescending(reward => reward.Level)) entryPrefab!.Copy(list).Set(reward, reward.IsCollectable || reward.IsCollected);
        // A collected step counts as reached like a collectable one, so the hints stay away after
        // collecting. An empty ladder counts as a beginner's.
        bool isBeginner = !rewards.Exists(reward => reward.IsCollectable || reward.IsCollected);
        noPointsInfo?.SetActive(isBeginner);
        pointer?.SetActive(isBeginner);
    }
}
