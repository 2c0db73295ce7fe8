using Backend.Core;

namespace Backend.Features;

/// <summary>What players change about their own account, and what others see of them.</summary>
public sealed class Account : IFeature
{
    private const int DaysToReconsider = 7;

    private FeatureHost _host = null!;
    private string _avatars = "";

    private TimeSpan TimeToReconsider => DaysToReconsider * _host.Day;

    public void Register(FeatureHost host)
    {
        _host = host;
        _avatars = Path.Combine(host.Options.DataFolder, "avatars");
        host.Serve("/avatars", _avatars);
        host.WritingSettings += settings => settings["user-delete-time"] = (int)TimeToReconsider.TotalSeconds;
        host.Players.Deleting += player => RemovePicture(player.Avatar);
        host.Every(TimeSpan.FromSeconds(10), () => host.Players.DueForDeletion().ForEach(host.Players.Delete));

        host.Answer("user/setLocale", SetLocale);
        host.Answer("user/uploadAvatar", UploadAvatar, isUpload: true);
        host.Answer("user/setNewsletter", call => Change(call, player => player.Newsletter = call.Text("newsletter") == "1"));
        host.Answer("user/deleteAccount", call => Change(call, player => player.PurgeAt ??= host.Now + TimeToReconsider));
        host.Answer("user/cancelDeleteAccount", call => Change(call, player => player.PurgeAt = null));
        host.Answer("users/avatar-data/get", call => Others(call, call.Texts("userIds")));
        host.Answer("competitions2/getAvatarData", call => Others(call, call.RequiredText("userIds").Split(' ')));
    }

    private object Change(Call call, Action<Player> change)
    {
        change(call.Player);
        return new { user = _host.Feature<Heartbeat>().User(call.Player, call) };
    }

    private static object? SetLocale(Call call)
    {
        var locale = call.RequiredText("locale");
        if (!Init.IsLocale(locale)) throw new Refusal(Refusal.BadRequest, "A locale looks like \"de_DE\".");
        call.Player.Locale = locale;
        return null;
    }

    private object UploadAvatar(Call call)
    {
        var sent = call.RequiredText("imageBase64");
        return new LongWork(() =>
        {
            var portrait = Portrait.Make(sent);
            return again =>
            {
                // A new name for each picture, since clients keep what they have loaded.
                var old = again.Player.Avatar;
                again.Player.Avatar = $"avatars/{Tokens.Random(12)}.jpg";
                File.WriteAllBytes(Path.Combine(_host.Options.DataFolder, again.Player.Avatar), portrait);
                RemovePicture(old);
                return new { userAvatars = new { upload = new { big = again.Link(again.Player.Avatar) } } };
            };
        });
    }

    private void RemovePicture(string avatar)
    {
        if (avatar != "") File.Delete(Path.Combine(_host.Options.DataFolder, avatar));
    }

    /// <summary>What a player wears. Whoever keeps wardrobes sets this.</summary>
    public Func<Player, IEnumerable<Cosmetic>> Worn { get; set; } = static _ => [];

    /// <summary>The league's division of a player or companion, by his id; 0 for none. The league sets this.</summary>
    public Func<string, int> Division { get; set; } = static _ => 0;

    private object Others(Call call, IEnumerable<string> ids) =>
        new
        {
            avatarData = ids.Distinct().Take(200).Select(id => (Id: id, Portrait: Portray(call, id)))
                .Where(found => found.Portrait != null).ToDictionary(found => found.Id, found => found.Portrait),
        };

    /// <summary>Real and invented players look the same to others; none for who is gone.</summary>
    public object? Portray(Call call, string id) => Look(id) is not { } look ? null : new
    {
        _id = look.Id,
        look.Name,
        status = "",
        avatarUrl = call.Link(look.Picture),
        avatarSize = "big",
        look.Cosmetics,
        look.Level,
        league = new { division = Division(look.Id) },
    };

    private Appearance? Look(string id) =>
        _host.Company.Find(id) is { } companion ? new(companion.Id, companion.Name, companion.Picture, companion.Cosmetics, companion.Level)
        : _host.Players.Find(id) is { } player && player.Status != PlayerStatus.Deleted ? new(player.Id, player.Name, player.Avatar, Worn(player), player.Level)
        : null;

    private sealed record Appearance(string Id, string Name, string Picture, IEnumerable<Cosmetic> Cosmetics, int Level);
}
