/*
 * Shows a player without chips the ways to get more. Initialize sets the account and shop entries
 * once, then keeps repeating Show, so that the gift's countdown stays current. Celebrate refreshes
 * the view, starts the chips and closes the scene, while the two ways to another screen both go
 * through Leave.
 */
using Source.Network.Endpoints.Bonuses;

namespace Source.Features.OutOfChips.Scenes;

/// <summary>Offers what there is: the daily gift, chips for making an account, and the shop.</summary>
public sealed class OutOfChipsScene : SceneController
{
    private const string SignUp = "singlesignonlayer/SSOLayer";

    public SceneObject? account, shop, collect, wait;
    public SkinableText? giftAmount, timeLeft;
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter)
    {
        account?.SetActive(!App.Instance.Data.User.HasAccount);
        shop?.SetActive(App.Instance.Scenes.Helper.HasShop);
        this.DelayAction(Show, 1, loops: -1, instant: true);
    }

    private void Show()
    {
        var gift = App.Instance.Data.User.DailyShopBonus;
        // A wait of exactly zero already counts as due, so just one of collect and wait is
        // visible.
        bool isDue = gift.NextBookIn <= TimeSpan.Zero;
        collect?.SetActive(isDue);
        wait?.SetActive(!isDue);
        giftAmount?.Value = ((long)gift.Amount).ToChipString();
        timeLeft?.Value = gift.NextBookIn.Formatted(true, true);
    }

    /// <summary>
    /// No answer, or a bonus that booked 0, gives false.
    /// </summary>
    public async Task<bool> Collect() => await new BonusesTriggerDailyShopBonusRequest().RequestAsync() is { Bonus.Booked: > 0 };

    public void Celebrate()
    {
        Show();
        // The scene closes one second after the stream's time; without a stream the sum is null
        // and the delay becomes 0.
        chips?.MakeItRain();
        // There is something to play with again.
        this.DelayAction(CloseScene, chips?.time + 1 ?? 0);
    }

    public void MakeAccount() => Leave(() => App.Instance.Scenes.ShowOverlayScene(SignUp));

    public void GoToShop() => Leave(() => App.Instance.Scenes.Helper.ShowShop("chips"));

    private void Leave(Action next)
    {
        CloseScene();
        next();
    }
}
