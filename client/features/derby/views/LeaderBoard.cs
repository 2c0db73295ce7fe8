/*
 * Fills the derby's board with the racers who hold a place and glides their lines about as places
 * change. Choose picks the racers whose place has a box, and HolderOf turns a place into that box.
 * AlignPositions compares each line's LastPlace with the racer's place of now and moves the lines
 * that differ.
 */
using System.Numerics;
using Source.Events.Competition2Shared.Views;
using Source.Events.Derby.Components;

namespace Source.Events.Derby.Views;

/// <summary>Four places, and who has them.</summary>
public sealed class LeaderBoardView : LeaderBoard<Racer, LeaderBoardEntry>
{
    private const double MoveTime = 0.5;

    /// <summary>The first one first.</summary>
    public List<Box> places = [];

    protected override IEnumerable<Racer> Choose(List<Racer> racers)
    {
        if (racers.Count > places.Count) Log.Error($"Derby seems to be running with more than 4 players ({racers.Count} players)", Event.LogTag);
        return racers.Where(racer => racer.Place > 0 && racer.Place <= places.Count);
    }

    /// <summary>
    /// Places count from one, the list from zero: place 1 is places[0].
    /// </summary>
    protected override SceneObject HolderOf(Racer racer) => places[racer.Place - 1].SceneObject;

    protected override void AlignPositions(bool reset)
    {
        foreach (var entry in Entries.Where(entry => (reset || entry.LastPlace != entry.Racer.Place) && entry.Racer.Place <= places.Count))
        {
            entry.LastPlace = entry.Racer.Place;
            // The new parent comes first, so that zero means a spot in the new holder when the
            // line glides there.
            entry.SceneObject.SetParent(HolderOf(entry.Racer));
            entry.Box.MoveTo(Vector2.Zero, MoveTime);
        }
    }
}

public sealed class LeaderBoardEntry() : LeaderBoardLine<Racer>("derby/game/game_ui/vrk_rank")
{
    public SkinableImage? horse;

    public override void Initialize(Racer racer)
    {
        base.Initialize(racer);
        horse?.Address = "derby/game/game_ui/vrk_leaderboard_" + racer.Color.ToLowerString();
    }
}
