using Source.Components.UI;

namespace Source.Features.JokerBailout;

/// <summary>
/// Shown when something costs more jokers than the player has; <c>UserData.TryJokerBailout</c> opens it.
/// Its button leads to the jokers in the shop.
/// </summary>
public sealed class JokerBailoutScene : SceneController
{
    public ConfirmButton? button;

    /// <summary>How many the player has.</summary>
    public SkinableText? jokers;

    private Action? _callback;

    private static SceneHelper Helper => App.Instance.Scenes.Helper;

    public override void Initialize(SceneParameter parameter)
    {
        _callback = parameter.GetValueAs<Action>("callback");
        jokers?.Value = ((long)App.Instance.Data.User.WalletJoker).ToChipString();
        button!.Clicked += ButtonOnClick;
        // Without a shop there is nothing to promise.
        if (!Helper.HasShop) button.label?.TranslationSlug = "jokerbailout.later";
    }

    private void ButtonOnClick()
    {
        if (IsClosing) return;
        if (Helper.HasShop) Helper.ShowShop("joker");
        _callback?.Invoke();
        CloseScene();
    }
}
