namespace Source.Features.Login;

/// <summary>Signs in through another service. It hides while the backend has that service switched off.</summary>
public abstract class SSO_Button : DefaultButton
{
    /// <summary>The service knows the player, but the backend did not let him in.</summary>
    public event Action<RequestError>? SignInFailed;

    protected static Session Session => App.Instance.Session;
    protected abstract bool IsSwitchedOn { get; }

    protected void OnSignInFailed(RequestError error) => SignInFailed?.Invoke(error);

    protected override void OnEnable()
    {
        if (!IsSwitchedOn) SceneObject.SetActive(false);
    }
}

public sealed class SSO_Facebook : SSO_Button
{
    protected override bool IsSwitchedOn => Feature.Instance.SSO_FacebookEnabled;
    protected override void ActualClick() => Session.SwitchUserWithFacebook(OnSignInFailed);
}

public sealed class SSO_Google : SSO_Button
{
    protected override bool IsSwitchedOn => Feature.Instance.SSO_GoogleEnabled;
    protected override void ActualClick() => Session.SwitchUserWithGoogle(OnSignInFailed);
}

/// <summary>Apple offers no sign-in to Android.</summary>
public sealed class SSO_Apple : SSO_Button
{
    protected override bool IsSwitchedOn => !Device.RunningOnAndroid && Feature.Instance.SSO_AppleEnabled;
    protected override void ActualClick() => Session.SwitchUserWithApple(OnSignInFailed);
}
