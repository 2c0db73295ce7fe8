using Engine;
using Source.Components.Testing;
using Source.Core;
using Source.Core.Localization;
using Source.Core.SceneManagement;

namespace Desktop;

/// <summary>The game behind a screen that is shown alone: a guest signed in to the local backend, with his texts, games and money.</summary>
internal static class SampleGame
{
    /// <summary>A parameter of this name goes to no controller: it names a screen that would cover the one that is to be seen.</summary>
    private const string KeepClosed = "keepClosed";

    /// <summary>The screen gets its parameters later.</summary>
    public static bool IsStartingGame { get; private set; }

    /// <param name="hasAnswers">Whether the backend answers at once, so that the features can be waited for.</param>
    public static void Start(Uri backend, bool hasAnswers)
    {
        Game.UseServer(backend);
        new SceneObject("Main").AddComponent<Main>().Build = static scene =>
        {
            AppScene.Build(scene, StartUp.Mode.AwakeAfterStartup);
            // What comes unasked would cover the screen that is to be seen.
            App.Instance.Scenes.Conductor.Enabled = false;
        };
        SingleScreen.WaitUntil(() => App.Instance is { StartUp.IsStarted: true }, "The game behind the screen does not start.");
        // Features learn their first data beside the start, and the screen may show them.
        if (hasAnswers) SingleScreen.WaitUntil(() => !App.Instance.Api.IsBusy, "The features do not get their data.");
        Speak(Device.LocaleLong);
        SingleScreen.Opened += Begin;
    }

    /// <summary>The guest of the last time may have spoken another language.</summary>
    private static void Speak(string locale)
    {
        var texts = App.Instance.Localization;
        if (texts.LocaleLong == locale) return;
        Finish(LocalizationManager.ChangeLanguageAsync(locale));
        App.Instance.Data.User.LocaleLong = locale;
        Finish(texts.LoadAsync());
    }

    /// <summary>Runs frames until some work is done.</summary>
    public static void Finish(Task task)
    {
        SingleScreen.WaitUntil(() => task.IsCompleted, "The local backend does not answer.");
        task.GetAwaiter().GetResult();
    }

    /// <summary>Hands the sample's parameters to the screen's controller.</summary>
    private static void Begin(SceneLoad load)
    {
        if (load.Scene!.GetSceneController() is not { } controller) return;
        var parameters = new SceneParameter();
        foreach (var (name, text, type) in load.Parameters.Where(parameter => !SampleAnswers.IsAnswer(parameter.Name)))
        {
            if (name == KeepClosed) App.Instance.Scenes.BlockSceneForSeconds(text, 1_000_000);
            else parameters[name] = SampleValue.Read(SampleAnswers.SetTimes(text), type);
        }
        // As in the game, the content shows before the controller begins.
        if (controller.Loader is { ActiveSkinablesPreloaded: false } loader) loader.ActiveSkinablesLoaded += Start;
        else Start();

        void Start()
        {
            // What the backend says about a game the screen gets from a real start of it.
            if (parameters.GetValueOrDefault("session") is not Source.Data.Game game)
            {
                Initialize();
                return;
            }
            IsStartingGame = true;
            App.Instance.Data.Games.CreateGameSession(game.Id, session =>
            {
                parameters["session"] = session;
                Initialize();
                IsStartingGame = false;
            }, 0);
        }

        void Initialize()
        {
            controller.InitializeInternal(parameters);
            (controller as IBaseScene)?.Activate(null, parameters);
        }
    }
}
