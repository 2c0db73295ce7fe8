using Newtonsoft.Json.Linq;
using Source.Data.Inventory;

namespace Source.Core.Data.Inventory;

/// <summary>One of several of its kind, known by its number: a pass, a present.</summary>
public sealed class InventoryPlusItem(string type, JToken value, int id) : InventoryItem(type, value, "plus")
{
    public int Id { get; } = id;
}
