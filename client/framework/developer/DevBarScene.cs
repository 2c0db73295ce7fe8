/*
 * Collects log lines in a static list that all instances share, and shows a window of them along
 * with the open screens. Logger adds lines under a lock and raises a version; OnFrame compares
 * that with the version it last showed and redraws only on a difference. FollowLog has to run
 * before any line is collected. The public methods below are actions for the bar's buttons.
 */
using Source.AssetManagement.Assets;
using Source.Components.Testing;

namespace Source.Components.Scenes;

/// <summary>The developer bar: the log, the open screens, and buttons for what is tedious to bring about by playing.</summary>
public class DevBarScene : Component, IScrollHandler
{
    /// <summary>
    /// Trimming goes well below the limit, so that it happens once in a while and not with every
    /// new line.
    /// </summary>
    private const int MostLetters = 100_000, LettersKept = 70_000, LinesShown = 30, LongestLine = 300;

    private static readonly Lock Gate = new();

    // The newest comes last.
    private static readonly List<string> Lines = [];
    private static int _letters, _version;

    public TextField? labelInput;
    public Text? consoleOutput, sceneHandles;

    /// <summary>
    /// The version starts at 0, so -1 makes the first frame draw even an empty log.
    /// </summary>
    private int _shownVersion = -1, _linesAbove;

    /// <summary>Listens to the log; may be called again by every new application object.</summary>
    public static void FollowLog()
    {
        // Removing first keeps a repeated call from adding the handler twice, which would store
        // each line double.
        LogConsole.LineWritten -= Logger;
        LogConsole.LineWritten += Logger;
    }

    /// <summary>Lines come from any thread.</summary>
    private static void Logger(LogLevel level, string line, object? about)
    {
        lock (Gate)
        {
            Lines.Add(line);
            _letters += line.Length;
            _version++;
            if (_letters <= MostLetters) return;
            int old = 0;
            // Counts the oldest lines off until 70,000 letters or fewer remain, then removes them
            // in one go. The newest line always stays, even if it is longer than that by itself.
            for (; _letters > LettersKept && old < Lines.Count - 1; old++) _letters -= Lines[old].Length;
            Lines.RemoveRange(0, old);
        }
    }

    protected override void OnFrame()
    {
        if (_shownVersion != _version) ShowConsole();
        // Screens come and go without a line in the log.
        if (sceneHandles != null && App.Instance != null) sceneHandles.Value = GetSceneState();
    }

    private void ShowConsole()
    {
        lock (Gate)
        {
            _shownVersion = _version;
            // Counts the newest lines that are skipped. With 100 lines it can reach 70, so that 30
            // remain to show; with 30 or fewer it is 0.
            _linesAbove = Math.Clamp(_linesAbove, 0, Math.Max(0, Lines.Count - LinesShown));
            if (consoleOutput == null) return;
            // The newest first, and no more than fits: a text is drawn whole.
            consoleOutput.Value = string.Join('\n', Enumerable.Reverse(Lines).Skip(_linesAbove).Take(LinesShown)
                .Select(line => line.Length > LongestLine ? line[..LongestLine] + "…" : line));
        }
    }

    public void OnScroll(PointerEvent pointer)
    {
        // A scroll of -1 goes five lines back to older ones, +1 five lines towards the newest.
        // ShowConsole limits the result.
        _linesAbove -= (int)Math.Round(pointer.Scroll.Y * 5);
        ShowConsole();
    }

    private static string GetSceneState() =>
        string.Concat(App.Instance.Scenes.SceneHandles.Select(handle => $"{handle.Controller?.Loader?.OrderIndex} – {handle.Controller?.GetType().Name}\n"));

    // ---- buttons

    public void ReloadApp() => App.Instance.Reload("Dev Bar Scene");

    public void TogglePerformanceDisplay()
    {
        var app = App.Instance.SceneObject;
        // Looks among hidden objects too, or a display that was switched off would be missed and a
        // second one made.
        if (app.GetComponentInChildren<PerformanceDisplay>(includeInactive: true)?.SceneObject is { } display) display.SetActive(!display.ActiveSelf);
        else SceneFiles.Instantiate("devbar/performance", app);
    }

    public void DeletePlayerPrefs()
    {
        LocalStorage.Settings.DeleteAll();
        LocalStorage.Settings.Save();
    }

    public void CloseOverlay() => App.Instance.Scenes.CloseCurrentOverlayScene();
    public void ClosePopup() => App.Instance.Scenes.CloseCurrentPopupScene();
    public void UpdateContentCatalogs() => _ = AssetManager.CheckForContentUpdates();
    public void ClearCacheForKey() => _ = ClearCacheAsync(labelInput?.Value ?? "");

    public void ClearCacheForAllFeatures()
    {
        foreach (var feature in SkinManager.Features) _ = ClearCacheAsync(feature);
    }

    /// <summary>
    /// The callers do not wait for the task, so a failure is caught and logged here; one feature
    /// that fails does not stop the others.
    /// </summary>
    private static async Task ClearCacheAsync(string key)
    {
        try
        {
            await AssetManager.ClearDependencyCacheAsync(key);
            Log.Print("Performing ClearDependencyCacheAsync on Key: " + key, AssetManager.LogTag);
        }
        catch (Exception e)
        {
            Log.Error($"{key} cache could not be cleared! {e}", AssetManager.LogTag);
        }
    }

    public void ClearConsole()
    {
        lock (Gate)
        {
            Lines.Clear();
            _letters = 0;
        }
        // Clearing does not raise the version, so OnFrame would not notice it.
        ShowConsole();
    }

    public void CloseScene() => TavoUtils.UnloadSceneAsyncIfLoaded(DevBarSummon.SceneName);

    /// <summary>Shows whether error reports arrive, and with what.</summary>
    public void ThrowTestException()
    {
        var (user, config) = (App.Instance.Data.User, App.Instance.Config);
        Log.Breadcrumb("Test Breadcrumb > Exeption", new Dictionary<string, object?>
        {
            ["test"] = "metadata", ["product"] = config.AppBundleId, ["user"] = $"{user.Id} {user.UserName}, level {user.Level}",
        });
        Log.Error("ThrowTestExeption > No Panic, meta-joke inside ;)");
    }
}
