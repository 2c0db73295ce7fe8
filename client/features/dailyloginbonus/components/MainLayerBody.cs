/*
 * Shows one of two pages by moving the container to the page's position and fading the pages'
 * canvas groups. Initialize must come first, because ShowPage does nothing while _currentPage is
 * null.
 */
using System.Numerics;
using Source.Features.DailyLoginBonus.Components.Pages;

namespace Source.Features.DailyLoginBonus.Components;

/// <summary>The days, and beside them a page that explains them.</summary>
public sealed class MainLayerBody : Component
{
    /// <summary>Slides from one page to the other.</summary>
    public Box? container;
    public HomePage? homePage;
    public BodyPage? infoPage;
    public float transitionSpeed = 0.35f, fadeInDelay = 0.1f, fadeSpeedMultiplier = 0.6f;
    public Curve transitionEase = Ease.OutCubic;

    private BodyPage? _currentPage;

    public void Initialize(Action onCollectComplete)
    {
        // Cleared so that ShowPageImmediately does not take the home page for the one already
        // shown and return early.
        _currentPage = null;
        homePage!.Initialize();
        homePage.OnChipsAnimationComplete += onCollectComplete;
        ShowPageImmediately(homePage);
    }

    public void ShowPageImmediately(BodyPage page)
    {
        if (page == _currentPage) return;
        _currentPage?.CGroup.Alpha = 0;
        _currentPage = page;
        container!.AnchoredPosition = container.AnchoredPosition with { X = page.ScreenPosition };
        page.CGroup.Alpha = 1;
    }

    public void ShowPage(BodyPage page)
    {
        if (page == _currentPage || _currentPage == null) return;
        // With the default values a fade takes 0.35 * 0.6 = 0.21 s; the new page starts 0.1 s late
        // and is full at 0.31 s, just before the slide ends at 0.35 s.
        double fade = transitionSpeed * fadeSpeedMultiplier;
        _currentPage.CGroup.FadeTo(0, fade);
        _currentPage = page;
        container!.MoveTo(new Vector2(page.ScreenPosition, container!.AnchoredPosition.Y), transitionSpeed).SetEase(transitionEase);
        page.CGroup.FadeTo(1, fade).SetDelay(fadeInDelay);
    }
}
