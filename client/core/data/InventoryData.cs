using Newtonsoft.Json.Linq;
using Source.Data.Inventory;
using Source.Network.Endpoints.Inventory;

namespace Source.Core.Data.Inventory;

/// <summary>What the player owns and what works right now, made anew at every heartbeat.</summary>
public sealed class InventoryData(UserData user)
{
    public List<InventoryItem> Active { get; } = [];
    public List<InventoryItem> Available { get; } = [];

    /// <summary>Raised for every item at every heartbeat: listeners compare with what they know.</summary>
    public event Action<InventoryItem>? ItemAdded;

    public void Set(InventoryResponseData? inventoryData)
    {
        if (inventoryData == null) return;
        Active.Clear();
        Available.Clear();
        Fill(Active, inventoryData.Active);
        Fill(Available, inventoryData.Available);
        user.Dirty();
    }

    /// <summary>The value of the first item of that name. Whole numbers are 64 bits long.</summary>
    public T? GetActiveAs<T>(string slug) => ValueOf<T>(Active, slug);

    public T? GetAvailableAs<T>(string slug) => ValueOf<T>(Available, slug);

    private static T? ValueOf<T>(List<InventoryItem> items, string slug) =>
        items.Find(item => item.Type == slug) is { } item ? item.Value.GetValue<T>() : default;

    private void Fill(List<InventoryItem> items, Dictionary<string, JToken> block)
    {
        foreach (var (key, value) in block)
            foreach (var entry in value as JArray ?? [value])
                Add(items, key, entry);
    }

    private void Add(List<InventoryItem> items, string key, JToken value)
    {
        var item = new InventoryItem(key, value, "value");
        if (value is JObject details)
        {
            var category = details["category"]?.ToString();
            item = category == "plus"
                ? new InventoryPlusItem(key, value, details["id"]?.ToString().ToInt() ?? 0)
                : new InventoryItem(key, value, "unknown");
            if (category is not ("plus" or "league2-leaderboard"))
                Log.Print($"Received Unknown inventory item type: {key} {value}", "inventory");
        }
        items.Add(item);
        ItemAdded.InvokeEach(item);
    }
}
