using System.Diagnostics;
using Backend.Core;
using Engine;
using Source.AssetManagement.Assets;
using Source.AssetManagement.Assets.Skinable;
using Source.AssetManagement.DLC;
using Source.Components.Common;
using Source.Components.GameIcons;
using Source.Components.Misc;
using Source.Components.Particles;
using Source.Core;
using Source.Utils;
using TavoNative;

namespace Desktop;

/// <summary>Shows a single screen of the repository. Its text is read afresh; all else comes from the built content.</summary>
internal static class ScreenTool
{
    private static long _pagesSettled;
    private static (Scene? Scene, long Since) _loading;

    public static int Run(Options options)
    {
        if (Folders.Repository is not { } root)
        {
            Console.Error.WriteLine("--screen shows the screens of the repository: start it from there.");
            return 2;
        }
        if (!Folders.HaveContent()) return 1;
        // Only what is wrong: the game's own story is told by the game.
        Log.LogSettings = new LogSettings { logTypeMode = LogSettings.LogMode.WarningsErrors };
        LocalBackend? backend = null;
        int mistakes = 0;
        LogConsole.LineWritten += (level, _, _) => mistakes += level == LogLevel.Error ? 1 : 0;
        try
        {
            backend = OpenContent(root, options);
            if (options.Picture != null)
                SingleScreen.SavePicture(options.Picture, options.Screen!, options.Sample, options.Width, options.Height);
            else
            {
                Window.Open(options.Screen!, options.Width, options.Height);
                SoundDevice.Open();
                SingleScreen.Open(options.Screen!, options.Sample).Completed += load =>
                {
                    if (load.Exception == null) return;
                    Console.Error.WriteLine(load.Exception.Message);
                    Window.Quit();
                };
                Window.Run();
                SoundDevice.Close();
            }
        }
        finally
        {
            if (backend != null) SampleGame.Finish(backend.DisposeAsync().AsTask());
        }
        return mistakes == 0 ? 0 : 1;
    }

    /// <summary>The local backend delivers the built content, as it does for the whole game.</summary>
    private static LocalBackend OpenContent(string root, Options options)
    {
        var content = Path.Combine(root, "content");
        LocalStorage.Root = Folders.Built("screen");
        SceneFiles.Source = new FolderSource(content);
        var start = LocalBackend.StartAsync(new BackendOptions
        {
            DataFolder = Path.Combine(LocalStorage.Root, "backend"),
            ContentFolder = Folders.Built("content"),
            Day = options.Day,
            Events = [BackendOptions.AllEvents], // a single screen is looked at whatever is on now
            OpensByLevel = false,
            Faults = [.. options.Faults, .. options.Sample is { } sample ? SampleAnswers.Read(options.Screen!, sample) : []],
        });
        SampleGame.Finish(start);
        var backend = start.Result;
        AssetSystem.Host = new Uri(backend.Address, "app_production/");
        AssetSystem.ShippedFolder = Folders.Built("shipped");
        SceneFiles.LoadSettings<SkinManager>(options.SkinSettings);
        SampleGame.Finish(AssetManager.Initialize(false));
        // How a screen waits can be seen, too: with an answer that is kept back.
        bool waitsForAnswers = options.Faults.All(fault => fault.Delay == TimeSpan.Zero);
        SampleGame.Start(backend.Address, waitsForAnswers);
        SceneFiles.Source = new FolderSource(content, SceneFiles.Source);
        SingleScreen.IsReady = scene =>
            !SampleGame.IsStartingGame && !DLCManager.IsDownloading && !(waitsForAnswers && App.Instance.Api.IsBusy)
            && scene.FindAll<AssetPreloader>().TrueForAll(preloader => preloader.InactiveSkinablesPreloaded)
            && scene.FindAll<ISkinable>().TrueForAll(skinable => !skinable.IsLoading)
            && scene.FindAll<RemoteImage>().TrueForAll(picture => !picture.IsLoading)
            && scene.FindAll<Figure>().TrueForAll(figure => !figure.IsDressing)
            && scene.FindAll<AnimatorEngine>().TrueForAll(animator => !animator.IsLoading)
            && scene.FindAll<GameIcon>(includeInactive: false).TrueForAll(icon => icon.IsContentLoaded || !icon.Visible)
            && HavePagesAppeared(scene)
            && !(waitsForAnswers && IsLoading(scene));
        return backend;
    }

    /// <summary>Large pictures are read beside the frames, while a loader turns. One that goes on turning is what the sample wants to show.</summary>
    private static bool IsLoading(Scene scene)
    {
        if (!scene.FindAll<Image>(includeInactive: false).Exists(image => image.Sprite?.Name == "frames/loader")) return false;
        if (_loading.Scene != scene) _loading = (scene, Stopwatch.GetTimestamp());
        return Stopwatch.GetElapsedTime(_loading.Since).TotalSeconds < 5;
    }

    /// <summary>Pages fade in by the clock on the wall, whatever time it is in the game.</summary>
    private static bool HavePagesAppeared(Scene scene)
    {
        var pages = scene.FindAll<NativeWebView>().FindAll(page => page.HasBegun);
        if (pages.Count == 0) return true;
        if (!pages.TrueForAll(page => page.IsSettled)) return false;
        if (_pagesSettled == 0) _pagesSettled = Stopwatch.GetTimestamp();
        return Stopwatch.GetElapsedTime(_pagesSettled).TotalSeconds > 2;
    }
}
