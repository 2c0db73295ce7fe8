namespace Source.Features.UpdateReminder;

/// <summary>Asks the player to fetch the newest version, perhaps for some chips. One that he must have cannot be put off.</summary>
public sealed class UpdateReminderScene : SceneController
{
    public Text? chipsAmount;

    /// <summary>Shown when the update brings chips.</summary>
    public SceneObject? reward;
    public DefaultButton? closeButton;

    public override void Initialize(SceneParameter parameter)
    {
        bool hasReward = parameter.TryGetValueAs("reward", out int chips);
        reward?.SetActive(hasReward);
        if (hasReward) chipsAmount?.Value = chips.ToChipString(withChipIcon: true);
        if (!parameter.TryGetValueAs("closeable", out bool isCloseable) || !isCloseable) closeButton?.SceneObject.Destroy();
    }

    public void OnTapUpdateButton() => OutsideLinks.OpenStorePage();
}
