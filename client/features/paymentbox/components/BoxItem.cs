/*
 * Draws one box from its BoxData and turns it between a picture face and an info face. Initialize
 * fills the info lines, connects the buttons, lets Show set all that depends on the status, and
 * ends on the picture face. Turn and SwitchTo fade between the two faces and remember the current
 * one in _face. BoxesList calls OnDisplayedAnimation through IListElement when the box's page
 * comes up.
 */
using System.Numerics;
using Source.Features.PaymentBox.Network;

namespace Source.Features.PaymentBox.Components;

/// <summary>Something that comes forward when its page is shown.</summary>
public interface IListElement
{
    /// <summary>
    /// BoxesList passes its animationDelay times the place in the row, so the first element gets 0.
    /// </summary>
    void OnDisplayedAnimation(float delay);
}

/// <summary>A box: locked, filling or full. Its other face tells what is in it.</summary>
public sealed class BoxItem : Component, IListElement
{
    public const string BoxIconPrefix = "paymentbox/sprites/mainlayer-";

    private const double FadeTime = 0.3, EntryTime = 0.6;

    public SkinableImage? boxIcon;

    /// <summary>All of the view.</summary>
    public CanvasGroup? content;
    public SkinableText? boxNameTxt;
    public DefaultButton? infoBtn, closeBtn, openBtn;
    public SceneObject? lockIcon;
    public CanvasGroup? infoViewCg, boxViewCg;
    public ProgressBar? progressbar;
    public List<SkinableText> info = [];

    /// <summary>The gold behind the glass, and how deep it lies when the box is empty.</summary>
    public Box? liquid;
    public float empty = -103;

    /// <summary>Lid and lock, in front of the gold; they look the same in every state.</summary>
    public SkinableImage? front;

    /// <summary>What pours the gold in, and the light round a full box.</summary>
    public SceneObject? crucible, glow;

    private BoxData? _data;
    /// <summary>
    /// Null until the first switch; then there is nothing to fade out.
    /// </summary>
    private CanvasGroup? _face;

    public void Initialize(BoxData? data)
    {
        if (data == null) return;
        // Zip stops at the shorter side: with three views and two lines the third view is hidden
        // below, and lines beyond the views are dropped.
        foreach (var (line, text) in info.Zip(data.Info)) line.Value = Shorten(text.FirstOrDefault() ?? "");
        foreach (var line in info.Skip(data.Info.Count)) line.SceneObject.SetActive(false);
        infoBtn?.Clicked += OpenInfo;
        closeBtn?.Clicked += CloseInfo;
        openBtn?.Clicked += OnClickOpenBox;
        (infoViewCg!.Alpha, boxViewCg!.Alpha, _face) = (0, 1, null);
        Show(data);
        // Since _face is null here, this makes the picture face transparent and fades it in.
        CloseInfo();
    }

    /// <summary>"250000 Chips" becomes "250 000 Chips", or "1.5 M Chips".</summary>
    private static string Shorten(string text) =>
        text.Contains("Chips") && text.Split(' ') is [var number, var word, ..] && long.TryParse(number, out long chips) ? $"{chips.ToNarrowChipString()} {word}" : text;

    private void Show(BoxData data)
    {
        _data = data;
        // The switch binds tighter than +, so it yields only the ending: type "paymentbox_1" with
        // status Active gives "paymentbox/sprites/mainlayer-paymentbox_1-normal".
        boxIcon?.Address = BoxIconPrefix + data.Type + data.Status switch
        {
            BoxStatus.Open => "-inactive",
            BoxStatus.Active => "-normal",
            BoxStatus.Collectable => "-openable",
            _ => "",
        };
        front?.Address = $"paymentbox/sprites/front-{data.Type}";
        boxNameTxt?.Value = data.Name.AsTyped();
        // A locked box looks empty whatever its progress. At 40 per cent this is 0.4, and with
        // empty at -103 the gold lies at -103 * 0.6 = -61.8; a full box has it at 0.
        float filled = data.Status == BoxStatus.Open ? 0 : Math.Clamp(data.Progress / 100f, 0, 1);
        if (liquid != null) liquid.AnchoredPosition = new Vector2(0, empty * (1 - filled));
        var light = data.Status == BoxStatus.Open ? new Color(0.62f, 0.55f, 0.68f) : Color.White;
        foreach (var picture in new[] { boxIcon, front }) picture?.Color = light;
        lockIcon?.SetActive(data.Status == BoxStatus.Open);
        progressbar?.SceneObject.SetActive(data.Status == BoxStatus.Active);
        progressbar?.Progress = Math.Max(0, data.Progress / 100f);
        openBtn?.SceneObject.SetActive(data.Status == BoxStatus.Collectable);
        crucible?.SetActive(data.Status == BoxStatus.Active);
        glow?.SetActive(data.Status == BoxStatus.Collectable);
    }

    // ---- its two faces

    public void OpenInfo() => Turn(isInfo: true);
    public void CloseInfo() => Turn(isInfo: false);

    private void Turn(bool isInfo)
    {
        infoBtn?.SceneObject.SetActive(!isInfo);
        closeBtn?.SceneObject.SetActive(isInfo);
        SwitchTo(isInfo ? infoViewCg! : boxViewCg!);
        // Input follows the visible face, because the other one is only transparent and not
        // switched off.
        boxViewCg!.BlocksInput = !isInfo;
        infoViewCg!.BlocksInput = isInfo;
    }

    private void SwitchTo(CanvasGroup face)
    {
        // Without this, one group would be faded out and in at the same time.
        if (face == _face)
        {
            face.Alpha = 1;
            return;
        }
        _face?.FadeTo(0, FadeTime);
        if (_face == null) face.Alpha = 0;
        _face = face;
        face.FadeTo(1, FadeTime);
    }

    /// <summary>
    /// The feature opens the layer only for a collectable box and ignores null.
    /// </summary>
    public void OnClickOpenBox() => Feature.Instance.ShowOpenPaymentBoxLayer(_data);

    public void OnDisplayedAnimation(float delay)
    {
        var view = content!.Box;
        (content.Alpha, view.LocalScale, view.AnchoredPosition) = (0, new Vector3(1.1f, 1.1f, 1), new Vector2(0, 40));
        // The start pose above is set at once and only the tweens are delayed, so a box that waits
        // its turn stays invisible.
        content.FadeTo(1, EntryTime).SetDelay(delay);
        view.ScaleTo(1, EntryTime).SetDelay(delay);
        view.MoveTo(Vector2.Zero, EntryTime).SetEase(Ease.OutBack).SetDelay(delay).OnStart(() => boxIcon?.GetComponent<ImageFX>()?.Play());
    }
}
