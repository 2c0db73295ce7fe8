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
    public ChipsStream? chips;

    public void ShowWin(long amount)
    {
        SceneObject.SetActive(true);
        SceneObject.PlayChildrenAnimations("win");
        string look = scene!.Appearance == RamsesBugScene.Skin.Risk ? "risk" : "normal";
        fantastic?.MaterialAddress = look == "risk" ? riskOutline : normalOutline;
        bug?.Address = "ramsesbug/winlayer/win_bug_" + look;
        outline?.Address = "ramsesbug/winlayer/winframe_" + look;
        button?.Address = $"ramsesbug/game_{look}/cta_{look}";
        fantastic?.SetSlug(amount > 0 ? "ramsesbug.fantastic" : "ramsesbug.nothing");
        TavoUtils.NumberStreamEffect(0, amount, CountTime, value =>
        {
            if (this.IsAlive()) winAmount?.Value = value.ToChipString();
        });
        if (amount == 0) return;
        jukebox?.PlayTrack("Win");
        this.DelayAction(() => jukebox?.PlayTrack("Firework"), BeforeFirework);
        chips?.MakeItRain();
    }
}
