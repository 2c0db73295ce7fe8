using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Sign-on through Facebook, Google and Apple. The backend plays their part as well: it vouches for who sits at a device,
/// and later accepts only the tokens that it gave out itself.
/// </summary>
public sealed class SignOn : IFeature
{
    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.AnswerAnyone("identity/token", Vouch);
        host.AnswerAnyone("facebookLogin", call =>
        {
            LogIn.RequireAge(call);
            return LogInOrJoin(call, SignOnService.Facebook, call.Text("accessToken"), Refusal.FacebookRefused);
        });
        host.AnswerAnyone("facebookConnect", Connect);
        host.AnswerAnyone("sso/google", call => LogInOrJoin(call, SignOnService.Google, call.Text("idToken"), Refusal.SignOnRefused));
        host.AnswerAnyone("sso/apple", call => LogInOrJoin(call, SignOnService.Apple, call.Text("idToken"), Refusal.SignOnRefused));
    }

    /// <summary>
    /// Gives a token for the person at this device. Who needs several people names their "account"; nobody can name
    /// somebody at another device.
    /// </summary>
    private object Vouch(Call call)
    {
        if (!Enum.TryParse<SignOnService>(call.RequiredText("service"), ignoreCase: true, out var service) || !Enum.IsDefined(service))
            throw new Refusal(Refusal.BadRequest, "There is no such service.");
        var person = $"{service}/{call.RequiredText("deviceId")}/{call.Text("account")}";
        var userId = Tokens.Digest(person)[..24];
        return new { token = _host.Tokens.Issue(TokenKind.Identity, null, TimeSpan.FromDays(30), $"{service}/{userId}"), userId };
    }

    private object Connect(Call call)
    {
        LogIn.RequireAge(call);
        // Clients take the usual code for lost sessions as "taken by another player" here, and would leave for that account.
        var player = call.PlayerOrNone ?? throw new Refusal(Refusal.NotAllowed, "Please start the game again first.");
        var userId = Check(SignOnService.Facebook, call.Text("accessToken"), Refusal.FacebookRefused);
        var owner = _host.Players.FindByIdentity(SignOnService.Facebook, userId);
        if (owner != null && owner != player) throw new Refusal(Refusal.LinkedElsewhere, "This Facebook account belongs to another player.");
        // With the code for "taken" the client would leave for that account, and there is none yet.
        if (player.Facebook != null && player.Facebook != userId) throw new Refusal(Refusal.NotAllowed, "You are connected with another Facebook account.");
        Link(player, SignOnService.Facebook, userId);
        return _host.Feature<LogIn>().Open(player);
    }

    /// <summary>
    /// A known person gets his account. A new one takes over the guest who is playing; a registered player's account is
    /// never handed over, so there he starts a new one.
    /// </summary>
    private object LogInOrJoin(Call call, SignOnService service, string? token, int refusalCode)
    {
        var userId = Check(service, token, refusalCode);
        var player = _host.Players.FindByIdentity(service, userId);
        if (player == null)
        {
            player = call.PlayerOrNone is { IsGuest: true } guest ? guest : _host.Players.Create(_host.Feature<Init>().LocaleOf(call));
            Link(player, service, userId);
        }
        return _host.Feature<LogIn>().Open(player);
    }

    private string Check(SignOnService service, string? token, int refusalCode) =>
        _host.Tokens.Find(TokenKind.Identity, token)?.Note.Split('/') is [var name, var userId] && name == service.ToString()
            ? userId
            : throw new Refusal(refusalCode, $"{service} does not know this token.");

    private void Link(Player player, SignOnService service, string userId)
    {
        player.Link(service, userId);
        _host.Feature<LogIn>().LeaveDevice(player);
    }
}
