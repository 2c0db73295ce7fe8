using Backend.Core;
using Engine;
using Source.Components.GameIcons;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.Favorites.Scenes;
using Source.Features.Lobby.Scenes;
using Source.Network.Endpoints.Games;
using Tests.Core;
using Tests.Play;

namespace Tests.Lobby;

public class LockedGameTests
{
    private static T? Popup<T>() where T : SceneController => App.Instance.Scenes.SceneHandles.Select(handle => handle.Controller).OfType<T>().FirstOrDefault();

    private static GameIcon ShowIcon(GamesResponse.GameListGame game)
    {
        App.Instance.Data.Games.SetGames([game]);
        var icon = SceneFiles.Instantiate("lobby/game-icon", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]).GetComponent<GameIcon>()!;
        icon.Game = App.Instance.Data.Games.GetGame(game.Slug);
        icon.Visible = true;
        ClientWorld.RunUntil(() => icon.IsContentLoaded);
        return icon;
    }

    private static void Tap(GameIcon icon) => icon.OnPointerClick(new PointerEvent(0));

    [Theory]
    [InlineData(28, 0)]
    [InlineData(1, 3)]
    public void ALockedGameExplainsItselfUntilThePlayerHasComeFarEnough(int level, int status)
    {
        using var world = new PlayWorld(typeof(Source.Features.Loyalty.Feature), typeof(Source.Features.Favorites.Feature));
        var icon = ShowIcon(new() { Id = "owl", Slug = "owl", Title = "Owl", UnlockLevel = level, UnlockGroup = status });
        Tap(icon);
        ClientWorld.RunUntil(() => Popup<LockedGameScene>() is { IsActiveAndEnabled: true });
        if (Popup<LockedGameScene>() is SlotLevelLockedScene popup) Assert.Equal("28", popup.lockLevel!.Value);
        else Assert.Equal("profile/loyalty/ico_opal", ((SlotLoyaltyLockedScene)Popup<LockedGameScene>()!).loyaltyIcon!.Address);
        Popup<LockedGameScene>()!.CloseScene();
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
        Assert.Equal(0, world.Client.CountRequests("play"));

        App.Instance.Data.User.Level = level;
        Source.Features.Loyalty.Feature.Instance.Level = status;
        ClientWorld.RunFrame();
        Tap(icon);
        ClientWorld.RunUntil(() => world.Client.CountRequests("play") > 0);
    }

    [Fact]
    public void AGameThatIsHeldAsksWhetherThePlayerLikesIt()
    {
        using var world = new PlayWorld(typeof(Source.Features.Favorites.Feature));
        var icon = ShowIcon(new() { Id = "owl", Slug = "owl", Title = "Owl" });
        icon.OnPointerDown(new PointerEvent(0));
        ClientWorld.RunUntil(() => Popup<MakeFavoriteScene>() is { IsActiveAndEnabled: true });
        Assert.Equal("owl", Popup<MakeFavoriteScene>()!.gameIcon!.Game!.Slug);
    }

    [Fact]
    public void AGameThatCannotStartSaysSoAndTheNextTapWorks()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        var games = App.Instance.Data.Games;
        var loading = games.GetAllGamesOnStartUpAsync();
        ClientWorld.RunUntil(() => loading.IsCompleted);
        world.Backend.Faults.Add(new Fault("play") { Status = 503 });
        for (int taps = 1; taps <= 2; taps++)
        {
            games.Play("koi-garden");
            ClientWorld.RunUntil(() => ClientWorld.Scenes.Shown.Exists(shown => shown.Address == "common/scenes/Error"));
            ClientWorld.Scenes.ContinueAfterError();
            Assert.Equal(taps, world.CountRequests("play"));
        }
    }
}
