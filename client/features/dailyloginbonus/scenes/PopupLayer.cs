/*
 * Shows the sentence whose translation slug comes in the scene parameter; without a slug it closes
 * at once.
 */
namespace Source.Features.DailyLoginBonus.Scenes;

/// <summary>One sentence and OK.</summary>
public sealed class PopupLayer : SceneController
{
    public LocalizedText? popupDescription;

    private Action? _onTapOk;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs<string>("slug", out var slug))
        {
            CloseScene();
            return;
        }
        popupDescription!.TranslationSlug = slug;
        _onTapOk = parameter.GetValueAs<Action>("ok");
    }

    public void OnTapOk()
    {
        // A second tap while the layer is closing must not run the callback again.
        if (IsClosing) return;
        CloseScene();
        _onTapOk?.Invoke();
    }
}
