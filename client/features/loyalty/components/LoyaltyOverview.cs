/*
 * Steps through a row of cards, keeping the current one in colour and the others grey, with a
 * description to match. Each enabling starts again at card 0 and runs Turn, which moves on after
 * every pause. ActivateCard ends that and shows the chosen card.
 */
namespace Source.Features.Loyalty.Components;

/// <summary>Explains the programme card by card. It goes on by itself until the player chooses one.</summary>
public sealed class LoyaltyOverview : Component
{
    private const double FadeTime = 0.5;

    /// <summary>Seconds for each card.</summary>
    public float autoSwitchPause = 5;
    public LocalizedText? description;
    public List<Image> cards = [];

    private int _currentCard;
    private Routine? _turning;

    public int CurrentCard
    {
        get => _currentCard;
        set
        {
            _currentCard = value;
            // Card 2 asks for loyalty.infoview_card2, so slugs count from 0 like the list.
            description!.TranslationSlug = $"loyalty.infoview_card{value}";
            foreach (var (i, card) in cards.Index())
                if (i == value) card.FadeFromGrey(FadeTime, Ease.OutQuad);
                else card.FadeToGrey(FadeTime, Ease.OutQuad);
        }
    }

    protected override void OnEnable()
    {
        CurrentCard = 0;
        _turning = StartRoutine(Turn());
    }

    private IEnumerator<Wait> Turn()
    {
        while (true)
        {
            yield return Wait.Seconds(autoSwitchPause);
            NextCard();
        }
    }

    /// <summary>
    /// Wraps round: with four cards, 3 is followed by 0. The list must not be empty, or the
    /// remainder divides by zero.
    /// </summary>
    public void NextCard() => CurrentCard = (CurrentCard + 1) % cards.Count;

    public void ActivateCard(int index)
    {
        _turning?.Stop();
        CurrentCard = index;
    }
}
