using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>The player's jokers, and the way to buy more.</summary>
public class WalletJoker : PurseButton
{
    public SkinableText? amountLabel;

    protected override string Tab => "joker";

    protected override void OnCreate()
    {
        base.OnCreate();
        App.Instance.Data.User.Updated += Show;
        Show(App.Instance.Data.User);
    }

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Data.User.Updated -= Show;
    }

    private void Show(UserData user) => amountLabel!.Value = user.WalletJoker.ToChipString();
}
