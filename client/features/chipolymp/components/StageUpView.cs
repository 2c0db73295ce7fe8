/*
 * Fills the panel for a climbed step, counts the win up from 0 and passes the same sum to the
 * purse.
 */
using Source.Components.TopBar;
using Source.Events.ChipOlymp.Network;

namespace Source.Events.ChipOlymp.Components;

/// <summary>Celebrates a step: what was won for it, and what the next one asks for.</summary>
public sealed class StageUpView : Component
{
    private const double INCREMENT_TWEEN_TIME = 2;

    public SkinableText? target, nextTarget, win;
    public LocalizedText? title, upcoming;

    private Tween? _counting;

    public void Show(StageUpResponse data)
    {
        SceneObject.SetActive(true);
        // A next target below the one just reached, say 100 after 5000, means the top.
        title?.TranslationSlug = data.IsTop ? "chipolymp.top" : "chipolymp.up";
        upcoming?.TranslationSlug = data.IsTop ? "chipolymp.anew" : "chipolymp.upcoming";
        target?.Value = data.Target.ToChipString();
        nextTarget?.Value = data.NextTarget.ToChipString();
        // Another step may come while the last is still counting; both would then write into win.
        _counting?.Kill();
        _counting = TavoUtils.NumberStreamEffect(0, data.Win, INCREMENT_TWEEN_TIME, chips => win?.Value = chips.ToChipString(withChipIcon: true)).SetTarget(this);
        App.Instance.Purse.Fly(Money.Chips, win?.Transform, data.Win);
    }
}
