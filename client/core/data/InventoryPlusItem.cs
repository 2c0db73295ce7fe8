using Newtonsoft.Json.Linq;
using Source.Data.Inventory;

namespace Source.Core.Data.Inventory;

/// <summary>An item that belongs to a pass.</summary>
public sealed class InventoryPlusItem(string type, JToken value, int id) : InventoryItem(type, value, "plus")
{
    public int Id { get; } = id;
}
