/*
 * Shows the rules while a tween steps through the fixed series in Won and feeds it to the same
 * kind of Progress panel as the real game uses, without touching the event's data. Initialize sets
 * text, music and panel and starts the count, Show draws one step, and Play leads on to the lift
 * and closes the layer.
 */
using Source.Core.L10n;
using Source.Events.PenthouseParty.Components;

namespace Source.Events.PenthouseParty.Scenes;

/// <summary>Explains the party: beside the text a floor is played in fifteen seconds.</summary>
public sealed class InfoLayer : SceneController
{
    private const string AttemptsMessageLocaKey = "penthouseparty.achieve_target", AttemptsMessageLocaAmountParameter = "amount";
    private const string BackgroundMusicSfxPath = "penthouseparty/audio/info_layer_background_music";
    private const int MaxAttempts = 100, Target = 10_000_000;
    private const double DemonstrationTime = 15;

    /// <summary>Chips won after each spin, beginning with the first.</summary>
    private static readonly int[] Won =
    [
        0, 600_000, 1_000_000, 1_400_000, 1_900_000, 2_400_000, 2_400_000, 2_400_000, 2_400_000, 2_400_000, 2_900_000, 2_900_000, 3_500_000, 3_500_000,
        4_800_000, 4_800_000, 6_000_000, 6_000_000, 7_500_000, 7_500_000, 7_500_000, 8_500_000, 8_500_000, 9_400_000, 9_400_000, 9_400_000, 9_400_000, Target,
    ];

    public SkinableText? attemptsMessage;
    public Progress? progress;
    public Jukebox? jukebox;

    private long _shownSpin;

    public override void Initialize(SceneParameter parameter)
    {
        CloseWith(Event.Instance);
        attemptsMessage?.Value = App.Instance.Localization.GetTranslatedText(AttemptsMessageLocaKey,
            new TextReplacement(AttemptsMessageLocaAmountParameter, MaxAttempts.ToString()));
        jukebox?.PlayTrack(BackgroundMusicSfxPath);
        progress!.Show(true);
        // Counts up to 28, the length of Won, so a spin lasts about 0.54 seconds.
        Tween.Count(0L, Won.Length, DemonstrationTime, Show).SetEase(Ease.Linear).SetTarget(this);
    }

    private void Show(long spin)
    {
        // The tween may report a number more than once, and a repeated one is not drawn again. As
        // _shownSpin starts at 0, an opening 0 is skipped too, which keeps the index below from
        // becoming -1.
        if (spin == _shownSpin) return;
        _shownSpin = spin;
        // Spin 2 reads Won[1], 600,000 chips or 6 percent, with 98 rounds left; spin 28 reads the
        // target, 100 percent, with 72 left.
        int won = Won[spin - 1];
        progress!.Refresh(MaxAttempts, (int)spin, Target, won, (int)(won * 100L / Target));
    }

    public void Play()
    {
        if (App.Instance.Scenes.IsPlaySceneActive) App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
        else App.Instance.Data.Games.LastPlayedGame?.Play(Event.Instance);
        CloseScene();
    }
}
