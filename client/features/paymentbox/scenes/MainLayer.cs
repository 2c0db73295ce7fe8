/*
 * Loads the boxes and shows them in pages or all at once. Load asks the feature, which calls Show
 * on success; otherwise the message of failure replaces the spinner. Show makes a BoxItem for each
 * box and gives them to BoxesList, whose OnReachLastPage leads to ShowAllBoxesInOnePage, where the
 * same objects move to AllBoxesView.
 */
using Source.Features.PaymentBox.Components;

namespace Source.Features.PaymentBox.Scenes;

/// <summary>The foundry: the box that fills, and those that wait.</summary>
public sealed class MainLayer : SceneController
{
    public AllBoxesView? allBoxesView;
    public DefaultButton? shopBtn;
    public BoxesList? boxesList;
    public BoxItem? boxItemPrefab;
    public SceneObject? boxesContainer, content, spinner;

    /// <summary>In place of the spinner, when the boxes can't be had.</summary>
    public SceneObject? failed;

    private readonly List<BoxItem> _boxes = [];

    private static Feature Boxes => Feature.Instance;

    public override void Initialize(SceneParameter parameter)
    {
        content?.SetActive(false);
        allBoxesView?.SceneObject.SetActive(false);
        Load();
    }

    /// <summary>Also the button of the message that it failed.</summary>
    public async void Load()
    {
        spinner?.SetActive(true);
        failed?.SetActive(false);
        // True means that Show has already run as the callback. The layer may be gone after the
        // wait, so it is checked before it is touched.
        if (await Boxes.SendGetDataRequest(_ => Show()) || !this.IsAlive()) return;
        spinner?.SetActive(false);
        failed?.SetActive(true);
    }

    private void Show()
    {
        if (!this.IsAlive() || IsClosing) return;
        if (!Boxes.IsActive)
        {
            CloseScene();
            return;
        }
        boxesContainer?.SetActive(true);
        // Subscribed before CreateContent, which can raise the event while it shows the first
        // page.
        boxesList!.OnReachLastPage += ShowAllBoxesInOnePage;
        boxesList.Initialize();
        shopBtn?.Clicked += OpenShop;
        // Without an active box the list stays hidden, even if open boxes wait.
        if (Boxes is { HasActiveBox: true, RequestData: { } data })
        {
            // A hidden box could not come forward.
            content?.SetActive(true);
            // The feature has sorted each list by Order, so the box that fills comes first.
            foreach (var box in data.Active.Concat(data.Open))
            {
                var item = boxItemPrefab!.Copy(boxesContainer);
                item.Initialize(box);
                _boxes.Add(item);
            }
            boxesList.CreateContent(_boxes.Select(item => item.SceneObject));
        }
        else boxesList.SceneObject.SetActive(false);
        content?.SetActive(true);
        spinner?.SetActive(false);
    }

    public void ShowAllBoxesInOnePage(IReadOnlyList<SceneObject> boxes)
    {
        boxesContainer?.SetActive(false);
        // Active before AddChildren, which starts a routine on it.
        allBoxesView!.SceneObject.SetActive(true);
        allBoxesView.AddChildren(boxes);
    }

    public void OpenShop() => App.Instance.Scenes.ShowOverlayScene(SceneHelper.Shop);
    public void OnTapHelp() => Boxes.OpenInfoLayer();

    protected override void OnDestroy()
    {
        boxesList?.OnReachLastPage -= ShowAllBoxesInOnePage;
        shopBtn?.Clicked -= OpenShop;
        base.OnDestroy();
    }
}
