namespace Source.Features.Play.Components;

/// <summary>Below the running game: the way home, the features, and what there is to know about its jackpots.</summary>
public class BottomBar : Component
{
    private const string FeatureBar = "featurebar/Scenes/FeatureBarScene";

    public SceneObject? rightContentDefault, rightContentJackpot;

    /// <summary>Opens the features; hidden while there is no such screen.</summary>
    public SceneObject? centerButton;

    protected override void OnCreate() => centerButton?.SetActive(App.Instance.Scenes.DoesSceneExist(FeatureBar));

    public void UpdateJackpotDisplay()
    {
        var scenes = App.Instance.Scenes;
        bool hasJackpot = scenes.IsPlaySceneActive && scenes.PlayScene?.Game?.HasJackpot == true;
        rightContentDefault?.SetActive(!hasJackpot);
        rightContentJackpot?.SetActive(hasJackpot);
    }

    public void OnTapCenter() => App.Instance.Scenes.ShowOverlayScene(FeatureBar);
}
