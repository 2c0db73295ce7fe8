using Source.Core.Network;

namespace Source.Features.WebLayer;

/// <summary>Shows a web page, such as an offer, in the middle of the game. The page may close it by the message "close".</summary>
public class WebLayerScene : SceneController
{
    private const string Close = "close";
    private const int LongestNote = 200;

    public WebLayerWebView? webView;
    public SceneObject? loader;

    /// <summary>Says that there is no page to see.</summary>
    public SceneObject? failed;

    public override void Initialize(SceneParameter parameter)
    {
        // A page of the backend itself may be named without its host.
        var url = parameter.GetValueAs<string>("url") ?? "";
        webView!.initialUrl = Uri.TryCreate(new Uri(App.Instance.Config.ApiServiceUrl + "/"), url, out var address) ? address.AbsoluteUri : url;
        webView.MessageEmitted += OnMessageEmitted;
        webView.LoadingFinished += () => loader?.SetActive(false);
        webView.LoadingFailed += OnFailed;
    }

    /// <summary>The way out stays where it was.</summary>
    private void OnFailed()
    {
        webView!.Hide();
        failed?.SetActive(true);
    }

    public void OnMessageEmitted(string message)
    {
        Log.Print(Secrets.Mask(message.Truncate(LongestNote)!));
        if (message == Close) CloseScene();
    }
}
