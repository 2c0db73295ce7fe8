namespace Source.Components.TopBar;

/// <summary>The player's jokers, and the way to buy more.</summary>
public class WalletJoker : PurseButton
{
    public SkinableImage? icon;

    public override Money Kind => Money.Jokers;
    public override Transform Goal => icon?.Transform ?? Transform;

    protected override string Tab => "joker";
    protected override long Owned => App.Instance.Data.User.WalletJoker;
}
