using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>The player's level and how far the next one is.</summary>
public class Level : Component
{
    public ProgressBar? progressBar;

    /// <summary>The same progress as a number.</summary>
    public SkinableText? percent;

    public SupportNotification? supportNotification;

    protected override void OnCreate()
    {
        UpdateUI(App.Instance.Data.User);
        App.Instance.Data.User.KeepInformed(this, UpdateUI);
    }

    /// <summary>Unread messages of the support come first.</summary>
    public void OnTap()
    {
        if (supportNotification is { HasMessage: true }) supportNotification.Show();
        else App.Instance.Scenes.ShowOverlayScene("profile/scenes/Profile");
    }

    private void UpdateUI(UserData user)
    {
        progressBar!.Progress = user.LevelProgress;
        progressBar.ProgressText = user.Level.ToChipString();
        percent?.Value = user.LevelProgress.ToPercentFloored().ToPercentText();
    }
}
