namespace Source.Features.Login;

/// <summary>Stands in for the window of a sign-on service: the player chooses one of the accounts there, or closes it.</summary>
public class AccountsScene : SceneController
{
    public LocalizedText? question;

    private Action<string>? _choose;

    public override void Initialize(SceneParameter parameter)
    {
        _choose = parameter.GetValueAs<Action<string>>("choose");
        var service = parameter.GetValueAs<string>("service") ?? "";
        question?.AddReplacement("service", service.Length > 0 ? char.ToUpperInvariant(service[0]) + service[1..] : "");
    }

    /// <summary>The second click of two quick ones on a service must not choose somebody's account.</summary>
    protected override void OnStart() => LetPlayerSee();

    public void Choose(string name)
    {
        _choose?.Invoke(name);
        CloseScene();
    }
}
