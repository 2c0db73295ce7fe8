using Source.Features.Shop.Network;
using Source.Features.Shop.Scenes;

namespace Source.Features.Shop.Components.Sidebar;

/// <summary>The column with a button for each shelf. It follows the scrolling, and a tap leads there.</summary>
public sealed class ShopSidebar : Component
{
    public List<SidebarButton> buttons = [];
    public Camera? layerCamera;

    /// <summary>Seconds that a highlight fades, and that lie between two steps of its run.</summary>
    public float duration = 0.15f, delay = 0.05f;

    private Box? _rectTransform;
    private VerticalLayoutGroup? _layoutGroup;
    private SidebarButton? _selectedButton;
    private bool _hasLockedButton, _destroyed;

    /// <summary>The selected button was tapped. One that only the scrolling has lit still leads to the beginning of its shelf.</summary>
    private bool _isTapped;

    public event Action<ShopCategory>? OnSelectCategory;

    /// <summary>The shelves stand there. Who taps earlier gets to his as soon as they do.</summary>
    public bool Interactable { get; set; }

    public void PreInitialize()
    {
        _rectTransform = Box;
        _layoutGroup = SceneObject.GetComponentInChildren<VerticalLayoutGroup>(includeInactive: true);
        (_selectedButton, _hasLockedButton) = (null, false);
        buttons = [.. buttons.OrderBy(button => button.Category)];
        foreach (var (i, button) in buttons.Index())
            if (!IsLeftOut(button)) _hasLockedButton |= button.Initialize(i);
        SidebarButton.OnTap += OnTapButton;
        Feature.Instance.KeepInformed(this, ShopDataUpdated);
        ShopDataUpdated(Feature.Instance);
    }

    /// <summary>Subscriptions are not sold on the iPhone.</summary>
    private static bool IsLeftOut(SidebarButton button) => button.Category == ShopCategory.Subscription && Device.RunningOnIphone;

    /// <returns>How far from the left the shelves begin.</returns>
    public float UpdateSize()
    {
        if (_layoutGroup != null) _layoutGroup.Padding = _layoutGroup.Padding with { Right = _hasLockedButton ? 10 : 0 };
        if (!Device.HasNotch) return 0;
        float inset = Device.NotchWidth - 10;
        float parentEdge = _rectTransform!.SceneObject.Parent!.Box.OffsetMax.X;
        _rectTransform.OffsetMax += new System.Numerics.Vector2(inset + 2 * parentEdge * (1 - _rectTransform.AnchorMax.X), 0);
        return inset;
    }

    public void Initialize(ShopInitDataResponse data)
    {
        foreach (var button in buttons)
            button.SceneObject.SetActive(button.Category switch
            {
                ShopCategory.Deal => data.CustomShopItems.Count > 0,
                ShopCategory.Subscription => !IsLeftOut(button) && data.Subscriptions.Count > 0,
                _ => true,
            });
    }

    /// <summary>The player scrolled there himself.</summary>
    public void SelectButtonImmediately(ShopCategory category)
    {
        _isTapped = false;
        if (category == ShopCategory.FreeSpins) category = ShopCategory.SpecialSpins;
        var button = buttons.Find(button => button.Category == category);
        if (button == null)
        {
            Log.Warning("Default category button not found");
            button = buttons[0];
        }
        else if (button.Category == _selectedButton?.Category) return;
        if (_selectedButton != button) _selectedButton?.Unselect(0, duration);
        button.Select(0, 0);
        _selectedButton = button;
    }

    /// <summary>As if the player had tapped that shelf's button.</summary>
    public void Tap(ShopCategory category)
    {
        if (buttons.Find(button => button.Category == category) is { } button) OnTapButton(button);
        else OnSelectCategory?.Invoke(category); // a shelf that shares its button
    }

    private void OnTapButton(SidebarButton newSelectedBtn)
    {
        if (_destroyed || _isTapped && newSelectedBtn == _selectedButton) return;
        _isTapped = true;
        OnSelectCategory?.Invoke(newSelectedBtn.Category);
        if (_selectedButton is { } old)
        {
            old.Unselect(0, duration);
            RunHighlight(old.Index, newSelectedBtn.Index);
        }
        else newSelectedBtn.Select(0, duration);
        _selectedButton = newSelectedBtn;
    }

    /// <summary>The light runs over the buttons in between.</summary>
    private void RunHighlight(int from, int to)
    {
        int step = Math.Sign(to - from);
        for (int i = from, k = 0; ; i += step, k++)
        {
            if (i == to)
            {
                buttons[i].Select(delay * k, duration);
                return;
            }
            buttons[i].FlashHighlight(delay * k);
        }
    }

    private void ShopDataUpdated(Feature shop)
    {
        foreach (var button in buttons)
        {
            button.UpdateMultiplier(shop.GetItemMultiplier(button.Category));
            button.ShowLock();
        }
        UpdateLayout();
    }

    protected override void OnBoxResized() => UpdateLayout();

    private void UpdateLayout()
    {
        var aspectRatio = !layerCamera.IsAlive() ? "" : (Display.Size.X / Display.Size.Y) switch { >= 2.16f => "21:9", >= 1.7f => "16:9", >= 1.5f => "3:2", _ => "4:3" };
        _layoutGroup?.Spacing = aspectRatio == "21:9" ? 5 : 10;
        foreach (var button in buttons) button.UpdateLayout(aspectRatio);
    }

    protected override void OnDestroy()
    {
        _destroyed = true;
        SidebarButton.OnTap -= OnTapButton;
    }
}
