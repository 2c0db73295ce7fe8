/*
 * Opens a web page as a layer over the game and checks that the page can close it by an alert and
 * that a failed load can be repeated. Both tests start with TriggerWebOffer and then poll for the
 * WebLayerScene, which comes up some frames later.
 */
using Backend.Core;
using Engine;
using Source.Core;
using Source.Features.WebLayer;
using Tests.Core;
using Tests.Play;
using Tests.Web;

namespace Tests.Features;

public class WebLayerTests
{
    [BrowserFact]
    public void APageClosesItselfByAnAlert()
    {
        using var world = new PlayWorld();
        App.Instance.Offer.TriggerWebOffer("weblayer/hello.html");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<WebLayerScene>()?.webView is { IsSettled: true }, 0.05);
        var layer = ClientWorld.FindScreen<WebLayerScene>()!;
        Assert.Null(layer.webView!.Problem);
        var page = layer.webView.PageBox!.SceneObject.GetComponent<WebView>()!.Page!;
        // An alert with other words is just written to the client's lines and must leave the layer
        // open.
        ClientWorld.Await(page.RunScriptAsync("alert('hello')"));
        ClientWorld.RunUntil(() => world.Client.Lines.Exists(line => line.EndsWith(": hello")));
        Assert.False(layer.IsClosing);
        // Not awaited, since the sign of success is the overlay vanishing, not the script's
        // answer.
        _ = page.RunScriptAsync("alert('close')");
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsOverlayVisible(), 0.05);
    }

    [BrowserFact]
    public void APageThatDidNotAnswerCanBeTriedAgain()
    {
        using var world = new PlayWorld();
        // The fault holds for one request: the first load gets 503 and the second reaches the
        // page.
        world.Client.Backend.Faults.Add(new Fault("weblayer/hello.html") { Status = 503, Times = 1 });
        App.Instance.Offer.TriggerWebOffer("weblayer/hello.html");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<WebLayerScene>()?.failed is { ActiveSelf: true }, 0.05);
        var layer = ClientWorld.FindScreen<WebLayerScene>()!;
        bool isThere = false;
        // Subscribed before the retry, so that its end cannot be missed.
        layer.webView!.LoadingFinished += () => isThere = true;
        layer.TryAgain();
        ClientWorld.RunUntil(() => isThere, 0.05);
        Assert.Equal((true, false, null), (layer.frame!.ActiveSelf, layer.failed!.ActiveSelf, layer.webView.Problem));
    }
}
