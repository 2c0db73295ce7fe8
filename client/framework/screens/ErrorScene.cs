using Source.Core.Network;

namespace Source.Components.Scenes;

/// <summary>Tells the player what went wrong. What follows runs once the popup has closed, however it was closed.</summary>
public class ErrorScene : SceneController
{
    /// <summary>Seconds between two looks whether a lost connection is back.</summary>
    private const float LookAgain = 3;

    public SkinableText? label, errorCodeLabel;

    /// <summary>Shows only when there is a code.</summary>
    public SceneObject? errorCodeRow;

    /// <summary>Tell a lost connection from all other failures: nothing is broken, and nobody needs the support.</summary>
    public SceneObject? problemSign, offlineSign;
    public LocalizedText? title, continueLabel;

    public Action? OnContinue { get; set; }

    public override void Initialize(SceneParameter parameter)
    {
        if (label != null) label.Value = parameter.GetValueAs<string>("ErrorMessage") ?? "";
        parameter.TryGetValueAs<string>("ErrorMessageCode", out var code);
        if (errorCodeLabel != null) errorCodeLabel.Value = code ?? "";
        errorCodeRow?.SetActive(!string.IsNullOrEmpty(code));
        if (parameter.TryGetValueAs<Action>("OnContinue", out var next)) OnContinue += next;
        if (parameter.TryGetValueAs("IsOffline", out bool isOffline) && isOffline) ShowOffline();
    }

    private void ShowOffline()
    {
        problemSign?.SetActive(false);
        offlineSign?.SetActive(true);
        errorCodeRow?.SetActive(false);
        title?.TranslationSlug = "error.offline_title";
        continueLabel?.TranslationSlug = "error.try_again";
        label?.Value = App.Instance.Localization.GetTranslatedText("error.offline_text");
        this.DelayAction(ContinueWhenBack, LookAgain, loops: -1);
    }

    /// <summary>Then there is nothing left that the player would have to see to.</summary>
    private async void ContinueWhenBack()
    {
        if (await ApiManager.AnswersAsync() && this.IsAlive() && !IsClosing) CloseScene();
    }

    protected override IEnumerator<Wait> CloseRoutine()
    {
        for (var exit = base.CloseRoutine(); exit.MoveNext();) yield return exit.Current;
        var next = OnContinue;
        OnContinue = null;
        next?.Invoke();
    }
}
