using Engine;
using Source.Utils;

namespace Source.Components.GameIcons;

/// <summary>A decoration on a game's icon, on the root of its template.</summary>
public abstract class GameIconOverlayBase : Component
{
    [Authored] private bool blocksDefaultClickBehaviour;
    [Authored] private GameIcon.OverlayPosition order;
    [Authored] private TextAnchor position = TextAnchor.MiddleCenter;

    /// <summary>A tap on the icon does not start the game.</summary>
    public bool BlocksDefaultClickBehaviour { get => blocksDefaultClickBehaviour; set => blocksDefaultClickBehaviour = value; }
    public GameIcon.OverlayPosition Order { get => order; set => order = value; }
    public TextAnchor Position { get => position; set => position = value; }
    public GameIcon? GameIcon { get; set; }

    public void InitializeInternal(GameIcon parentGameIcon)
    {
        GameIcon = parentGameIcon;
        Initialize(parentGameIcon);
    }

    public abstract void Initialize(GameIcon parentGameIcon);
    public virtual void OnGameIconClicked() { }
}

/// <summary>Says something about a game just by being there.</summary>
public class GameIconOverlay : GameIconOverlayBase
{
    public override void Initialize(GameIcon parentGameIcon) { }
}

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
