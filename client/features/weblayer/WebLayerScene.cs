using Source.Core.Network;

namespace Source.Features.WebLayer;

/// <summary>Shows a web page, such as an offer, in the middle of the game. The page may close it by the message "close".</summary>
public class WebLayerScene : SceneController
{
    private const string Close = "close";
    private const int LongestNote = 200;

    public WebLayerWebView? webView;

    /// <summary>The page's place and its way out.</summary>
    public SceneObject? frame, loader;

    /// <summary>Says that there is no page to see, in the place of the frame.</summary>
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

    private void OnFailed() => Show(isThere: false);

    public void TryAgain()
    {
        Show(isThere: true);
        loader?.SetActive(true);
        webView!.LoadUrl(webView.initialUrl);
    }

    private void Show(bool isThere)
    {
        frame?.SetActive(isThere);
        failed?.SetActive(!isThere);
    }

    public void OnMessageEmitted(string message)
    {
        Log.Print(Secrets.Mask(message.Truncate(LongestNote)!));
        if (message == Close) CloseScene();
    }
}
