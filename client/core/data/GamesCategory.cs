namespace Source.Data;

/// <summary>One row of the lobby.</summary>
public sealed class GamesCategory(string name, List<string> games, string? customPrefabAddress)
{
    public string Name { get; } = name;

    /// <summary>Slugs, in the row's order.</summary>
    public List<string> Games { get; } = games;

    /// <summary>The template of a special title.</summary>
    public string? CustomPrefabAddress { get; } = string.IsNullOrEmpty(customPrefabAddress) ? null : customPrefabAddress;

    public bool ContentsEqual(GamesCategory comparer) => Name == comparer.Name && Games.SequenceEqual(comparer.Games);
}
