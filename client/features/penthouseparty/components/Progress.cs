/*
 * Fills the panel of rounds and chips and slides it between its resting height and a place lower
 * down. Show and Hide run on their own and switch the object on or off, while GetInTween only
 * hands out the slide, paused, for GameTeaser to fit into a ride. The numbers come through
 * Refresh, from the event's data or, for the demonstration in InfoLayer, from the caller.
 */
using Source.Core.L10n;

namespace Source.Events.PenthouseParty.Components;

/// <summary>The rounds that are left, and how far the player is from the target.</summary>
public sealed class Progress : Component
{
    private const string AttemptsLeftLocaKey = "penthouseparty.spins_to_go", TargetLocaKey = "penthouseparty.target_amount";
    private const float InPositionY = 8, OutPositionY = -120;
    private const double InTweenDuration = 0.5, OutTweenDuration = 0.5;

    public SkinableText? attemptsLeft, wonOverAllAttempts, target;
    public ProgressBar? fill;

    public void Show(bool instant)
    {
        // A Hide that is still sliding would otherwise work against this and switch the object off
        // at its end.
        Tween.KillAll(Box);
        SceneObject.SetActive(true);
        if (instant) Box.SetAnchorPosY(InPositionY);
        else GetInTween().Play();
    }

    public void Hide(bool instant)
    {
        Tween.KillAll(Box);
        if (instant)
        {
            Box.SetAnchorPosY(OutPositionY);
            SceneObject.SetActive(false);
        }
        else Box.MoveYTo(OutPositionY, OutTweenDuration).OnComplete(() => SceneObject.SetActive(false));
    }

    /// <summary>
    /// Does not switch the object on; GameTeaser.Leave does that at the moment the slide begins.
    /// </summary>
    public Sequence GetInTween()
    {
        var sequence = new Sequence().Append(Box.MoveYTo(InPositionY, InTweenDuration));
        sequence.Pause();
        return sequence;
    }

    public void Refresh()
    {
        var data = Event.Instance.Data;
        Refresh(data.MaxAttempts, data.Attempts, data.Target, data.AbsoluteChipsWonOverAllAttempts, data.RelativeChipsWonOverAllAttempts);
    }

    /// <summary>
    /// With 28 of 100 rounds used, 72 are left; 45 percent fills the bar to 0.45.
    /// </summary>
    public void Refresh(int maxAttempts, int attempts, long chipTarget, long absoluteChipsWonOverAllAttempts, int relativeChipsWonOverAllAttempts)
    {
        wonOverAllAttempts?.Value = absoluteChipsWonOverAllAttempts.ToChipString();
        attemptsLeft?.Value = Translate(AttemptsLeftLocaKey, maxAttempts - attempts);
        target?.Value = Translate(TargetLocaKey, chipTarget);
        fill?.Progress = relativeChipsWonOverAllAttempts / 100f;
    }

    private static string Translate(string slug, long amount) => App.Instance.Localization.GetTranslatedText(slug, new TextReplacement("amount", amount.ToChipString()));
}
