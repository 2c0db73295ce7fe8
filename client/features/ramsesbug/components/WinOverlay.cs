/*
 * Fills the win layer for a finished round: look, headline, counted amount, and as much
 * celebration as the result deserves. ShowWin takes the look from the scene's current Appearance,
 * so it has to run before the scene returns to its normal skin.
 */
using Source.Events.RamsesBug.Scenes;

namespace Source.Events.RamsesBug.Components;

/// <summary>The great scarab spreads her wings and shows what the bugs have won.</summary>
public sealed class WinOverlay : Component
{
    private const double CountTime = 1, BeforeFirework = 0.5;

    public RamsesBugScene? scene;
    public SkinableText? fantastic, winAmount;
    public SkinableImage? bug, outline, button;

    /// <summary>Letter materials of the headline.</summary>
    [AssetAddress] public string normalOutline = "", riskOutline = "";
    public Jukebox? jukebox;
    public SceneObject? rays;
    public ChipsStream? chips;

    /// <param name="stake">What the player had paid. Who gets less back has nothing to celebrate.</param>
    public void ShowWin(long amount, long stake = 0)
    {
        // Strictly more than the stake: with 500 staked, 300 or 500 back gives the "rest" headline
        // and raining chips, but neither rays nor win music. Without a stake any amount above 0 is
        // a win.
        bool isWon = amount > stake;
        SceneObject.SetActive(true);
        SceneObject.PlayChildrenAnimations("win");
        string look = scene!.Appearance == RamsesBugScene.Skin.Risk ? "risk" : "normal";
        fantastic?.MaterialAddress = look == "risk" ? riskOutline : normalOutline;
        bug?.Address = "ramsesbug/winlayer/win_bug_" + look;
        outline?.Address = "ramsesbug/winlayer/winframe_" + look;
        button?.Address = $"ramsesbug/game_{look}/cta_{look}";
        fantastic?.SetSlug(isWon ? "ramsesbug.fantastic" : amount > 0 ? "ramsesbug.rest" : "ramsesbug.nothing");
        TavoUtils.NumberStreamEffect(0, amount, CountTime, value =>
        {
            // The count can outlive the overlay, so each step checks first.
            if (this.IsAlive()) winAmount?.Value = value.ToChipString();
        });
        rays?.SetActive(isWon);
        if (amount == 0) return;
        if (isWon)
        {
            jukebox?.PlayTrack("Win");
            this.DelayAction(() => jukebox?.PlayTrack("Firework"), BeforeFirework);
        }
        chips?.MakeItRain();
    }
}
