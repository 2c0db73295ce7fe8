/*
 * Dresses the running horses and those on the photograph in the colours of the order of arrival,
 * then plays run, photograph and summary on timers. StartAnimation does it all in one call; with
 * fewer than four racers it makes an order up from the player's place and goes straight to the
 * summary.
 */
using Source.Events.Derby.Components;

namespace Source.Events.Derby.Scenes;

/// <summary>The horses fly past the post; a photograph shows who was where, then the result comes.</summary>
public sealed class FinishLine : Component
{
    private const double PhotoAt = 1.3, SummaryAt = 3.4;
    private const string Start = "Start", Horse = "derby/game/win/", RunningHorse = Horse + "horseanim_";

    /// <summary>Their animations named "Start" play, one after the other.</summary>
    public SceneObject? horseAnimation, polaroidAnimation;
    public SceneObject? summary;
    public SkinableSpriteSheetAnimator? runningHorsePlace1, runningHorsePlace2, runningHorsePlace3, runningHorsePlace4;

    /// <summary>On the photograph.</summary>
    public SkinableImage? place1PolaroidHorse, place3PolaroidHorse, place4PolaroidHorse;
    public List<SkinableImage> place2PolaroidHorses = [];

    /// <param name="place">The player's own: who comes later sees the others in any order, but himself where he came in.</param>
    public void StartAnimation(List<Racer> racers, int place)
    {
        bool hasSeenThem = racers.Count >= 4;
        // The list must come sorted by arrival, since the index is the place: colors[0] is the
        // winner's.
        string[] colors = [.. hasSeenThem ? racers.Take(4).Select(racer => racer.Color.ToLowerString()) : OrderWith(place).Select(color => color.ToLowerString())];
        runningHorsePlace1?.Address = RunningHorse + colors[0];
        runningHorsePlace2?.Address = RunningHorse + colors[1];
        runningHorsePlace3?.Address = RunningHorse + colors[2];
        runningHorsePlace4?.Address = RunningHorse + colors[3];
        place1PolaroidHorse?.Address = Horse + colors[0];
        // This picture holds several horses: the first gets the second's colour, the next the
        // third's, until either list runs out.
        foreach (var (horse, color) in place2PolaroidHorses.Zip(colors.Skip(1))) horse.Address = Horse + color;
        place3PolaroidHorse?.Address = Horse + colors[2];
        place4PolaroidHorse?.Address = Horse + colors[3];
        if (!hasSeenThem)
        {
            summary?.SetActive(true);
            return;
        }

        horseAnimation?.PlayChildrenAnimations(Start);
        this.DelayAction(() =>
        {
            horseAnimation?.SetActive(false);
            polaroidAnimation?.SetActive(true);
            polaroidAnimation?.PlayChildrenAnimations(Start);
            _ = Jukebox.PlayOneShot("derby/sounds/photo");
        }, PhotoAt);
        // Both delays count from the start, so the photograph stands for 3.4 - 1.3 = 2.1 seconds
        // before the summary.
        this.DelayAction(() => summary?.SetActive(true), SummaryAt);
    }

    private static List<RaceTrack.RaceColor> OrderWith(int place)
    {
        List<RaceTrack.RaceColor> colors = [RaceTrack.RaceColor.Yellow, RaceTrack.RaceColor.Purple, RaceTrack.RaceColor.Pink];
        // Blue stands for the player: place 3 gives yellow, purple, blue, pink. Without the clamp,
        // place 0 or 5 would make Insert throw.
        colors.Insert(Math.Clamp(place, 1, 4) - 1, RaceTrack.RaceColor.Blue);
        return colors;
    }
}
