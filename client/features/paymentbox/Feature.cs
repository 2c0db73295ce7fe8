/*
 * Keeps the player's boxes in step with the server and tells the screens when they change. Full
 * answers pass from SendAsync to Assign, which sorts the lists and picks ActiveBox; short socket
 * messages pass through ParseMessage, which changes that same box in place. Both raise
 * OnActiveBoxUpdated only while there is an active box. InitializeAsync connects the triggers: the
 * socket, successful payments and the first load.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.PaymentBox.Network;
using Source.Features.PaymentBox.Network.Requests;
using Source.Features.PaymentBox.Network.Responses;

namespace Source.Features.PaymentBox;

/// <summary>Boxes that fill while the player buys in the shop, one after the other.</summary>
public sealed class Feature() : BaseFeature<Feature>("paymentbox"), IMessageParser
{
    public const string SocketMatcher = "suite_user_payment-box";
    public const string MainLayerAddress = "paymentbox/scenes/MainLayer";
    public const string OpenPaymentBoxLayerAddress = "paymentbox/scenes/OpenBoxLayer";
    public const string InfoLayerAddress = "paymentbox/scenes/InfoLayer";
    public const string ShopInfoLayerAddress = "paymentbox/scenes/ShopInfoLayer";
    public const string FeatureTeaserAddress = "paymentbox/teaser/Feature Teaser";
    public const string FeatureBarTeaserAddress = "paymentbox/teaser/Bar Teaser";

    private const string Tag = "payment";

    /// <summary>There is a box to fill, and it may have changed.</summary>
    public event Action<Feature>? OnActiveBoxUpdated;
    /// <summary>
    /// Raised when a collect leaves no readable active box; a plain get that finds none does not
    /// raise it.
    /// </summary>
    public event Action? OnLastBoxCollected;

    /// <summary>None before the first answer.</summary>
    public PaymentBoxData? RequestData { get; private set; }
    /// <summary>
    /// The latest message is kept even without an active box, because HasUserNotification falls
    /// back on its progress.
    /// </summary>
    public SocketResponse? SocketData { get; private set; }
    /// <summary>
    /// The readable active box with the lowest Order. It is the same object as in
    /// RequestData.Active, so changes from the socket show there too.
    /// </summary>
    public BoxData? ActiveBox { get; private set; }
    public bool HasActiveBox => ActiveBox != null;

    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser(SocketMatcher, this);
        App.Instance.Payment.Success += paid => _ = SendGetDataRequest();
        Learn(() => SendGetDataRequest());
        AddTeaser();
        return Task.CompletedTask;
    }

    public Task<bool> SendGetDataRequest(Action<PaymentBoxData>? callback = null) => SendAsync(new GetRequest(), callback, isCollect: false);
    public Task<bool> SendCollectRequest(Action<PaymentBoxData>? callback = null) => SendAsync(new CollectRequest(), callback, isCollect: true);

    /// <summary>
    /// When the answer or its data is null this returns false, keeps the stored state and does not
    /// run the callback.
    /// </summary>
    private async Task<bool> SendAsync(GenericRequest<DataResponse> request, Action<PaymentBoxData>? callback, bool isCollect)
    {
        // The shop may be asking, too: whoever waits for the boxes gets them. They are collected once.
        var answer = isCollect ? await request.RequestAsync() : await request.ForceRequestAsync();
        if (answer is not { Data: { } data }) return false;
        // Comes before the callback, so that the callback already finds the new ActiveBox and the
        // sorted lists.
        Assign(data, isCollect);
        callback?.Invoke(data);
        return true;
    }

    private void Assign(PaymentBoxData data, bool isCollect)
    {
        RequestData = data;
        (data.Active, data.Open) = (Arrange(data.Active), Arrange(data.Open));
        ActiveBox = data.Active.FirstOrDefault();
        if (HasActiveBox) OnActiveBoxUpdated?.Invoke(this);
        else if (isCollect) OnLastBoxCollected?.Invoke();
        // Has to follow the choice of ActiveBox, since GetBarTeaser depends on it.
        App.Instance.Teasers.Reload(this);
        SetDirty();
    }

    /// <summary>A box that makes no sense must not hide the others.</summary>
    private static List<BoxData> Arrange(List<BoxData> boxes) => [.. boxes.Where(IsReadable).OrderBy(box => box.Order)];

    private static bool IsReadable(BoxData box)
    {
        try
        {
            // Reading is the test: both getters parse their text and throw FormatException when
            // they can't, for example on status "foo" or on a type without an underscore.
            _ = (box.Status, box.Index);
            return true;
        }
        catch (FormatException e)
        {
            Log.Error(e, Tag);
            return false;
        }
    }

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is not JObject payload || JsonConvert.DeserializeObject<SocketResponse>(payload.ToString()) is not { } news) return;
        SocketData = news;
        if (ActiveBox is not { } box) return;
        // The old status is kept for a message whose status can't be read. A box "active" at 40
        // that hears 60 and "foo" ends as "active" at 60.
        var known = box.StatusString;
        (box.Progress, box.StatusString) = (news.Progress, news.StringStatus);
        if (!IsReadable(box)) box.StatusString = known;
        OnActiveBoxUpdated?.Invoke(this);
    }

    public override void HandleReward(ref string key, SerializedReward serializedReward)
    {
        if (key != "paymentbox") return;
        // The data names the box: "PaymentBox_3" makes both key and Type "paymentbox_3", and empty
        // data makes them "paymentbox_1".
        serializedReward.Type = key = string.IsNullOrEmpty(serializedReward.Data) ? "paymentbox_1" : serializedReward.Data.ToLowerInvariant();
        serializedReward.Data = "";
    }

    /// <summary>
    /// The active box decides; the last message counts only when there is no such box. With
    /// neither, null &gt;= 100 is false.
    /// </summary>
    protected override bool HasUserNotification() => (ActiveBox?.Progress ?? SocketData?.Progress) >= 100;

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, FeatureTeaserAddress);
    public override List<Teaser>? GetBarTeaser() => HasActiveBox ? CreateTeaserList(TeaserType.Bar, FeatureBarTeaserAddress) : null;

    // ---- its screens

    public void ShowOpenPaymentBoxLayer(BoxData? boxData)
    {
        if (boxData == null) return;
        if (boxData.Status == BoxStatus.Collectable) App.Instance.Scenes.ShowOverlayScene(OpenPaymentBoxLayerAddress, new SceneParameter("box", boxData));
        else Log.Error($"Cannot open not collectable box - Box Status [{boxData.Status}]", Tag);
    }

    public void OpenMainLayer() => App.Instance.Scenes.ShowOverlayScene(MainLayerAddress);
    public void OpenInfoLayer() => App.Instance.Scenes.ShowOverlayScene(InfoLayerAddress);
    public void OpenShopInfoLayer() => App.Instance.Scenes.ShowOverlayScene(ShopInfoLayerAddress);
}
