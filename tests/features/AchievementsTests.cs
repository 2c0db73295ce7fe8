/*
 * Plays the achievements feature through its screens against a test server. Each test makes a
 * PlayerWorld, places bets to gain progress, opens the scene and acts through cards, categories
 * and filters. Data arrives only after a while, so RunUntil or Wait stands before each check that
 * depends on an answer. Balances are read on the server's side through world.Let.
 */
using Backend.Core;
using Backend.Features;
using Engine;
using Outdated.BookedRewards;
using Source.Components.Scenes;
using Source.Core;
using Source.Features.Achievements.Components;
using Source.Features.Achievements.Scenes;
using Source.Features.Achievements.Views;
using Tests.Core;
using static Source.Features.Achievements.AchievementsDataController;
using static Tests.Features.PlayerWorld;
using Feature = Source.Features.Achievements.Feature;

namespace Tests.Features;

public class AchievementsTests
{
    private static AchievementCard[] Cards(Component view) => [.. view.SceneObject.GetComponentsInChildren<AchievementCard>()];

    /// <summary>
    /// Null while the card has not come yet or has no data, which lets RunUntil poll with it.
    /// </summary>
    private static AchievementCard? Card(Component view, string slug) => Array.Find(Cards(view), card => card.AchievementData?.AchievementSlug == slug);

    private static AchievementScene Open()
    {
        App.Instance.Scenes.ShowOverlayScene("achievements/scenes/achievements");
        return Wait<AchievementScene>();
    }

    /// <summary>
    /// Looks in the scene of the given object only, and throws if the view is not there.
    /// </summary>
    private static T View<T>(AchievementScene scene) where T : class => scene.SceneObject.Scene!.FindAll<T>().First();

    [Fact]
    public void AGoalReachedInAGameShowsAtOnceAndPaysOnce()
    {
        using var world = new PlayerWorld(1, typeof(Feature), typeof(Source.Features.TrophyShop.Feature), typeof(Source.Features.Loyalty.Feature));
        // One bet short of the goal of 50, so that the next one reaches it.
        for (int i = 0; i < 49; i++) world.Bet(100);
        var scene = Open();
        RunUntil(() => Cards(View<MainView>(scene)).Length == 10);
        Feature.Instance.FireSwitchCategoryBySlug("general");
        var view = View<GeneralView>(scene);
        RunUntil(() => Card(view, "rounds") != null);
        Assert.Equal((49, 50), (Card(view, "rounds")!.AchievementData!.Progress, Card(view, "rounds")!.AchievementData!.Goal));
        // Closed before the last bet, so the notification has to arrive without the scene.
        scene.CloseScene();
        WaitForEnd<AchievementScene>();

        world.Bet(100);
        world.Advance(0.1);
        RunUntil(() => Feature.Instance.HasNotification);
        scene = Open();
        Feature.Instance.FireSwitchCategoryBySlug("general");
        // The view has to be fetched again, since the former one went with its scene.
        view = View<GeneralView>(scene);
        RunUntil(() => Card(view, "rounds") != null);
        var card = Card(view, "rounds")!;
        Assert.True(card.AchievementData!.HasOpenRewards);

        // The first tap gets lost and says so, and two quick ones pay once.
        world.Faults.Add(new Fault("achievements/user/rewards/collect") { Times = 1, Status = 503 });
        card.OnClickDetailButton();
        // The error scene must be gone before the next tap, and the reward must still be open for
        // it.
        Wait<ErrorScene>().CloseScene();
        WaitForEnd<ErrorScene>();
        card.OnClickDetailButton();
        // Comes before the first tap can have been answered, so a second payment would show as 10
        // trophies instead of 5.
        card.OnClickDetailButton();
        Wait<BookedRewardsScene>();
        world.Let((host, player) => Assert.Equal(5, host.Goods.Balance(player, Goods.Trophies)));
        Assert.False(card.AchievementData!.HasOpenRewards);
        // Asks past the card, which offers nothing any more, so this time it is the server that
        // must not pay again.
        Feature.Instance.DataController!.RequestUserRewardsCollect("rounds", "");
        // The balance means something only after the call has been answered.
        RunUntil(() => !App.Instance.Api.IsBusy);
        world.Let((host, player) => Assert.Equal(5, host.Goods.Balance(player, Goods.Trophies)));
        Assert.Empty(world.Client.Failures);
    }

    [Fact]
    public void ACategoryCallsOnlyWhileSomethingWaitsInIt()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        for (int i = 0; i < 50; i++) world.Bet(100);
        var view = View<MainView>(Open());
        // Searched anew at each call, so it stays right if the list builds its items again. Single
        // also fails if the category is listed twice.
        CategoryItem General() => view.SceneObject.GetComponentsInChildren<CategoryItem>().Single(item => item.Category!.CategorySlug == "general");
        // Waits for both the card and the mark, or the taps below could come before there is
        // anything to collect.
        RunUntil(() => Card(view, "rounds") is { AchievementData.HasOpenRewards: true } && General().news!.ActiveSelf);
        // Taps every card, since the mark goes only when nothing is left to collect in the
        // category.
        foreach (var card in Cards(view)) card.OnClickDetailButton();
        RunUntil(() => !General().news!.ActiveSelf);
    }

    [Fact]
    public void GamesComePageByPageAndTheirGoalsAreFilteredAndSorted()
    {
        using var world = new PlayerWorld(1, typeof(Feature), typeof(Source.Features.Loyalty.Feature));
        for (int i = 0; i < 20; i++) world.Bet(100);
        var scene = Open();
        var view = View<GamesView>(scene);
        Feature.Instance.FireSwitchCategoryBySlug("game-koi-garden");
        RunUntil(() => Cards(view).Length == 7);
        Feature.Instance.FireSwitchCategoryBySlug("games");
        var games = view.slotCategoryListView!;
        RunUntil(() => games.ItemCount >= 12);
        RunUntil(() =>
        {
            // Set again on each pass, because the list grows with every page and has to be
            // scrolled to its end once more for the next.
            games.scrollRect!.NormalizedPosition = default;
            return games.ItemCount >= 60;
        });
        // The loop also ends above 60, so this catches a page that was added twice.
        Assert.Equal(60, games.ItemCount);

        // The game that was played comes first, with one goal reached by the 20 bets.
        var played = Feature.Instance.DataController!.GetCategory("games")![0];
        Assert.Equal(1, played.UserAchievementAmount);
        games.OnPressCategoryItem(played);
        RunUntil(() => Cards(view).Length == 7);

        // A filter changes the cards only after UpdateListAction. Of the seven goals, only the
        // reached one has a reward to collect.
        Feature.Instance.DataController.SetFilter(UiFilterTypes.AvailableRewards, true);
        Feature.Instance.UpdateListAction();
        RunUntil(() => Cards(view).Length == 1);
        Assert.Equal("game-rounds", Cards(view)[0].AchievementData!.AchievementSlug);
        Feature.Instance.DataController.SetFilter(UiFilterTypes.NotStarted, true);
        Feature.Instance.DataController.SetSortTyp(UiSortTypes.Alphabet);
        Feature.Instance.UpdateListAction();
        // One card is still there from the former filter, so more than one shows that the new list
        // has come.
        RunUntil(() => Cards(view).Length > 1);
        var names = Cards(view).Select(card => card.descText!.TextField!.Value).ToArray();
        // Sorted by the same rule the list should follow: the current culture, ignoring case.
        Assert.Equal(names.Order(StringComparer.CurrentCultureIgnoreCase), names);

        Feature.Instance.FireUiActionEvent(Feature.UiActionTypes.BackButton);
        // Back leads from the goals of one game to the list of games, not out of the scene.
        Assert.True(games.SceneObject.ActiveInHierarchy);
        Assert.Empty(world.Client.Failures);
    }
}
