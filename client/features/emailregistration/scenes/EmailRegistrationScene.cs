using System.Text.RegularExpressions;
using Source.Components.Touch;
using Source.Features.EmailRegistration.Components;

namespace Source.Features.EmailRegistration.Scenes;

/// <summary>Turns a guest into a player with an e-mail address and a password, and pays him for it.</summary>
public partial class EmailRegistrationScene : SceneController
{
    /// <summary>Chips for everybody who signs up; some invitations add more.</summary>
    public const long BaseBonus = 1_000_000;

    /// <summary>The parameter for what an invitation adds.</summary>
    public const string ExtraChips = "ExtraChips";

    /// <summary>The parameter for players who came to get the newsletter.</summary>
    public const string Newsletter = "newsletter";

    /// <summary>What an address looks like, in lower case.</summary>
    public const string Pattern = $"^{Atom}(?:\\.{Atom})*@(?:{Label}\\.)+{Label}$";

    private const string Atom = "[a-z0-9!#$%&'*+/=?^_`{|}~-]+", Label = "[a-z0-9](?:[a-z0-9-]*[a-z0-9])?";

    public ErrorInputField inputUsername = null!, inputEmail = null!, inputPassword1 = null!, inputPassword2 = null!;

    /// <summary>Active when the player wants the newsletter.</summary>
    public SwapButton checkbox = null!;
    public SkinableText? bonusLabel;

    /// <summary>A blank that came along with a copied address is nobody's mistake.</summary>
    private string Email => inputEmail.Text.Trim();

    /// <summary>An invitation holds also for who signs up later, from wherever he comes.</summary>
    public static int ExtraFor(SceneParameter parameter) =>
        parameter.TryGetValueAs(ExtraChips, out int chips) ? chips : App.Instance.Data.CurrentHeartbeat?.Response?.SignUpExtra ?? 0;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueOrDefault(Newsletter) is true) checkbox.Active = true;
        if (bonusLabel != null) bonusLabel.Value = "+" + (BaseBonus + ExtraFor(parameter)).ToChipString();
        inputUsername.inputField.TakeFocus();
    }

    public void OnTapRegisterButton()
    {
        if (FindMistake() is var (field, slug)) field.ShowError("emailregister." + slug);
        else
        {
            Feature.RememberChips();
            App.Instance.Session.ConnectWithEmail(Email, inputUsername.Text, inputPassword1.Text, checkbox.Active, null);
        }
    }

    /// <summary>The first thing that the backend would refuse, and where it was written.</summary>
    private (ErrorInputField Field, string Slug)? FindMistake()
    {
        var (name, password) = (inputUsername.Text, inputPassword1.Text);
        if (name.Length == 0) return (inputUsername, "new_registration_error_username");
        if (name.Length <= 3) return (inputUsername, "alert_register_username_another");
        if (!Address().IsMatch(Email.ToLowerInvariant())) return (inputEmail, "new_registration_error_email");
        if (password.Length == 0) return (inputPassword1, "new_registration_error_password");
        if (App.Instance.Config.AppBundle == Config.BundleName.Tarnby && !IsStrong(password))
            return (inputPassword1, "new_registration_error_password_invalid");
        if (inputPassword2.Text.Length == 0) return (inputPassword2, "new_registration_error_password");
        if (inputPassword2.Text != password) return (inputPassword2, "new_registration_error_password_no_match");
        return null;
    }

    private static bool IsStrong(string password) =>
        password.Length >= 8 && password.Any(char.IsUpper) && password.Any(char.IsLower) && password.Any(char.IsDigit);

    [GeneratedRegex(Pattern, RegexOptions.CultureInvariant)]
    private static partial Regex Address();
}
