/*
 * Covers the search for games in the lobby, from the matching of a single name to the icons on the
 * screen. Open starts a client and shows the search, Tap and ScriptedInput write into it, and
 * Shown reads the icons back in reading order to be compared with the client's list of games.
 * Screen looks up the open scene at each use, so the helpers work only after Open. As icons move
 * and the list follows the text with a delay, frames must run between input and check.
 */
using Engine;
using Source.Components.GameIcons;
using Source.Core;
using Source.Data;
using Source.Features.LobbyGameSearch;
using Source.Network.Endpoints.Games;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class LobbyGameSearchTests
{
    /// <summary>
    /// The cases differ from a plain substring search: SK is found in Dusk Seven but not in Dusk,
    /// and USK in neither word. Surplus blanks in a name do no harm, a query that starts with a
    /// blank finds nothing, and é is found with or without its accent.
    /// </summary>
    [Theory]
    [InlineData("Dusk Seven", "SK", true)]
    [InlineData("Dusk Seven", "USK", false)]
    [InlineData("Dusk Seven", "DU", true)]
    [InlineData("Dusk", "SK", false)]
    [InlineData("  Two  blanks", "B", true)]
    [InlineData("Dusk Seven", " S", false)]
    [InlineData("", "A", false)]
    [InlineData("Orbit Café", "CAFE", true)]
    [InlineData("Orbit Café", "CAFÉ", true)]
    public void AQueryFindsNamesByTheirWords(string name, string query, bool isFound)
    {
        // Only the title varies; the other fields are filled because a game needs them.
        var game = new Game(new GamesResponse.GameListGame { Slug = "a", Title = name, Publisher = "x", Categories = [] });
        Assert.Equal(isFound, new GameInfo(game, null, null).Contains(query));
    }

    private static LobbyGameSearchScene Screen => ClientWorld.FindScreen<LobbyGameSearchScene>()!;

    /// <summary>Names in the order in which the player reads them.</summary>
    private static List<string> Shown => [.. Screen.gameList2!.content!.SceneObject.GetComponentsInChildren<RectGameIcon>()
        .OrderByDescending(icon => MathF.Round(icon.Box.AnchoredPosition.Y)).ThenBy(icon => icon.Box.AnchoredPosition.X).Select(icon => icon.Game!.Name)];

    /// <summary>
    /// By default 40 frames of 0.05, two seconds, enough for icons to reach their places before
    /// they are read.
    /// </summary>
    private static void Rest(int frames = 40)
    {
        for (int i = 0; i < frames; i++) ClientWorld.RunFrame(0.05);
    }

    /// <summary>
    /// The caller owns the returned world and has to dispose of it.
    /// </summary>
    private static PlayWorld Open()
    {
        var world = new PlayWorld();
        App.Instance.Scenes.ShowOverlayScene("lobbygamesearch/LobbyGameSearch");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<LobbyGameSearchScene>() != null);
        Rest();
        return world;
    }

    /// <summary>
    /// Looks on whichever pad is visible, so a digit cannot be tapped while the letters are
    /// showing.
    /// </summary>
    private static void Tap(string key)
    {
        var keyboard = Screen.keyboard!;
        ScriptedInput.Click((keyboard.charPads!.Visibility ? keyboard.charPads : keyboard.numPads!).Find(key)!.Box);
        ClientWorld.RunFrame();
    }

    [Fact]
    public void BothKeyboardsWriteIntoOneLineAndTheGamesFollow()
    {
        using var world = Open();
        // The expected order is that of the client's language, not of the character codes, and
        // Flash games are left out.
        var all = App.Instance.Data.Games.Games.Where(game => !game.IsFlash).Select(game => game.Name)
            .Order(StringComparer.Create(App.Instance.Localization.CultureInfo, false)).ToList();
        Assert.Equal(all.Take(15), Shown);

        // One letter from the screen's keyboard and one from the real one have to end up in the
        // same line, as MO in capitals.
        Tap("M");
        ScriptedInput.Type("o");
        ClientWorld.RunFrame();
        ClientWorld.RunFrame();
        Assert.Equal(all.Where(name => name.Contains("Mo", StringComparison.Ordinal)), Shown);
        Assert.Equal("MO", Screen.keyboard!.output!.Value);

        ScriptedInput.Type("xyz");
        ClientWorld.RunFrame();
        ClientWorld.RunFrame();
        Assert.Equal((0, true), (Shown.Count, Screen.gameList2!.noResultMsg!.ActiveSelf));

        // Five characters were written. The sixth press meets an empty line and must change
        // nothing.
        for (int i = 0; i < 6; i++) ScriptedInput.Press(Key.Backspace);
        ClientWorld.RunFrame();
        ClientWorld.RunFrame();
        Assert.Equal(all.Take(15), Shown);
        Assert.True(Screen.keyboard.tapToSearchMsg!.ActiveSelf);

        // The house's own order lasts until the next letter.
        ScriptedInput.Click(Screen.keyboard.charPads!.recommendedBtn!.Box);
        Rest();
        // Here the order comes from the cluster's own list instead of the alphabet.
        var recommended = App.Instance.Data.ContentControl.GetGameSlugsFromCluster("all")!;
        Assert.Equal(recommended.Take(15).Select(slug => App.Instance.Data.Games.GetGame(slug)!.Name), Shown);
    }

    /// <summary>
    /// Icons are reused while scrolling: fewer than 40 may exist at any position, yet every game
    /// has to turn up in one of them.
    /// </summary>
    [Fact]
    public void EveryGameIsReachedByScrollingAndFewIconsAreMade()
    {
        using var world = Open();
        var view = Screen.gameList2!.scrollView!;
        var seen = new HashSet<string>();
        // Goes from the top, 1, to the bottom, 0. Repeated subtraction of 0.05 is inexact, so the
        // limit lies slightly below 0 and the position is clamped.
        for (float at = 1; at > -0.01f; at -= 0.05f)
        {
            view.NormalizedPosition = new(0, Math.Max(0, at));
            Rest(2);
            Assert.True(Shown.Count < 40);
            seen.UnionWith(Shown);
        }
        Assert.Equal(App.Instance.Data.Games.Games.Count(game => !game.IsFlash), seen.Count);

        // A shorter list begins at its top, and nothing stays on its way.
        ScriptedInput.Type("m");
        // The list was left at its bottom, so a position of 1 now proves that the new result moved
        // it to the top.
        Rest();
        Assert.Equal(1, view.NormalizedPosition.Y);
        Assert.All(Screen.gameList2.content!.SceneObject.GetComponentsInChildren<RectIconAnimation>(), icon =>
            Assert.Equal((default, System.Numerics.Vector3.One, 1f),
                (icon.animated!.AnchoredPosition, icon.animated.LocalScale, icon.animated.SceneObject.GetComponent<CanvasGroup>()!.Alpha)));
    }

    [Fact]
    public void AJackpotThatNobodyCanWinNowLeavesItsPlaceToTheDrawersPull()
    {
        using var world = Open();
        // With exactly one jackpot, the first overlay of the icon must belong to the type that is
        // switched below.
        var game = App.Instance.Data.Games.Games.First(game => !game.IsFlash && game.Jackpots.Count == 1);
        var jackpot = game.Jackpots[0];
        ScriptedInput.Type(game.Name);
        RectGameIcon? icon = null;
        ClientWorld.RunUntil(() =>
            (icon = Screen.gameList2!.content!.SceneObject.GetComponentsInChildren<RectGameIcon>().Find(icon => icon.Game == game)) is { IsContentLoaded: true });
        // Inactive objects are included because the plate may be hidden at this moment.
        var plate = icon!.SceneObject.GetComponentsInChildren<JackpotOverlay>(includeInactive: true)[0].SceneObject;
        // Begins with the opposite of the present state and then returns to it, so both changes
        // are seen whichever state the game starts in.
        foreach (bool isActive in new[] { !jackpot.Active, jackpot.Active })
        {
            App.Instance.Data.Games.SetJackpotsActive(jackpot.Type, isActive);
            Assert.Equal((isActive, isActive, !isActive), (plate.ActiveSelf, icon.jackpotHeader!.SceneObject.ActiveSelf, icon.pull!.ActiveSelf));
        }
    }
}
