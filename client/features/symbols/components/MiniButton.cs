/*
 * Keeps a count of the uncollected cards on a button that opens the main scene of the feature.
 * Show runs on creation and on news, and compares the count with _known to decide whether the
 * cards jump.
 */
using System.Numerics;

namespace Source.Features.Symbols.Components;

/// <summary>Says how many found cards wait, and leads to the album. Its cards jump when another one was found.</summary>
public sealed class MiniButton : DefaultButton
{
    public SkinableText? collected;
    public Image[] cards = [];

    private Feature? _feature;
    private int _known;

    protected override void OnCreate()
    {
        base.OnCreate();
        _feature = Feature.Instance;
        if (_feature == null) return;
        // Set before the first Show, so that cards already waiting do not set off the jump.
        _known = _feature.UncollectedCards.Count;
        _feature.KeepInformed(this, Show);
        Show(_feature);
    }

    private void Show(Feature feature)
    {
        int found = feature.UncollectedCards.Count;
        collected?.Value = $"{found}/{feature.Configuration?.MaxCollectableAmount ?? 0}";
        if (found > _known)
            foreach (var (i, card) in cards.Index())
            {
                // Two yoyo loops go up by 5 and back again. The delays make a wave: the third
                // card, index 2, starts after 0.2 seconds.
                card.Box.MoveTo(card.Box.AnchoredPosition + new Vector2(0, 5), 0.2).SetEase(Ease.InQuad).SetLoops(2, LoopKind.Yoyo).SetDelay(i * 0.1);
                this.DelayAction(() => card.Flash(2, 0.5f, Ease.OutQuart), i * 0.1);
            }
        _known = found;
    }

    protected override void ActualClick() => App.Instance.Scenes.ShowOverlayScene(Feature.MainScenePath);
}
