using System.Globalization;
using Plugins.NativeLibrary;
using Source.Core.Localization;
using Source.Core.Network;

namespace Source.Core;

/// <summary>What the client runs on. Every desktop counts as the Windows store player.</summary>
public sealed class Device : Component
{
    [Flags]
    public enum Platform { Editor = 1, IOS = 2, Android = 4, Windows = 8 }

    private const string PlayerName = "WSAPlayer";

    private static readonly string[] Locales =
    [
        "de_DE", "fr_FR", "it_IT", "es_ES", "pl_PL", "pt_PT", "nl_NL", "cs_CZ", "tr_TR", "ru_RU", "sv_SE", "hu_HU", "da_DK", "ro_RO",
    ];

    public static Platform CurrentPlatform => Platform.Windows;
    public static bool RunningOnDevice => true;
    public static bool RunningOnAndroid => false;
    public static bool RunningOnIphone => false;
    public static bool RunningOnWindows => true;

    /// <summary>The device's language code ("de", "pt-br").</summary>
    public static string LanguageCode { get; set; } = CultureInfo.CurrentUICulture.ToLanguageCode();

    /// <summary>The device's language as the backend names it; English for languages without texts.</summary>
    public static string LocaleLong => LanguageCode == "pt-br"
        ? "pt_BR"
        : Locales.FirstOrDefault(locale => locale[..2] == LanguageCode, LocalizationManager.FallbackLocaleLong);

    /// <summary>The device's language in two letters.</summary>
    public string Locale { get; set; } = "";

    /// <summary>Tells the backend's guests apart. Whoever knows it can play as this device's guest: never log it in full.</summary>
    public string NativeId { get; set; } = "";

    /// <summary>Wide screens get the phone's top bar, nearly square ones the tablet's.</summary>
    public static bool IsPhoneAspectRatio => (double)Display.Size.X / Display.Size.Y > 1.334;
    public static bool IsTabletAspectRatio => !IsPhoneAspectRatio;

    public static bool HasNotch => false;
    public static int NotchWidth => HasNotch ? 35 : 0;

    protected override void OnCreate()
    {
        Locale = LocalizationManager.ConvertToIso2(LocaleLong);
        Log.Print("Language Detected:" + LocaleLong, "startup");
        var config = App.Instance.Config;
        var isLive = config.ApiServer == ApiServiceConfig.Server.LIVE;
        NativeId = $"{PlayerName}_{new NativeBridge().GetDeviceId(config.AppBundleId)}_{config.AppBundleId}{(isLive ? "_live" : "")}";
        Log.Print("Native Device Identifier:" + Secrets.Shorten(NativeId), "startup");
    }
}
