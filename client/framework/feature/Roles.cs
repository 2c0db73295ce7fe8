namespace Source.Core.Feature;

/// <summary>A feature that marks games in the lobby.</summary>
public interface IMarksGames
{
    /// <summary>The template that lies on the game's icon; none for a plain one.</summary>
    string? GetMark(Game game);
}

/// <summary>The feature behind the shop's screen.</summary>
public interface IShop
{
    /// <summary>Walks to one of the tabs ("chips", "joker"), if the shop is open and has it.</summary>
    bool GoTo(string category);
}
