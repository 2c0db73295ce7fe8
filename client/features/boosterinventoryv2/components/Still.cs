using Source.AssetManagement.Assets;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>The large flask over the flame: the booster that runs is poured into it.</summary>
public sealed class Still : Component
{
    private const string Folder = "boosterinventoryv2/";

    public SkinableImage? flask;
    public SkinableText? factor, boosterName;
    public LocalizedText? spinsLeft, moreSpins;
    public MoreSpinsButton? moreBtn;

    /// <summary>What shows while something runs, and while nothing does.</summary>
    public SceneObject? running, empty;

    /// <summary>Pours the bottle out: its clip "pour" tells with "poured" when the flask is full.</summary>
    public Figure? pouring;
    public SkinableImage? bottle;

    private static readonly Color Cold = new(0.66f, 0.72f, 0.78f);

    private BoosterData? _shown;

    private static string KindOf(BoosterData booster) => booster.Type switch
    {
        BoosterTypes.XpBooster => "xp",
        BoosterTypes.PjpBooster => "own",
        BoosterTypes.JackpotBooster => "jackpot",
        _ => "other",
    };

    /// <summary>The bottle without its cork.</summary>
    private static string BottleOf(BoosterData booster) => $"{Folder}bottles/open/" + booster.Type switch
    {
        BoosterTypes.PlusCalendarBooster => "season",
        BoosterTypes.PiggyBankBooster => "pig",
        BoosterTypes.ClubsChallengeBooster => "key",
        BoosterTypes.SymbolsBooster => "cards",
        _ => $"{KindOf(booster)}-{booster.Multiplier}",
    };

    protected override void OnCreate()
    {
        moreBtn!.Clicked += () =>
        {
            if (_shown is { Buy: { } buy, IsFull: false }) Feature.Instance.OpenBuySpinsLayer(_shown, buy.PurchaseType);
        };
        pouring!.Reached.Add(_ => Show(_shown));
    }

    public void Show(BoosterData? booster)
    {
        _shown = booster;
        running!.SetActive(booster != null);
        empty!.SetActive(booster == null);
        flask!.Color = booster == null ? Cold : Color.White;
        if (booster == null) return;
        flask.Address = $"{Folder}still-{KindOf(booster)}";
        factor!.Value = "x" + booster.Multiplier;
        boosterName!.Value = booster.ToReward().Name;
        spinsLeft!.SetReplacements("amount", (booster.SpinCount ?? 0).ToString(), "", "");
        bool canBuy = booster is { Buy: not null, IsFull: false };
        moreBtn!.SceneObject.SetActive(canBuy);
        moreSpins!.SceneObject.SetActive(canBuy);
        if (!canBuy) return;
        moreSpins.SetReplacements("amount", booster.Buy!.Spins.ToString(), "", "");
        moreBtn.Initialize(booster.Buy, booster.Buy.PurchaseType);
    }

    /// <summary>Follows the inventory. Once a booster is used up, another one that runs takes its place.</summary>
    public void Refresh()
    {
        if (pouring!.Plays != "") return;
        var now = _shown == null ? null : Feature.Instance.GetBooster(_shown.Type ?? "", _shown.Multiplier ?? "");
        Show(now is { Status: BoosterStatus.Active } ? now : Feature.Instance.ActiveBoosters.FirstOrDefault());
    }

    public void Pour(BoosterData booster)
    {
        _shown = booster;
        var open = BottleOf(booster);
        bottle!.Address = AssetManager.DoesAddressableExist(open) ? open : booster.IconAddress;
        pouring!.Play("pour", then: () =>
        {
            pouring.Rest();
            Refresh(); // rounds may have been played meanwhile
        });
    }
}
