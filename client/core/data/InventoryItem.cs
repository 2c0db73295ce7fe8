using Newtonsoft.Json.Linq;

namespace Source.Data.Inventory;

/// <summary>One thing in the player's inventory: the name under which the backend lists it, and its value.</summary>
public class InventoryItem(string type, JToken value, string category)
{
    public string Type { get; } = type;
    public JToken Value { get; } = value;
    public string Category { get; } = category;
}
