using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Features.BoosterInventoryV2.Network;

/// <summary>The player's boosters by their kinds.</summary>
public sealed class DataResponse : BaseResponse
{
    private const string SaleKey = "sale";

    /// <summary>By keys of the backend's own, the highest category first.</summary>
    public Dictionary<string, CategoryData>? Data { get; set; }

    /// <summary>The same by the types of boosters.</summary>
    [JsonIgnore] public Dictionary<string, CategoryData> DataByType { get; private set; } = [];
    [JsonIgnore] public SaleData? Sale { get; private set; }

    public CategoryData? this[string boosterType] => DataByType.GetValueOrDefault(boosterType);

    /// <summary>Makes an answer ready for use. It fails only if it holds no inventory at all.</summary>
    public DataResponse Complete(JObject answer)
    {
        SortData();
        Sale = (answer.SelectToken($"data.{SaleKey}") as JObject)?.ToObject<SaleData>();
        return this;
    }

    public void SortData()
    {
        if (Data == null) throw new InvalidDataException("The answer has no boosters.");
        Data = Data.Where(category => category.Key != SaleKey && IsUsable(category.Key, category.Value))
            .OrderByDescending(category => category.Value.CategoryId)
            .ToDictionary();
        Remap();
        UpdateBoosterTypeMap();
    }

    public void Remap()
    {
        foreach (var category in Data!.Values) category.Remap();
    }

    public void UpdateBoosterTypeMap()
    {
        DataByType = [];
        foreach (var category in Data!.Values)
            // Of two that claim the same boosters the first counts: the others must not suffer for it.
            if (category.Boosters is [{ Type: { } type }, ..] && !DataByType.TryAdd(type, category)) Log.Error($"Two booster categories have the type \"{type}\"");
    }

    public void UpdateSpinsCount(List<BoosterData> updates)
    {
        foreach (var booster in updates) this[booster.Type ?? ""]?.UpdateSpinsCount(booster);
    }

    private static bool IsUsable(string key, CategoryData? category)
    {
        if (category is { Boosters: null }) Log.Error($"The booster category \"{key}\" has no boosters");
        category?.Boosters?.RemoveAll(booster => booster == null!);
        return category?.Boosters != null;
    }
}

/// <summary>For a while a purchase brings more spins.</summary>
public sealed class SaleData
{
    public string? Type { get; set; }
    public string? Subtype { get; set; }
    public int Value { get; set; }

    /// <summary>Unix time of its end; 0 when there is none.</summary>
    public int Expire { get; set; }
}

/// <summary>What waits for the player as a present.</summary>
public sealed class BoostersListResponse : BaseResponse
{
    public List<BoosterData>? Data { get; set; }
}
