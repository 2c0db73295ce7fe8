using Source.Core.Payment;
using Source.Features.Clubs.Network.Request;
using Source.Features.Clubs.Scenes;

namespace Source.Features.Clubs;

/// <content>What the player has chosen on this device, and what the club hears of his purchases.</content>
public sealed partial class Feature
{
    private const string AnonymizeKey = "clubs.anonymizePayments", LevelKey = "clubs.lastLevel", RankKey = "clubs.lastRank", ClubKey = "clubs.lastClubUuid";

    /// <summary>Whether purchases are told without his name; none until he has chosen.</summary>
    public bool? AnonymizePayments
    {
        get => Read(AnonymizeKey) is { } number ? number == 1 : null;
        set
        {
            Store(AnonymizeKey, value switch { true => 1, false => 0, null => null });
            if (value is { } hides) new SetUserSettingsRequest(hides).Request();
        }
    }

    /// <summary>The level of his club that was celebrated last.</summary>
    public int? LastLevel { get => Read(LevelKey); set => Store(LevelKey, value); }

    /// <summary>The same for the rank.</summary>
    public int? LastRank { get => Read(RankKey); set => Store(RankKey, value); }

    /// <summary>The club that both belong to.</summary>
    public string? LastClubUuid
    {
        get => LocalStorage.TryGetPlayerPref(ClubKey, out string? club) ? club : null;
        set => Store(ClubKey, value);
    }

    private static int? Read(string key) => LocalStorage.TryGetPlayerPref(key, out int number) ? number : null;

    private static void Store(string key, object? value)
    {
        if (value != null) LocalStorage.SetPlayerPref(key, value);
        else
        {
            LocalStorage.Settings.Delete(key);
            LocalStorage.Settings.Save();
        }
    }

    /// <summary>The others get a present for every purchase that the club hears of.</summary>
    public void OnPaymentSuccess(StoreProduct product)
    {
        if (!IsUserInClub || product.TransactionId is not { } purchase) return;
        if (AnonymizePayments is { } hidesName)
        {
            new PurchasePostRequest(purchase, hidesName, remember: true).Request();
            return;
        }
        bool remembers = false;
        ShowPopup(PopupLayouts.ShowPurchase(() => Post(false), () => Post(true), value => remembers = value));

        void Post(bool hidden)
        {
            new PurchasePostRequest(purchase, hidden, remembers).Request();
            if (remembers) AnonymizePayments = hidden;
        }
    }
}
