/*
 * Shows a help text in a paged view under a headline that follows the page in sight. OnFrame
 * derives the title number from the scroll position, and the CurrentTitle setter fades the
 * headline over when that number changes.
 */
namespace Source.Features.JackpotJourney.Scenes;

/// <summary>Explains the journey on two pages.</summary>
public sealed class HelpScene : SceneController
{
    private const double FadeTime = 0.5;

    public SkinableText? headline;
    public PageView? scrollView;

    private int _currentTitle = 1;

    private int CurrentTitle
    {
        set
        {
            // OnFrame assigns this each frame; without the check the fade would start anew every
            // time.
            if (value == _currentTitle) return;
            _currentTitle = value;
            headline!.FadeTo(0, FadeTime).OnComplete(() =>
            {
                // The text changes only once it is invisible.
                ShowTitle();
                headline!.FadeTo(1, FadeTime);
            });
        }
    }

    public override void Initialize(SceneParameter parameter) => ShowTitle();

    private void ShowTitle() => headline!.Value = App.Instance.Localization.GetTranslatedText("jackpotjourney.help_title" + _currentTitle);

    /// <summary>
    /// A position of 0.49 gives title 1, and 0.5 gives title 2.
    /// </summary>
    protected override void OnFrame() => CurrentTitle = scrollView!.NormalizedPosition.X < 0.5f ? 1 : 2;

    public void NudgeLeft() => scrollView!.GoToPage(scrollView.Page - 1);
    public void NudgeRight() => scrollView!.GoToPage(scrollView.Page + 1);
}
