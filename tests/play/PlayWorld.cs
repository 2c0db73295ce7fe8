using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Features.JackpotBet;
using Source.Features.Play.Components;
using Source.Features.Play.Scenes;
using Tests.Core;

namespace Tests.Play;

/// <summary>A whole client with the real play scene, popups and backend; only the lobby is a plain one.</summary>
public sealed class PlayWorld : IDisposable
{
    private const string Lobby = """<scene><box name="root"><SceneLoader canvas="#root" /><Canvas /><TestLobby /><box name="transition"><BaseSceneTransition /></box></box></scene>""";

    private static readonly Lazy<Dictionary<string, string>> Layouts = new(ReadRepository);

    public PlayWorld(params ReadOnlySpan<Type> features)
    {
        Client = new ClientWorld(ReadLayouts()) { Mode = StartUp.Mode.AutoLoadLobby };
        Client.Features.AddRange(features);
        ClientWorld.Start();
        ClientWorld.RunUntilConnected();
    }

    public ClientWorld Client { get; }

    public static PlayScene Scene => (PlayScene)App.Instance.Scenes.PlayScene!;

    /// <summary>The page of the running game, if it is seen.</summary>
    public static PlaySceneWebView? View => Scene.SceneObject.Scene!.FindAll<PlaySceneWebView>(includeInactive: false).FirstOrDefault();

    public static WebPage Page => View!.PageBox!.SceneObject.GetComponent<WebView>()!.Page!;

    /// <summary>Plays as a tap in the lobby does, with the first bet that is offered, and waits until the game is seen.</summary>
    public static void Play(string slug)
    {
        App.Instance.Data.Games.Play(slug);
        ClientWorld.RunUntil(() =>
        {
            if (ClientWorld.FindScreen<BetSelectScene>() is { IsClosing: false } choice)
                choice.betSelectPrefab!.OnSelectBet(choice.betSelectPrefab.SessionData.SuggestedBetSizes![0]);
            return View != null && Scene.Game!.Slug == slug;
        }, 0.05);
    }

    public static string? Run(string script) => ClientWorld.Await(Page.RunScriptAsync(script));

    public void Dispose() => Client.Dispose();

    /// <summary>The screens as they are in the repository, without any pictures.</summary>
    public static Dictionary<string, string> ReadLayouts(bool withLobby = false)
    {
        var layouts = new Dictionary<string, string>(Layouts.Value);
        if (!withLobby) layouts["lobby/scenes/lobby"] = Lobby;
        return layouts;
    }

    private static Dictionary<string, string> ReadRepository()
    {
        var content = Repository.Content;
        return Directory.EnumerateFiles(content, "*.xml", SearchOption.AllDirectories)
            .Select(file => (Address: Path.GetRelativePath(content, file)[..^".xml".Length].Replace('\\', '/'), Xml: File.ReadAllText(file)))
            // The settings of the program itself a test makes as it needs them.
            .Where(file => file.Xml.Contains("</scene>") || file.Xml.Contains("</template>")
                || file.Xml.Contains("</settings>") && !file.Address.StartsWith("app/") && !file.Address.StartsWith("loading/"))
            .ToDictionary(file => file.Address, file => file.Xml);
    }
}

/// <summary>A lobby that only makes way.</summary>
public sealed class TestLobby : SceneController, ILobbyScene
{
    public Scene? Scene => SceneObject.Scene;
    public bool IsActive { get; private set; }
    public BaseSceneTransition? Transition { get; private set; }

    public override void Initialize(SceneParameter parameter) => Transition = SceneObject.GetComponentInChildren<BaseSceneTransition>(includeInactive: true);

    public void Activate(BaseSceneTransition? transition = null, SceneParameter? parameter = null)
    {
        IsActive = true;
        transition?.SceneObject.SetParent(SceneObject, keepWorldPlace: false);
    }

    public void Deactivate(Action? onComplete = null, Game? game = null)
    {
        IsActive = false;
        onComplete?.Invoke();
    }

    public void RebuildGameList() { }
    public void ScrollToCategory(string category) { }
}
