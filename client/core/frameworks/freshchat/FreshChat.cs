/*
 * Connects the player with the support chat through a native bridge. Creating a FreshChat asks
 * whether the bridge is there, and only then builds the Android wrapper from
 * FreshchatSettings.Current and registers the player. Without the bridge the later calls do
 * nothing, and GetUnreadMessageCount calls neither of its callbacks. The wrapper also hands a
 * restore id that comes back from a registration to the backend.
 */
using System.Globalization;
using Source.Core.Data;
using Source.Network.Endpoints.Freshchat;
using TavoNative.Freshchat;
using TavoNative.Freshchat.Android;

namespace Source.Core.Frameworks.Freshchat;

/// <summary>With which account the client talks to the support's service. A build for a store enters its own.</summary>
public sealed class FreshchatSettings
{
    /// <summary>
    /// Read when a FreshChat is created, so the account has to be entered before that; an existing
    /// chat keeps the old one.
    /// </summary>
    public static FreshchatSettings Current { get; set; } = new();

    public string AppId { get; set; } = "";
    public string AppKey { get; set; } = "";
    public string Domain { get; set; } = "";
}

/// <summary>
/// All that FreshChat needs of a platform; another one can be added by implementing this and
/// choosing it in the constructor of FreshChat.
/// </summary>
public interface IFreshchatNative
{
    void RegisterUser(FreshchatUserData userData);
    void Show();
    void GetUnreadMessageCount(Action<int>? successCallback, Action<string>? errorCallback);
}

public sealed class FreshchatAndroidNative : IFreshchatNative
{
    private readonly NativeBridge _nativeBridge = new();

    /// <summary>
    /// The bridge gets its account here, so no other call through this object can come before Init.
    /// </summary>
    public FreshchatAndroidNative(string appId, string appKey, string domain) => _nativeBridge.Init(appId, appKey, domain);

    public void RegisterUser(FreshchatUserData userData)
    {
        // Stored only if the bridge gives a result, says that the registration has changed and
        // names an id that is not empty. In other cases no request is sent.
        if (_nativeBridge.RegisterUser(userData.AndroidNativeUserData.JNIInstance) is { HasRegistrationDataChanged: true, RestoreId: { Length: > 0 } id })
            new StoreRestoreIdRequest(id).Request();
    }

    public void Show() => _nativeBridge.Show();
    public void GetUnreadMessageCount(Action<int>? successCallback, Action<string>? errorCallback) => _nativeBridge.GetUnreadMessageCount(successCallback, errorCallback);
}

/// <summary>The chat with the support. It knows who is asking, so that nobody has to explain himself.</summary>
public sealed class FreshChat
{
    /// <summary>
    /// Null where there is no native bridge, which is why it is called with "?." below.
    /// </summary>
    private readonly IFreshchatNative? _native;

    public FreshChat()
    {
        if (!NativeBridge.IsThere) return;
        var settings = FreshchatSettings.Current;
        _native = new FreshchatAndroidNative(settings.AppId, settings.AppKey, settings.Domain);
        // Must follow the assignment of _native: before it, the registration would be skipped
        // without a word.
        RegisterUser();
    }

    /// <summary>
    /// Builds the whole record anew from the current player, so it can be called again after the
    /// player's data has changed.
    /// </summary>
    public void RegisterUser()
    {
        // Read even without a bridge, so App.Instance and its Data must exist. The record below is
        // not built then, as "?." skips the arguments too.
        var player = App.Instance.Data.User;
        // Level, wallet and joker are written the same way on every device. The date and the
        // average payment follow the device's culture: an average of 2.5 is sent as "2,5" by a
        // German one.
        _native?.RegisterUser(new FreshchatUserData
        {
            UserId = player.Id,
            Username = player.UserName,
            Email = player.Email,
            ScoreId = player.PaymentsSum,
            Created = player.Created.ToString("G", CultureInfo.CurrentCulture),
            LanguageCode = App.Instance.Localization.LocaleLong,
            AppBundleId = App.Instance.Config.AppBundleId,
            TavoBackendRestoreId = player.FreshDeskRecoveryId,
            Gender = player.Gender,
            Level = player.Level.ToString(CultureInfo.InvariantCulture),
            Casino = player.Casino,
            Registered = player.IsRegistered ? "true" : "false",
            WalletSize = player.WalletChips.ToString(CultureInfo.InvariantCulture),
            AveragePayment = GetAveragePayment().ToString(CultureInfo.CurrentCulture),
            Age = "na",
            Status = GetStatusAsString(),
            JackpotJoker = player.WalletJoker.ToString(CultureInfo.InvariantCulture),
        });
    }

    public void Show() => _native?.Show();

    /// <summary>The answer comes on the chat's own thread.</summary>
    public void GetUnreadMessageCount(Action<int>? successCallback, Action<string>? errorCallback) =>
        _native?.GetUnreadMessageCount(successCallback, errorCallback);

    /// <summary>The backend writes its sums with a point, wherever the player lives.</summary>
    public static float GetAveragePayment()
    {
        var player = App.Instance.Data.User;
        // A sum of "12.50" over 5 payments gives 2.5. No payments, or a sum that cannot be read,
        // gives 0, so there is no division by zero.
        return player.Payments != 0 && float.TryParse(player.PaymentsSum, CultureInfo.InvariantCulture, out float sum) ? sum / player.Payments : 0;
    }

    /// <summary>
    /// A status not listed here becomes an empty text instead of an exception, so the registration
    /// still goes out.
    /// </summary>
    public static string GetStatusAsString() => App.Instance.Data.User.Status switch
    {
        UserData.UserStatus.Active => "active",
        UserData.UserStatus.Banned => "banned",
        UserData.UserStatus.Pending => "pending",
        _ => "",
    };
}
