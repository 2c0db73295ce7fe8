/*
 * Stores a row's category and builds the title's translation slug from it: "slots" gives
 * "lobby.category_slots"; without a label only Name is set.
 */
namespace Source.Features.Lobby.Components;

/// <summary>The title of a row of games.</summary>
public class GameListCategory : Component
{
    public LocalizedText? label;

    public string Name { get; private set; } = "";
    public bool IsExpandable { get; set; }

    public void Initialize(string category)
    {
        Name = category;
        if (label != null) label.TranslationSlug = "lobby.category_" + category;
    }
}
