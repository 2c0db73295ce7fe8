/*
 * Carries the player's data to the platform's chat library and brings back its answers, with
 * classes and methods found by name at run time. FreshchatUserData stores no values itself: its
 * properties pass through NativeUserData to an object of the library, whose handle, JNIInstance,
 * has the type that RegisterUser takes. NativeBridge makes the calls, and the unread count comes
 * back through a listener instead of a return value. Constructing the user data or the bridge
 * throws where the library's class is missing, so the static IsThere can be asked beforehand.
 */
using Plugins.NativeLibrary;

namespace TavoNative.Freshchat
{
    /// <summary>How the support sees the player.</summary>
    public sealed class FreshchatUserData
    {
        /// <summary>
        /// Made together with its owner, so even an empty FreshchatUserData needs the library's
        /// class.
        /// </summary>
        public Android.NativeUserData AndroidNativeUserData { get; } = new();

        /// <summary>
        /// Setting "7" calls setUserId("7") on the library's object, and reading asks getUserId
        /// again; nothing is cached on this side.
        /// </summary>
        public string UserId { get => AndroidNativeUserData.UserId; set => AndroidNativeUserData.UserId = value; }
        public string Username { get => AndroidNativeUserData.Username; set => AndroidNativeUserData.Username = value; }
        public string Email { get => AndroidNativeUserData.Email; set => AndroidNativeUserData.Email = value; }
        public string ScoreId { get => AndroidNativeUserData.ScoreId; set => AndroidNativeUserData.ScoreId = value; }
        public string Created { get => AndroidNativeUserData.Created; set => AndroidNativeUserData.Created = value; }
        public string LanguageCode { get => AndroidNativeUserData.LanguageCode; set => AndroidNativeUserData.LanguageCode = value; }
        public string AppBundleId { get => AndroidNativeUserData.AppBundleId; set => AndroidNativeUserData.AppBundleId = value; }
        public string TavoBackendRestoreId { get => AndroidNativeUserData.TavoBackendRestoreId; set => AndroidNativeUserData.TavoBackendRestoreId = value; }
        public string Gender { get => AndroidNativeUserData.Gender; set => AndroidNativeUserData.Gender = value; }
        public string Level { get => AndroidNativeUserData.Level; set => AndroidNativeUserData.Level = value; }
        public string Casino { get => AndroidNativeUserData.Casino; set => AndroidNativeUserData.Casino = value; }
        public string Registered { get => AndroidNativeUserData.Registered; set => AndroidNativeUserData.Registered = value; }
        public string WalletSize { get => AndroidNativeUserData.WalletSize; set => AndroidNativeUserData.WalletSize = value; }
        public string AveragePayment { get => AndroidNativeUserData.AveragePayment; set => AndroidNativeUserData.AveragePayment = value; }
        public string Age { get => AndroidNativeUserData.Age; set => AndroidNativeUserData.Age = value; }
        public string Status { get => AndroidNativeUserData.Status; set => AndroidNativeUserData.Status = value; }
        public string JackpotJoker { get => AndroidNativeUserData.JackpotJoker; set => AndroidNativeUserData.JackpotJoker = value; }
    }

    /// <summary>What the chat says about its conversation with the player; the id finds it again on another device.</summary>
    public sealed class RegistrationData
    {
        public bool HasRegistrationDataChanged { get; set; }
        /// <summary>
        /// Stays null when the library gives no id, unlike the texts of NativeUserData, which turn
        /// null into an empty string.
        /// </summary>
        public string? RestoreId { get; set; }
    }
}

namespace TavoNative.Freshchat.Android
{
    /// <summary>
    /// The method names are plain strings, matched in any letter case. A misspelt one compiles and
    /// fails only when its property is used.
    /// </summary>
    public sealed class NativeUserData
    {
        /// <summary>
        /// Looked up as an exact dictionary key, so letter case counts here, unlike in method
        /// names.
        /// </summary>
        private const string _className = "com.tavo.kelvo.freshchat.UserData";

        /// <summary>
        /// After this handle is disposed, every property of the class throws
        /// ObjectDisposedException.
        /// </summary>
        public PlatformObject JNIInstance { get; } = new(_className);

        public string UserId { get => GetValue("getUserId"); set => SetValue("setUserId", value); }
        public string Username { get => GetValue("getUsername"); set => SetValue("setUsername", value); }
        public string Email { get => GetValue("getEmail"); set => SetValue("setEmail", value); }
        public string ScoreId { get => GetValue("getScoreId"); set => SetValue("setScoreId", value); }
        public string Created { get => GetValue("getCreated"); set => SetValue("setCreated", value); }
        public string LanguageCode { get => GetValue("getLanguageCode"); set => SetValue("setLanguageCode", value); }
        public string AppBundleId { get => GetValue("getAppBundleId"); set => SetValue("setAppBundleId", value); }
        public string TavoBackendRestoreId { get => GetValue("getTavoBackendRestoreId"); set => SetValue("setTavoBackendRestoreId", value); }
        public string Gender { get => GetValue("getGender"); set => SetValue("setGender", value); }
        public string Level { get => GetValue("getLevel"); set => SetValue("setLevel", value); }
        public string Casino { get => GetValue("getCasino"); set => SetValue("setCasino", value); }
        public string Registered { get => GetValue("getRegistered"); set => SetValue("setRegistered", value); }
        public string WalletSize { get => GetValue("getWalletSize"); set => SetValue("setWalletSize", value); }
        public string AveragePayment { get => GetValue("getAveragePayment"); set => SetValue("setAveragePayment", value); }
        public string Age { get => GetValue("getAge"); set => SetValue("setAge", value); }
        public string Status { get => GetValue("getStatus"); set => SetValue("setStatus", value); }
        public string JackpotJoker { get => GetValue("getJackpotJoker"); set => SetValue("setJackpotJoker", value); }

        /// <summary>
        /// The answer is cast, not converted: a getter that returned the number 5 instead of a text
        /// would throw InvalidCastException.
        /// </summary>
        private string GetValue(string key) => JNIInstance.Call<string>(key) ?? "";
        private void SetValue(string key, string value) => JNIInstance.Call(key, value);
    }

    /// <summary>The chat's own library.</summary>
    public sealed class NativeBridge
    {
        private const string _className = "com.tavo.kelvo.freshchat.Bridge";

        /// <summary>
        /// The constructor receives the activity itself, because PlatformObject unwraps handles
        /// among its arguments. ReadStatic throws if the field is absent or still null, so the
        /// activity must exist before a bridge is made.
        /// </summary>
        private readonly PlatformObject _bridge = new(_className, PlatformLibrary.ReadStatic("engine.Player", "currentActivity"));

        /// <summary>Whether this platform has a chat.</summary>
        public static bool IsThere => PlatformLibrary.Has(_className);

        public void Init(string appId, string appKey, string domain) => _bridge.Call("init", appId, appKey, domain);

        /// <summary>
        /// Both values are read out at once, so the result no longer depends on the library's
        /// answer object. A null answer gives null, not an empty registration.
        /// </summary>
        public RegistrationData? RegisterUser(PlatformObject userData) => _bridge.Call<PlatformObject>("registerUser", userData) is { } answer
            ? new RegistrationData { HasRegistrationDataChanged = answer.Call<bool>("getHasRestoreIdChanged"), RestoreId = answer.Call<string>("getRestoreId") }
            : null;

        public void Show() => _bridge.Call("show");

        /// <summary>
        /// Returns no count itself; either callback may be null, and that outcome is then dropped.
        /// </summary>
        public void GetUnreadMessageCount(Action<int>? success, Action<string>? error) =>
            _bridge.Call("getUnreadMessageCount", new NativeGetUnreadCountCallback(success, error));
    }

    /// <summary>
    /// PlatformProxy.Tell finds the methods below by reflection, so they must stay public and keep
    /// their names; after a renaming, Tell would return silently.
    /// </summary>
    public sealed class NativeGetUnreadCountCallback(Action<int>? successCallback, Action<string>? errorCallback)
        : PlatformProxy("com.tavo.kelvo.freshchat.GetUnreadCountCallback")
    {
        /// <summary>
        /// Tell("onSuccess", 3) ends here with count 3, on the thread that called Tell; an
        /// exception from the callback goes back to that caller unwrapped.
        /// </summary>
        public void onSuccess(int count) => successCallback?.Invoke(count);
        public void onError(string message) => errorCallback?.Invoke(message);
    }
}
