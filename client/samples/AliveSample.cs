/*
 * Animates a sample screen: OnStart schedules the turning of the cards and lays copies of a dot
 * along the route, OnFrame moves the riders, and Cheer plays a figure's reaction on request. Dots
 * and riders ask the same route for their places, so the riders travel along the dotted line.
 */
using System.Numerics;

namespace Source.Samples;

/// <summary>What a screen's own code adds to figures, cards and routes.</summary>
public sealed class AliveSample : Component
{
    private const double LapSeconds = 8, TurnSeconds = 0.5;

    public Figure? morwen;
    public Text? said;
    public Card[] cards = [];
    public Route? route;
    public SceneObject? dot;
    public Box[] riders = [];

    protected override void OnStart()
    {
        for (int i = 0; i < cards.Length; i++)
        {
            // A variable of its own for each round, so that each delayed action turns its own
            // card.
            var card = cards[i];
            this.DelayAction(() => card.Turn(TurnSeconds), 1.4 + i * 0.2, loops: -1);
        }
        for (float length = 0; length < route!.Length; length += 14)
        {
            var mark = dot!.Copy(route.SceneObject);
            (mark.Box.AnchoredPosition, mark.SiblingIndex) = (route.PointAt(length / route.Length), 0);
            mark.SetActive(true);
        }
    }

    protected override void OnFrame()
    {
        for (int i = 0; i < riders.Length; i++)
        {
            // Spreads the riders evenly over a lap: with 4 of them, rider 1 is a quarter lap ahead
            // of rider 0. The sum grows beyond 1 after the first lap, so the route has to take
            // such parts too.
            float part = (float)(Time.Now / LapSeconds) + i / (float)riders.Length;
            riders[i].AnchoredPosition = route!.PointAt(part);
            riders[i].LocalRotation = new Vector3(0, 0, route.AngleAt(part));
        }
    }

    public async void Cheer()
    {
        said!.Value = "Yay!";
        // A false result ends the cheer here: the text stays as it is and the greeting does not
        // start.
        if (!await morwen!.PlayAsync("yay")) return;
        said.Value = "Tap her";
        morwen.Play("hello");
    }
}
