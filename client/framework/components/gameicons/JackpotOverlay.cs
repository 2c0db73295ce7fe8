namespace Source.Components.GameIcons;

/// <summary>Shows the game's jackpot.</summary>
public class JackpotOverlay : GameIconOverlayBase
{
    public JackpotLabel? label;

    public override void Initialize(GameIcon parentGameIcon)
    {
        if (label == null || parentGameIcon.Game?.Jackpots.FirstOrDefault() is not { } jackpot) return;
        label.SceneObject.SetActive(true);
        label.Init(jackpot);
    }
}

/// <summary>A jackpot whose bows light up in turns.</summary>
public class JackpotOverlayCarrow : JackpotOverlay
{
    private const double StepTime = 0.5;

    public SceneObject[] bows = [];

    private int _step;

    protected override void OnEnable() => this.DelayActionWithId("bows", ShowNextBow, StepTime, loops: -1);

    private void ShowNextBow()
    {
        if (bows.Length == 0) return;
        for (int i = 0; i < bows.Length; i++) bows[i].SetActive(i == _step);
        _step = (_step + 1) % bows.Length;
    }
}
