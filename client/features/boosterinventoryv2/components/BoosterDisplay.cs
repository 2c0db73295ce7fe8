/*
 * Turns through the running boosters every 5 seconds, fades over to a sale after the last one if
 * there is one, then begins again at the first. OnEnable starts the timer and listens for spent
 * spins, Rotate chooses what a turn shows, and Show draws it. ShowSale stops the timer and starts
 * it again afterwards. _rotationIndex points to the next booster, while _shown keeps the current
 * one so that new counts can redraw it between turns.
 */
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>Beside other things it shows the running boosters in turns, and a sale among them; a tap leads to the shelf.</summary>
public sealed class BoosterDisplay : Component
{
    /// <summary>
    /// Shared by the turning loop and the wait after a sale, so one clear in OnDisable ends
    /// whichever is pending.
    /// </summary>
    private const string Rotation = "rotation";
    private const double RotateSpeed = 5, FadeTime = 0.5;

    public SkinableImage? boosterIcon;
    public SkinableText? boosterAmount;

    /// <summary>While nothing runs.</summary>
    public SceneObject? defaultIcon;
    public CanvasGroup? display, sale;

    private int _rotationIndex;
    private Feature? _feature;
    private BoosterData? _shown;

    public bool DefaultIconVisibility
    {
        set
        {
            // Forgotten so that OnSpinsDecreased does not bring a booster back while the default
            // icon stands there.
            if (value) _shown = null;
            boosterIcon?.SceneObject.SetActive(!value);
            boosterAmount?.SceneObject.SetActive(!value && Device.IsPhoneAspectRatio);
            defaultIcon?.SetActive(value);
        }
    }

    protected override void OnEnable()
    {
        sale?.Alpha = 0;
        display?.Alpha = 1;
        _rotationIndex = 0;
        if (Feature.Instance is not { } feature)
        {
            Log.Error("Booster Inventory Feature is null");
            return;
        }
        _feature = feature;
        feature.OnBoosterSpinsDecreased += OnSpinsDecreased;
        StartRotation();
    }

    protected override void OnDisable()
    {
        foreach (var group in new[] { display, sale })
            if (group != null) Tween.KillAll(group);
        this.ClearDelayedActionWithId(Rotation);
        _feature?.OnBoosterSpinsDecreased -= OnSpinsDecreased;
    }

    public void OnTap() => Feature.Instance?.OpenInventoryScene("");

    private void StartRotation() => this.DelayActionWithId(Rotation, Rotate, RotateSpeed, loops: -1, instant: true);

    private void Rotate()
    {
        // A newcomer has no shelf yet.
        bool isOpen = _feature!.IsActive;
        display?.SceneObject.SetActive(isOpen);
        SceneObject.GetComponent<DefaultButton>()?.Interactable = isOpen;
        // The loop goes on, so the display returns with the next turn once the feature is active.
        if (!isOpen) return;
        var active = _feature.ActiveBoosters;
        if (active.Length == 0)
        {
            DefaultIconVisibility = true;
            return;
        }
        // The list is read anew each turn and may have shrunk. With two boosters the turns show 0
        // and 1; at index 2 the sale comes, or else the index falls back to 0 and the first shows
        // in this same turn.
        if (_rotationIndex >= active.Length)
        {
            if (Feature.HasSaleBooster)
            {
                ShowSale();
                return;
            }
            _rotationIndex = 0;
        }
        Show(active[_rotationIndex++]);
    }

    private void Show(BoosterData booster)
    {
        _shown = booster;
        DefaultIconVisibility = false;
        if (booster.SpinCount is { } spins && Device.IsPhoneAspectRatio) boosterAmount?.Value = ((long)spins).ToChipString();
        else boosterAmount?.SceneObject.SetActive(false);
        if (boosterIcon == null) return;
        if (boosterIcon.Address != booster.IconAddress) boosterIcon.Address = booster.IconAddress;
        boosterIcon.Color = Color.White;
    }

    private void OnSpinsDecreased(List<BoosterData> _)
    {
        // Redraws without touching the index, so no booster loses its turn.
        if (_shown is { SpinCount: not null } booster) Show(booster);
    }

    private void ShowSale()
    {
        this.ClearDelayedActionWithId(Rotation);
        display?.FadeTo(0, FadeTime);
        sale?.FadeTo(1, FadeTime).OnComplete(() =>
        {
            display?.FadeTo(1, FadeTime).SetDelay(RotateSpeed);
            sale.FadeTo(0, FadeTime).SetDelay(RotateSpeed);
            // Ends together with the delay of both fades, so the first booster is already drawn
            // while the display fades in.
            this.DelayActionWithId(Rotation, () =>
            {
                _rotationIndex = 0;
                StartRotation();
            }, RotateSpeed);
        });
    }
}
