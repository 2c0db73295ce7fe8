using Source.Core.Data;

namespace Source.Components.GameIcons;

/// <summary>Shows the game's jackpot. One that nobody can win just now, as a club's for players without a club, has no plate.</summary>
public class JackpotOverlay : GameIconOverlayBase
{
    public JackpotLabel? label;

    private string? _jackpot;

    public override void Initialize(GameIcon parentGameIcon)
    {
        if (label == null || parentGameIcon.Game?.Jackpots.FirstOrDefault() is not { } jackpot) return;
        label.SceneObject.SetActive(true);
        label.Init(jackpot);
        if (_jackpot == null) App.Instance.Data.Games.JackpotChanged += Show;
        _jackpot = jackpot.Slug;
        Show(jackpot);
    }

    private void Show(Jackpot jackpot)
    {
        if (jackpot.Slug == _jackpot) SceneObject.SetActive(jackpot.Active);
    }

    protected override void OnDestroy()
    {
        if (_jackpot != null && App.Instance is { } app) app.Data.Games.JackpotChanged -= Show;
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
