using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.Versioning;
using System.Security;
using Microsoft.Win32;
using TavoNative;

namespace Desktop;

/// <summary>Makes "pellora://" links of web pages and mails lead to this program. On macOS only an application's bundle can do it.</summary>
internal static class LinkScheme
{
    public const string Name = "pellora";

    private const string FileName = Name + ".desktop";

    public static void Register()
    {
        if (Environment.ProcessPath is not { } host) return;
        // Started as "dotnet pellora.dll" or as "pellora".
        string[] program = Path.GetFileNameWithoutExtension(host) == "dotnet" ? [host, Path.Combine(AppContext.BaseDirectory, "pellora.dll")] : [host];
        try
        {
            if (OperatingSystem.IsWindows()) RegisterOnWindows(program);
            else if (OperatingSystem.IsLinux()) RegisterOnLinux(program);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or SecurityException or Win32Exception)
        {
            Log.Print($"Links cannot be registered: {e.Message}", "startup");
        }
    }

    /// <summary>For this user alone, which needs no rights.</summary>
    [SupportedOSPlatform("windows")]
    private static void RegisterOnWindows(string[] program)
    {
        using var scheme = Registry.CurrentUser.CreateSubKey(@"Software\Classes\" + Name);
        scheme.SetValue("", "URL:Pellora");
        scheme.SetValue("URL Protocol", "");
        using var command = scheme.CreateSubKey(@"shell\open\command");
        command.SetValue("", string.Join(' ', program.Append("%1").Select(static word => $"\"{word}\"")));
    }

    private static void RegisterOnLinux(string[] program)
    {
        var folder = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "applications");
        var entry = $"""
            [Desktop Entry]
            Type=Application
            Name=Pellora
            Exec={string.Join(' ', program.Select(Quote))} %u
            Icon={Folders.Icon}
            StartupWMClass={Name}
            MimeType=x-scheme-handler/{Name};
            NoDisplay=true

            """;
        var path = Path.Combine(folder, FileName);
        if (File.Exists(path) && File.ReadAllText(path) == entry) return;
        Directory.CreateDirectory(folder);
        File.WriteAllText(path, entry);
        Process.Start("xdg-mime", ["default", FileName, "x-scheme-handler/" + Name])?.Dispose();
    }

    /// <summary>As desktop entries want it: some signs are special within quotes, and a percent sign everywhere.</summary>
    private static string Quote(string path) =>
        // Small desktops take the quotes for a part of the name, so a path that needs none has none.
        path.All(static sign => char.IsAsciiLetterOrDigit(sign) || "/._-+".Contains(sign)) ? path
        : '"' + string.Concat(path.Select(sign => sign switch { '\\' => @"\\\\", '"' or '`' or '$' => @"\\" + sign, '%' => "%%", _ => sign.ToString() })) + '"';
}
