using Backend.Core;
using Engine;
using Source.AssetManagement.Assets;
using Source.Core;
using Source.Utils;

namespace Desktop;

/// <summary>The whole game: the application and, unless another one is configured, the backend that it talks to.</summary>
internal static class Game
{
    public static int Run(Options options)
    {
        if (options.Data is { Length: > 0 } folder) LocalStorage.Root = Path.GetFullPath(folder);
        AssetSystem.ShippedFolder = Folders.Built("shipped");
        // The backend takes longer than the window: it comes up beside it.
        var backend = options.Server == null ? Task.Run(() => StartBackendAsync(options)) : null;
        Loop.IsInHurry = true;
        Window.Open("Pellora", options.Width, options.Height);
        SoundDevice.Open();
        var start = StartAsync(options, backend);
        Window.Run();
        SoundDevice.Close();
        if (backend is { IsCompletedSuccessfully: true }) Task.Run(() => backend.Result.DisposeAsync().AsTask()).Wait();
        if (start.Exception?.InnerException is not { } failure) return 0;
        Console.Error.WriteLine("The game could not start: " + failure.Message);
        return 1;
    }

    private static Task<LocalBackend> StartBackendAsync(Options options)
    {
        var settings = new BackendOptions
        {
            DataFolder = Path.Combine(LocalStorage.Root, "Backend"),
            ContentFolder = Folders.Built("content"),
            Faults = options.Faults,
        };
        return LocalBackend.StartAsync(options.Games is { } games ? settings with { GameCount = games } : settings);
    }

    private static async Task StartAsync(Options options, Task<LocalBackend>? backend)
    {
        try
        {
            await AssetManager.OpenDeviceContentAsync();
            SceneFiles.LoadSettings<SkinManager>(options.SkinSettings);
            SceneFiles.Prepare(StartUp.LoadingScene);
            UseServer(options.Server ?? (await backend!).Address);
            new SceneObject("Main").AddComponent<Main>();
        }
        catch
        {
            Window.Quit();
            throw;
        }
    }

    public static void UseServer(Uri address)
    {
        var server = address.ToString();
        ApiServiceConfig.Current = new ApiServiceConfig { LiveUrl = server, LiveFallbackUrl = server };
        StaticUrlsConfig.Current = new StaticUrlsConfig { cdnUrl = server, s3Url = server };
    }
}
