namespace ContentBuild;

/// <summary>When which folder of the content reaches the player; read from content/delivery.xml.</summary>
internal sealed class Delivery
{
    private readonly Dictionary<string, string> _folders = [];

    public Delivery(string file, ICollection<string> problems)
    {
        if (!File.Exists(file)) return;
        foreach (var folder in ContentFile.Read(file, problems)?.Elements() ?? [])
        {
            var (path, when) = ((string?)folder.Attribute("path") ?? "", (string?)folder.Attribute("when"));
            if (when is "shipped" or "start" or "early") _folders[path] = when;
            else problems.Add($"{folder.Place()}: \"{path}\" comes \"{when}\"; it can be \"shipped\" with the program, come at every \"start\", or be made \"early\".");
        }
    }

    /// <summary>Comes with the program.</summary>
    public bool IsShipped(string folder) => folder == "layouts" || _folders.GetValueOrDefault(folder) == "shipped";

    /// <summary>Fetched before the lobby opens, not only when something asks for it.</summary>
    public bool IsNeededAtStart(string folder) => IsShipped(folder) || _folders.GetValueOrDefault(folder) == "start";

    /// <summary>Made before the first client starts, whenever it is fetched.</summary>
    public bool IsMadeEarly(string folder) => IsShipped(folder) || _folders.ContainsKey(folder);
}
