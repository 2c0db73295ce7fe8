/*
 * Offers shovel and detector for the tile that was tapped. ShowMenu remembers the tile as Target
 * and places arrow and menu by the tile's own settings; a button then raises OnGameAction with the
 * action and that tile. What the action costs or does is left to the listener. Hide clears Target,
 * and so the open menu and a set Target go together.
 */
using System.Numerics;
using Source.Events.DinoDigger.Network;

namespace Source.Events.DinoDigger.Components.GameMap;

/// <summary>The menu beside a tile: shovel or detector.</summary>
public sealed class CellSelector : Component
{
    public Vector2 offset = new(0, -2);
    public float showDuration = 0.25f;
    public Curve showEase = Ease.OutBack;
    public DefaultButton? shovelBtn, detectorBtn;
    public Box? arrow, menu;

    public event Action<string, Tile>? OnGameAction;

    /// <summary>The tile that the menu points at.</summary>
    public Tile? Target { get; private set; }

    public void Initialize()
    {
        shovelBtn!.Clicked += OnTapShovel;
        detectorBtn!.Clicked += OnTapDetector;
        Hide();
    }

    public void ShowMenu(Tile targetTile)
    {
        // A second tap on the same tile closes the menu. Hide forgets the tile, so a third tap
        // opens it again.
        if (Target == targetTile)
        {
            Hide();
            return;
        }
        SoundController.Play(SfxList.move_to_field);
        Target = targetTile;
        SceneObject.SetActive(true);
        SceneObject.SiblingIndex = int.MaxValue;
        Box!.AnchoredPosition = targetTile.position + offset;
        // The arrow grows from nothing, while the menu starts at 1.3 times its size and shrinks to
        // 1.
        Appear(arrow!, targetTile.arrowPosition, Vector3.Zero, new Vector3(targetTile.arrowScale, 0));
        Appear(menu!, targetTile.menuPosition, new Vector3(1.3f, 1.3f, 1), Vector3.One);
    }

    private void Appear(Box part, Vector2 place, Vector3 from, Vector3 to)
    {
        // A scaling still under way from the last tile would work against the new one.
        Tween.KillAll(part);
        part.AnchoredPosition = place;
        part.LocalScale = from;
        part.ScaleTo(to, showDuration).SetEase(showEase);
    }

    public void Hide()
    {
        SceneObject.SetActive(false);
        Target = null;
    }

    private void OnTapShovel() => Choose(GameActions.DigUp);
    private void OnTapDetector() => Choose(GameActions.Detector);

    private void Choose(string gameAction)
    {
        // The action goes out before Hide, which clears Target.
        if (Target is { } target) OnGameAction?.Invoke(gameAction, target);
        Hide();
    }
}
