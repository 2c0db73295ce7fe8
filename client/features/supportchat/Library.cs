/*
 * Offers the calls of a chat library and serves them from the game's backend and its own chat
 * scene. A caller fills UserData, passes it to RegisterUser and reads from the Registration
 * whether a new restore id was made. Show opens the conversation as a popup. Unread counts come
 * back through a callback proxy, and simultaneous questions share one request.
 */
using Plugins.NativeLibrary;
using Source.Features.SupportChat.Network;

// The chat library of a desktop: a conversation with the backend's own support.
namespace Source.Features.SupportChat;

[PlatformName("com.tavo.kelvo.freshchat.Bridge")]
public sealed class Bridge
{
    /// <summary>
    /// The last request for the unread count, null before the first. It is shared only while it
    /// runs; once completed, the next question starts a new one.
    /// </summary>
    private Task<UnreadResponse?>? _counting;

    public Bridge(object activity) { }

    /// <summary>The conversation lies at the backend, which knows the player by his session.</summary>
    public void Init(string appId, string appKey, string domain) { }

    /// <summary>
    /// A restore id that is already known is returned with false. An empty one, as from a UserData
    /// where it was never set, yields a new GUID with true. The player object is not changed, so
    /// the caller has to take the new id from the Registration and keep it.
    /// </summary>
    public Registration RegisterUser(UserData player) => player.GetTavoBackendRestoreId() is { Length: > 0 } known
        ? new Registration(false, known)
        : new Registration(true, Guid.NewGuid().ToString());

    public void Show() => App.Instance.Scenes.ShowPopupScene("supportchat/scenes/chat");

    public async void GetUnreadMessageCount(PlatformProxy callback)
    {
        // Every top bar asks after each heartbeat; one answer serves them all.
        if (_counting is not { IsCompleted: false }) _counting = new UnreadRequest().RequestAsync();
        // Three calls during one request wait for the same task, yet each tells its own callback:
        // one request, three answers.
        var answer = await _counting;
        // The callback is told on a thread of the pool, so its receiver must not count on the
        // thread that asked. Success carries the number, an error carries a text.
        await Task.Run(() =>
        {
            if (answer != null) callback.Tell("onSuccess", answer.Unread);
            else callback.Tell("onError", "The support cannot be reached.");
        });
    }
}

/// <summary>
/// Holds what RegisterUser decided; the values cannot change afterwards.
/// </summary>
public sealed class Registration(bool hasChanged, string restoreId)
{
    public bool GetHasRestoreIdChanged() => hasChanged;
    public string GetRestoreId() => restoreId;
}

[PlatformName("com.tavo.kelvo.freshchat.UserData")]
public sealed class UserData
{
    /// <summary>
    /// Each getter and setter pair shares one key. A key misspelt in one of them would raise no
    /// error, but read as empty.
    /// </summary>
    private readonly Dictionary<string, string> _values = [];

    public string GetUserId() => Get("UserId");
    public void SetUserId(string value) => _values["UserId"] = value;
    public string GetUsername() => Get("Username");
    public void SetUsername(string value) => _values["Username"] = value;
    public string GetEmail() => Get("Email");
    public void SetEmail(string value) => _values["Email"] = value;
    public string GetScoreId() => Get("ScoreId");
    public void SetScoreId(string value) => _values["ScoreId"] = value;
    public string GetCreated() => Get("Created");
    public void SetCreated(string value) => _values["Created"] = value;
    public string GetLanguageCode() => Get("LanguageCode");
    public void SetLanguageCode(string value) => _values["LanguageCode"] = value;
    public string GetAppBundleId() => Get("AppBundleId");
    public void SetAppBundleId(string value) => _values["AppBundleId"] = value;
    public string GetTavoBackendRestoreId() => Get("TavoBackendRestoreId");
    public void SetTavoBackendRestoreId(string value) => _values["TavoBackendRestoreId"] = value;
    public string GetGender() => Get("Gender");
    public void SetGender(string value) => _values["Gender"] = value;
    public string GetLevel() => Get("Level");
    public void SetLevel(string value) => _values["Level"] = value;
    public string GetCasino() => Get("Casino");
    public void SetCasino(string value) => _values["Casino"] = value;
    public string GetRegistered() => Get("Registered");
    public void SetRegistered(string value) => _values["Registered"] = value;
    public string GetWalletSize() => Get("WalletSize");
    public void SetWalletSize(string value) => _values["WalletSize"] = value;
    public string GetAveragePayment() => Get("AveragePayment");
    public void SetAveragePayment(string value) => _values["AveragePayment"] = value;
    public string GetAge() => Get("Age");
    public void SetAge(string value) => _values["Age"] = value;
    public string GetStatus() => Get("Status");
    public void SetStatus(string value) => _values["Status"] = value;
    public string GetJackpotJoker() => Get("JackpotJoker");
    public void SetJackpotJoker(string value) => _values["JackpotJoker"] = value;

    /// <summary>
    /// A name that was never set gives an empty string instead of an exception; RegisterUser's
    /// length test builds on that.
    /// </summary>
    private string Get(string name) => _values.GetValueOrDefault(name, "");
}
