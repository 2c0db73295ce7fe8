using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Core.SceneManagement;
using Source.Utils;

namespace Source.Components.Scenes;

/// <summary>Tells the player what went wrong. What follows runs once the popup has closed, however it was closed.</summary>
public class ErrorScene : SceneController
{
    public SkinableText? label, errorCodeLabel;

    /// <summary>Shows only when there is a code.</summary>
    public SceneObject? errorCodeRow;

    public Action? OnContinue { get; set; }

    public override void Initialize(SceneParameter parameter)
    {
        if (label != null) label.Value = parameter.GetValueAs<string>("ErrorMessage") ?? "";
        parameter.TryGetValueAs<string>("ErrorMessageCode", out var code);
        if (errorCodeLabel != null) errorCodeLabel.Value = code ?? "";
        errorCodeRow?.SetActive(!string.IsNullOrEmpty(code));
        if (parameter.TryGetValueAs<Action>("OnContinue", out var next)) OnContinue += next;
    }

    protected override IEnumerator<Wait> CloseRoutine()
    {
        for (var exit = base.CloseRoutine(); exit.MoveNext();) yield return exit.Current;
        var next = OnContinue;
        OnContinue = null;
        next?.Invoke();
    }
}
