namespace Source.Features.Lobby.Scenes;

/// <summary>Explains why a game cannot be played yet, and how the player gets there.</summary>
public abstract class LockedGameScene : SceneController
{
    public RemoteImage? slotIcon, previewIcon;

    /// <summary>What brings the player closer.</summary>
    public VerticalLayoutGroup? bulletPoints;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs("game", out Game? game) || !parameter.TryGetValueAs("minLevel", out int minLevel))
        {
            CloseScene();
            return;
        }
        _ = slotIcon?.LoadUrl(game.RoundThumbnailUrl);
        _ = previewIcon?.LoadUrl(game.PreviewImageUrl);
        ShowLevel(minLevel);
        StartRoutine(ArrangeBulletPoints());
    }

    protected abstract void ShowLevel(int minLevel);

    /// <summary>Texts know how many lines they need only when they have been laid out once.</summary>
    private IEnumerator<Wait> ArrangeBulletPoints()
    {
        yield return Wait.Frame;
        foreach (var group in bulletPoints?.SceneObject.GetComponentsInChildren<LayoutGroup>(includeInactive: true) ?? []) Layout.MarkForRebuild(group.SceneObject);
    }
}
