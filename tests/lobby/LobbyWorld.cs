using Engine;
using Source.Components.GameIcons;
using Source.Core;
using Source.Features.Lobby.Components;
using Source.Features.Lobby.Scenes;
using Tests.Core;
using Tests.Play;

namespace Tests.Lobby;

/// <summary>A whole client that stands in the real lobby, with 60 games and no pictures.</summary>
public sealed class LobbyWorld : IDisposable
{
    public LobbyWorld(params Type[] features)
    {
        Client = new ClientWorld(PlayWorld.ReadLayouts(withLobby: true)) { Mode = StartUp.Mode.AutoLoadLobby };
        // It locks some of the games.
        Client.Features.AddRange(features.Union([typeof(Source.Features.Loyalty.Feature)]));
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        ClientWorld.RunUntil(() => Icons.Count > 0 && Icons.TrueForAll(icon => icon.IsContentLoaded));
    }

    public ClientWorld Client { get; }

    public static LobbyScene Scene => (LobbyScene)App.Instance.Scenes.LobbyScene!;
    public static GameList List => Scene.GameList;
    public static LobbyScrollRect View => List.scrollRect!;

    /// <summary>The icons that are in view or near it.</summary>
    public static List<GameIcon> Icons => List.SceneObject.GetComponentsInChildren<GameIcon>();

    /// <summary>Games of a row as they are seen from left to right.</summary>
    public static List<string> ShownIn(string category) =>
        [.. Icons.Where(icon => icon.Category!.Name == category).OrderBy(icon => LeftOf(icon.Box)).Select(icon => icon.Game!.Slug)];

    public static GameIcon Find(string slug, string category) => Icons.First(icon => icon.Game!.Slug == slug && icon.Category!.Name == category);

    public static float LeftOf(Box box) => ScriptedInput.PlaceOf(box).X;

    /// <summary>The backend has other rows from now on.</summary>
    public static void SetRows(params (string Name, string[] Games)[] rows)
    {
        App.Instance.Data.ContentControl.SetClusters(rows.ToDictionary(row => row.Name, row => row.Games.ToList()));
        Scene.RebuildGameList();
        Rest();
    }

    /// <summary>Lets everything come to rest.</summary>
    public static void Rest()
    {
        for (int i = 0; i < 90; i++) ClientWorld.RunFrame(1 / 30.0);
    }

    public void Dispose() => Client.Dispose();
}
