using Source.Components.TopBar;

namespace Source.Features.EmailRegistration;

/// <summary>Hands over the chips for a new account once the application has begun anew with it.</summary>
public sealed class Feature() : BaseFeature<Feature>("emailregistration")
{
    private const string Popup = "emailregistration/scenes/AccountReady";

    /// <summary>What the player had when he signed up. It outlives the reload.</summary>
    private static long? _chipsBefore;

    public static void RememberChips() => _chipsBefore = App.Instance.Data.User.WalletChips;

    protected override Task InitializeAsync()
    {
        var user = App.Instance.Data.User;
        if (_chipsBefore is { } before && user.HasRealEmail && user.WalletChips > before)
        {
            App.Instance.Purse.HoldBackForPopup(Popup, Money.Chips, user.WalletChips - before);
            App.Instance.Scenes.Conductor.Suggest(Unasked.Win, Popup, new SceneParameter("chips", user.WalletChips - before));
        }
        _chipsBefore = null;
        return Task.CompletedTask;
    }
}
