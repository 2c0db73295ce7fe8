namespace Source.Features.WebLayer;

/// <summary>A page that talks to the game by what it would show as an alert.</summary>
public class WebLayerWebView : NativeWebView
{
    private const string AlertsAreMessages = $"window.alert = text => {Engine.WebPage.MessageFunction}(String(text ?? ''))";

    protected override void OnCreate() => AddPageLoadScript(AlertsAreMessages);

    /// <summary>Also those that come before the page is complete.</summary>
    protected override void OnAlert(string message) => EmitMessage(message);
}
