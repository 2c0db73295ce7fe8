/*
 * Describes the signed-in player to the engagement service, all of it in the constructor. The
 * user, the config and the service are read from App.Instance and OutsideServices at that moment,
 * so the user's data must be loaded first. The object keeps nothing: a later change of level or
 * chips is not sent until another Braze is created.
 */
using System.Globalization;

namespace Source.Core.Frameworks.Braze;

/// <summary>Tells the customer-engagement service who plays, once for each start. Its campaigns choose players by these values.</summary>
public sealed class Braze
{
    /// <summary>
    /// Ends in the offset from UTC, such as +02:00. In a custom format ":" stands for the culture's
    /// own time separator, so the calls below pass the invariant culture to keep it a colon.
    /// </summary>
    private const string TimeFormat = "yyyy-MM-ddTHH:mm:sszzz";

    public Braze()
    {
        var (user, config, service) = (App.Instance.Data.User, App.Instance.Config, OutsideServices.Engagement);
        Log.Print("braze userid: " + user.Id);
        // Comes before the address and the attributes, so that they are told of this player.
        service.ChangeUser(user.Id);
        if (user.HasRealEmail) service.SetEmail(user.Email);
        service.SetAttribute("aid", user.Affiliate);
        service.SetAttribute("cbid", user.CoBrand);
        // A null or empty casino is sent as "pellora", so the attribute has a text in either case.
        service.SetAttribute("casino", user.Casino is { Length: > 0 } casino ? casino : "pellora");
        service.SetAttribute("last_active", UnixTime.ToWallClock(UnixTime.Now).ToString(TimeFormat, CultureInfo.InvariantCulture));
        service.SetAttribute("level", user.Level);
        // A float holds about seven digits, so large sums arrive rounded: 123456789 becomes
        // 123456792.
        service.SetAttribute("wallet_chips", (float)user.WalletChips);
        service.SetAttribute("payments", user.Payments);
        service.SetAttribute("paymentSum", user.PaymentsSum);
        service.SetAttribute("registered", user.Created.ToString(TimeFormat, CultureInfo.InvariantCulture));
        service.SetAttribute("newsletter", user.NewsletterOptIn);
        service.SetAttribute("locale", user.LocaleLong);
        service.SetAttribute("deeplinkscheme_android", config.DeeplinkSchemeAndroid);
        service.SetAttribute("deeplinkscheme_ios", config.DeeplinkSchemeIOS);
    }
}
