/*
 * Leaves the first stars opaque and dims the others: 3 out of five gives alphas 1, 1, 1, 0.3, 0.3.
 */
namespace Source.Features.JackpotJourney.Components;

/// <summary>A rating from 0 to 5.</summary>
public sealed class StarBar : Component
{
    public SkinableImage[] stars = [];

    public int Rating
    {
        set
        {
            for (int i = 0; i < stars.Length; i++) stars[i].Alpha = i < value ? 1 : 0.3f;
        }
    }
}
