/*
 * Swaps an input field for an error text and back by cross-fading two canvas groups. ShowError
 * starts the swap and schedules Return under the id "back". A tap on the message does at once what
 * Return does gradually, and also gives the field the focus.
 */
namespace Source.Features.EmailRegistration.Components;

/// <summary>A field that says for a moment what is wrong, in the place of what was written.</summary>
public class ErrorInputField : Component
{
    private const double ReadingTime = 2, FadeIn = 0.2, FadeOut = 0.3;

    public CanvasGroup inputGroup = null!, error = null!;
    public TextField inputField = null!;
    public LocalizedText errorLabel = null!;

    public string Text => inputField.Value;

    public void ShowError(string errorTranslationSlug)
    {
        StopFades();
        error.SceneObject.SetActive(true);
        errorLabel.TranslationSlug = errorTranslationSlug;
        error.FadeTo(1, FadeIn).From(0);
        inputGroup.FadeTo(0, FadeIn);
        this.DelayActionWithId("back", Return, ReadingTime);
    }

    private void Return()
    {
        error.FadeTo(0, FadeOut).OnComplete(() => error.SceneObject.SetActive(false));
        inputGroup.FadeTo(1, FadeOut);
    }

    public void OnTapErrorLabel()
    {
        StopFades();
        error.Alpha = 0;
        error.SceneObject.SetActive(false);
        inputGroup.Alpha = 1;
        inputField.TakeFocus();
    }

    private void StopFades()
    {
        // The waiting return goes along with the fades; otherwise one left from an earlier error
        // could hide a newer message too soon.
        this.ClearDelayedActionWithId("back");
        Tween.KillAll(error);
        Tween.KillAll(inputGroup);
    }
}
