/*
 * Switches between the hall's views and animates the bar that holds their buttons. A tap, the
 * preselected entry at the start and a category slug announced by the feature all end in OnSwitch.
 * It resets the filters, leaves an open game, shows the view that belongs to the button and hides
 * the others, then folds the bar and moves the highlight. The list items tie button, view and slug
 * together and must be filled before OnCreate subscribes to their buttons.
 */
using Source.Components.Touch;

namespace Source.Features.Achievements.Views;

/// <summary>Leads to the views. It shows only their signs until it is opened.</summary>
public sealed class SideBarHandler : Component
{
    private const float _expandedDefault = 300, _notExpandedDefault = 90;
    private const double WidthTime = 0.5, FadeTime = 0.3;

    public sealed class ListItem
    {
        public BasicView? basicView;
        public SwapButton? swapButton;
        public bool isPreSelected;
        public string categorySlug = "";
    }

    public ListItem[] listItems = [];
    public Image? iconHighLightImage;

    /// <summary>The names beside the signs.</summary>
    public CanvasGroup? labels;

    private bool _isExpanded;
    private Tween? _highlight;

    /// <summary>
    /// Follows _isExpanded, so the flag must be flipped before this is read. The notch is added in
    /// both states: with a notch of 40 the bar is 130 wide when folded and 340 when open.
    /// </summary>
    private float Width => (_isExpanded ? _expandedDefault : _notExpandedDefault) + Device.NotchWidth;

    protected override void OnCreate()
    {
        Feature.Instance.SwitchCategoryBySlug += OnSwitchCategory;
        foreach (var item in listItems) item.swapButton!.Clicked += () => OnSwitch(item.swapButton);
        labels!.SceneObject.SetActive(false);
        Box.Size = Box.Size with { X = Width };
    }

    protected override void OnStart()
    {
        foreach (var item in listItems)
            if (item.isPreSelected) OnSwitch(item.swapButton!);
    }

    protected override void OnDestroy()
    {
        if (Feature.Instance is { } feature) feature.SwitchCategoryBySlug -= OnSwitchCategory;
    }

    /// <summary>Bound to the button that opens and closes the bar.</summary>
    public void OnButtonPressed() => SwitchSideBar();

    public void SwitchSideBar()
    {
        _isExpanded = !_isExpanded;
        // Active before the fade begins, or fading in would not be seen. The callback below
        // switches the labels off again once alpha is down to 0.
        labels!.SceneObject.SetActive(true);
        TavoUtils.TweenBetween(Box.Size.X, Width, WidthTime, Ease.OutQuad, width =>
        {
            if (this.IsAlive()) Box.Size = Box.Size with { X = width };
        });
        TavoUtils.TweenBetween(labels.Alpha, _isExpanded ? 1 : 0, FadeTime, Ease.OutSine, alpha =>
        {
            if (!this.IsAlive()) return;
            labels.Alpha = alpha;
            labels.SceneObject.SetActive(alpha > 0);
        });
    }

    public void OnSwitch(SwapButton button)
    {
        Feature.Instance.DataController!.ResetFilters();
        Feature.Instance.FireUiActionEvent(Feature.UiActionTypes.BackButton);
        // Forced, so that a tap on the button of the view already shown draws it again.
        foreach (var item in listItems) item.basicView!.SetVisible(item.swapButton == button, force: true);
        if (_isExpanded) SwitchSideBar();
        // Ends a move still under way, so that two tweens don't pull at the highlight together.
        _highlight?.Complete();
        var sign = iconHighLightImage!.Box;
        _highlight = TavoUtils.TweenBetween(sign.AnchoredPosition.Y, button.Box.AnchoredPosition.Y, WidthTime, Ease.OutQuad, y =>
        {
            if (this.IsAlive()) sign.AnchoredPosition = sign.AnchoredPosition with { Y = y };
        });
    }

    private void OnSwitchCategory(string slug)
    {
        if (Array.Find(listItems, item => item.categorySlug == slug) is { } chosen) OnSwitch(chosen.swapButton!);
        // One without a sign of its own stands among the games.
        else if (Array.Find(listItems, item => item.basicView is GamesView) is { basicView: GamesView games } all)
        {
            // Must come before ShowGame: OnSwitch fires BackButton, which would close the game
            // again.
            OnSwitch(all.swapButton!);
            games.ShowGame(slug);
        }
    }
}
