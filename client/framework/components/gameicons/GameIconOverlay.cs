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
