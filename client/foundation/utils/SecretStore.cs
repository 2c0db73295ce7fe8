using System.ComponentModel;
using System.Diagnostics;
using System.Text;

namespace Source.Utils;

/// <summary>The desktop's own store for secrets, which opens with the user's log-in: "secret-tool" on Linux, the keychain on macOS.</summary>
public static class SecretStore
{
    private const string Name = "pellora";
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    /// <summary>The game turns it on; tools and tests leave the user's store alone.</summary>
    public static bool IsUsed { get; set; }

    /// <summary>False where there is no store, or it stays shut.</summary>
    internal static bool TryKeep(string id, byte[] secret)
    {
        var text = Convert.ToBase64String(secret);
        // Never as an argument: the list of processes is open to everybody.
        if (OperatingSystem.IsMacOS()) Run("/usr/bin/security", ["-i"], $"add-generic-password -U -s {Name} -a {id} -w {text}\n");
        else if (OperatingSystem.IsLinux()) Run("secret-tool", ["store", "--label=Pellora", "application", Name, "key", id], text);
        return Find(id) is { } kept && kept.AsSpan().SequenceEqual(secret);
    }

    internal static byte[]? Find(string id)
    {
        var text = OperatingSystem.IsMacOS() ? Run("/usr/bin/security", ["find-generic-password", "-s", Name, "-a", id, "-w"])
            : OperatingSystem.IsLinux() ? Run("secret-tool", ["lookup", "application", Name, "key", id])
            : null;
        var secret = new byte[text?.Length ?? 0];
        return text?.Length > 0 && Convert.TryFromBase64String(text, secret, out int length) ? secret[..length] : null;
    }

    /// <summary>What a program answers; none when it is missing, fails or waits for somebody.</summary>
    private static string? Run(string program, string[] arguments, string input = "")
    {
        if (!IsUsed) return null;
        try
        {
            using var process = Process.Start(new ProcessStartInfo(program, arguments)
            {
                RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true, StandardInputEncoding = new UTF8Encoding(false),
            })!;
            process.StandardInput.Write(input);
            process.StandardInput.Close();
            var answer = process.StandardOutput.ReadToEndAsync();
            if (process.WaitForExit(Patience)) return process.ExitCode == 0 ? answer.Result.Trim() : null;
            process.Kill();
            return null;
        }
        catch (Exception e) when (e is Win32Exception or IOException or InvalidOperationException)
        {
            return null;
        }
    }
}
