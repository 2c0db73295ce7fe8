using Engine;
using Newtonsoft.Json;
using Source.Core;
using Source.Core.Localization;
using Source.Core.Notifications;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Features.Clubs.Scenes;
using Source.Features.Highroller.Scenes;
using Source.Features.NativeOffers.Network.Responses;
using Source.Features.OrvantaLeague.Network;
using Source.Features.PaymentBox.Network;
using Source.Features.TrophyShop.Network.Response;
using Source.Network.Endpoints.Heartbeat;
using Source.Network.Endpoints.Purchase.Response;

namespace Desktop;

/// <summary>The game behind a screen that is shown alone: a guest signed in to the local backend, with his texts, games and money.</summary>
internal static class SampleGame
{
    /// <summary>The screen gets its parameters later.</summary>
    public static bool IsStartingGame { get; private set; }

    public static void Start(Uri backend)
    {
        Game.UseServer(backend);
        new SceneObject("Main").AddComponent<Main>().Build = static scene =>
        {
            AppScene.Build(scene, StartUp.Mode.AwakeAfterStartup);
            // What comes unasked would cover the screen that is to be seen.
            App.Instance.Scenes.Conductor.Enabled = false;
            App.Instance.Scenes.BlockSceneForSeconds(Source.Features.Clubs.Feature.PopupScene, 1_000_000);
        };
        SingleScreen.WaitUntil(() => App.Instance is { StartUp.IsStarted: true }, "The game behind the screen does not start.");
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
        foreach (var (name, text) in load.Parameters.Where(parameter => !SampleAnswers.IsAnswer(parameter.Name))) parameters[name] = Read(name, SampleAnswers.SetTimes(text));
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

    /// <summary>
    /// Files know only texts; screens also get numbers (5, or 5L for a long), true and false, games by their slugs, banners by their
    /// templates, game sessions by their games, views by their names, and wheels, rewards, happy hours, purchases, goods and offers as the backend writes them.
    /// </summary>
    private static object Read(string name, string text) =>
        name == "rewards" ? JsonConvert.DeserializeObject<List<SerializedReward>>(text)!.ConvertAll(reward => reward.ToReward())
        : name == "reward" && text.StartsWith('{') ? JsonConvert.DeserializeObject<SerializedReward>(text)!.ToReward()
        : name == "view" && Enum.TryParse<LobbyView>(text, ignoreCase: true, out var view) ? view
        : name == "multiplier" ? JsonConvert.DeserializeObject<HeartbeatResponse.Multiplier>(text)!
        : name == "purchaseResponse" ? JsonConvert.DeserializeObject<ClosePurchaseResponse>(text)!
        : name == "data" && text.Contains("\"step\"") ? JsonConvert.DeserializeObject<Source.Features.Bailout.DataResponse>(text)!
        : name == "items" && text.StartsWith('[') ? JsonConvert.DeserializeObject<List<Source.Events.DinoDigger.Network.Responses.ShopData>>(text)!
        : name == "items" ? JsonConvert.DeserializeObject<GetItemsResponse>(text)!
        : name == "box" ? JsonConvert.DeserializeObject<BoxData>(text)!
        : name == "data" && text.StartsWith('{') ? JsonConvert.DeserializeObject<NativeOfferResponse>(text)!
        : name == "JackpotWheelData" ? JsonConvert.DeserializeObject<JackpotWheelResponseData>(text)!
        : name == "roundReward" ? JsonConvert.DeserializeObject<RoundReward>(text)!
        : name == "popupData" ? text == "question" ? PopupLayouts.ShowPurchase(PopupLayouts.NoAction, PopupLayouts.NoAction, static _ => { }) : PopupLayouts.NotificationRequestPending()
        : name == "clubRank" ? JsonConvert.DeserializeObject<Source.Features.Clubs.ClubRank>(text)!
        : name == "notification" ? new NotificationBase { PrefabAddress = text, DisplayTime = 60 }
        : text == "a choice of languages" ? (Action<System.Globalization.CultureInfo>)(_ => { })
        : int.TryParse(text, out int number) ? number
        : text.EndsWith('L') && long.TryParse(text[..^1], out long large) ? large
        : bool.TryParse(text, out bool isTrue) ? isTrue
        : App.Instance.Data.Games.GetGame(text) is { IsValid: true } game ? game : text;
}
