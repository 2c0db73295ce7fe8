using System.Net;
using System.Net.Sockets;
using Backend.Core;
using Engine;
using Plugins.NativeLibrary;
using Source.AssetManagement.Assets;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Utils;

namespace Desktop;

/// <summary>The whole game: the application and, unless another one is configured, the backend that it talks to.</summary>
internal static class Game
{
    private const string WindowKey = "window";

    public static int Run(Options options)
    {
        // Without any the window would stay black.
        if (options.Server == null && !Folders.HaveContent()) return 1;
        if (options.Data is { Length: > 0 } folder) LocalStorage.Root = Path.GetFullPath(folder);
        if (options.OldApp is { Length: > 0 } before) NativeBridge.OldAppFolder = Path.GetFullPath(before);
        using var one = OnlyOne.TryBe(options.Link);
        if (one == null)
        {
            Console.WriteLine("Pellora is running already.");
            return 0;
        }
        SecretStore.IsUsed = true;
        using var log = new LogFile(LocalStorage.Root + "/Logs");
        ProgramLinks.Launch = options.Link;
        // Who only tries something out with other data keeps his links.
        if (options.Data == null) _ = Task.Run(LinkScheme.Register);
        AssetSystem.ShippedFolder = Folders.Built("shipped");
        var server = options.Server;
        Task<LocalBackend>? backend = null;
        if (server == null)
        {
            // The address is known before the backend is up: the first screen opens meanwhile, and the first request waits for it.
            var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
            socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
            socket.Listen();
            server = new Uri($"http://{socket.LocalEndPoint}/");
            backend = Task.Run(() => StartBackendAsync(options, socket));
        }
        // This call wants nothing: the first real one finds the connection open.
        _ = Task.Run(() => Http.Shared.GetAsync(server));
        // Where the program's own files are damaged, the content host has them whole.
        AssetSystem.Host = new Uri(server, "app_production/");
        var content = Task.Run(() => OpenContentAsync(options));
        Loop.IsInHurry = true;
        Window.Open("Pellora", options.Width, options.Height, options.HasSize ? null : WindowPlace.Read(LocalStorage.Settings.Get(WindowKey)));
        Window.SetIcon(Folders.Icon);
        SoundDevice.Open();
        WebPage.KeepsBrowserReady = true;
        var start = StartAsync(options, server, backend, content);
        Window.Run();
        if (Window.Place != default) LocalStorage.Settings.Set(WindowKey, Window.Place.ToString());
        LocalStorage.Settings.Save();
        SoundDevice.Close();
        if (backend is { IsCompletedSuccessfully: true }) Task.Run(() => backend.Result.DisposeAsync().AsTask()).Wait();
        if (start.Exception?.InnerException is not { } failure) return 0;
        Console.Error.WriteLine("The game could not start: " + failure.Message);
        return 1;
    }

    private static Task<LocalBackend> StartBackendAsync(Options options, Socket socket)
    {
        var settings = new BackendOptions
        {
            Socket = socket,
            DataFolder = Path.Combine(LocalStorage.Root, "Backend"),
            ContentFolder = Folders.Built("content"),
            Faults = options.Faults,
            Clock = SteadyClock.Instance, // as the client's: what both agree on stays agreed
            Day = options.Day,
            Events = options.Events,
            FirstLevel = options.Level,
            Newest = options.Newest,
            LogFailure = static text => LogConsole.Error(text),
        };
        return LocalBackend.StartAsync(options.Games is { } games ? settings with { GameCount = games } : settings);
    }

    private static async Task OpenContentAsync(Options options)
    {
        await AssetManager.OpenDeviceContentAsync();
        SceneFiles.LoadSettings<SkinManager>(options.SkinSettings);
        SceneFiles.Prepare(StartUp.LoadingScene);
    }

    private static async Task StartAsync(Options options, Uri server, Task<LocalBackend>? backend, Task content)
    {
        try
        {
            UseServer(server);
            await content;
            var main = new SceneObject("Main").AddComponent<Main>();
            if (backend == null) return;
            await Task.WhenAny(backend);
            // Who has asked for something that there is not sits at the terminal, and reads the answer there.
            if (backend is { IsFaulted: true, Exception.InnerException: not ArgumentException }) await TellWhyItEndsAsync(main);
            if ((await backend).Damage != null) _ = TellOfDamageAsync();
        }
        catch
        {
            Window.Quit();
            throw;
        }
    }

    /// <summary>Most likely the disk is full or the folder is locked. Who started the game from an icon sees no console.</summary>
    private static async Task TellWhyItEndsAsync(Main main)
    {
        // An application that asks nobody for anything takes the place of the one that waits for the backend.
        main.Build = static scene => AppScene.Build(scene, StartUp.Mode.SkipStartup);
        while (App.Instance is not { StartUpMode: StartUp.Mode.SkipStartup, IsReloading: false })
        {
            App.Instance?.Reload("The backend could not start");
            await Task.Delay(20);
        }
        var isRead = new TaskCompletionSource();
        App.Instance.Scenes.ShowPopupScene("common/scenes/Error", new SceneParameter
        {
            ["ErrorMessage"] = App.Instance.Localization.GetTranslatedText("error.saves_locked"),
            ["OnContinue"] = (Action)isRead.SetResult,
        });
        await isRead.Task;
    }

    /// <summary>The player hears in the lobby why something may be missing.</summary>
    private static async Task TellOfDamageAsync()
    {
        while (App.Instance is not { StartUp.IsStarted: true }) await Task.Delay(200);
        App.Instance.Scenes.QueuePopupScene("common/scenes/Message",
            new SceneParameter("ErrorMessage", App.Instance.Localization.GetTranslatedText("error.saves_damaged")));
    }

    public static void UseServer(Uri address)
    {
        var server = address.ToString();
        ApiServiceConfig.Current = new ApiServiceConfig { LiveUrl = server, LiveFallbackUrl = server };
        StaticUrlsConfig.Current = new StaticUrlsConfig { cdnUrl = server, s3Url = server, siteUrl = server };
        TavoUtils.VideoServiceAddress = server.TrimEnd('/');
    }
}
