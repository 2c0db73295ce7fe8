using Source.Components.TopBar;

namespace Source.Features.EmailRegistration;

/// <summary>Hands over the chips for a new account once the application has begun anew with it.</summary>
public sealed class Feature() : BaseFeature<Feature>("emailregistration")
{
    private const string Popup = "emailregistration/scenes/AccountReady";

    /// <summary>Who wanted to sign up, and what he had. It outlives the reload.</summary>
    private static (string Player, long Chips)? _before;

    public static void RememberChips() => _before = (App.Instance.UserId, App.Instance.Data.User.WalletChips);

    protected override Task InitializeAsync()
    {
        var user = App.Instance.Data.User;
        // Whoever was refused, because he has an account already, logs in to that one next.
        if (_before is var (player, before) && user.Id == player && user.HasRealEmail && user.WalletChips > before)
        {
            App.Instance.Purse.HoldBackForPopup(Popup, Money.Chips, user.WalletChips - before);
            App.Instance.Scenes.Conductor.Suggest(Unasked.Win, Popup, new SceneParameter("chips", user.WalletChips - before));
        }
        _before = null;
        return Task.CompletedTask;
    }
}
