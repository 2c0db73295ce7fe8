using Source.Core.Data;

namespace Source.Events.RamsesBug.Components;

/// <summary>How much the player puts at stake, and what that can bring.</summary>
public sealed class RiskSettings : Component
{
    public DefaultButton? minus, plus;
    public SkinableText? betAmount, maxWinning;

    /// <summary>What is confirmed stays what it is, whatever becomes of the wallet.</summary>
    public bool IsConfirmed
    {
        get;
        set
        {
            field = value;
            Refresh(App.Instance.Data.User);
        }
    }

    protected override void OnCreate()
    {
        // The stake is a part of the wallet, so it changes with it.
        App.Instance.Data.User.KeepInformed(this, Refresh);
        Refresh(App.Instance.Data.User);
    }

    public void IncreaseRiskBet() => Step(1);
    public void DecreaseRiskBet() => Step(-1);

    private void Step(int way)
    {
        if (IsConfirmed) return;
        Event.Instance.RiskBetStep += way;
        Refresh(App.Instance.Data.User);
    }

    private void Refresh(UserData user)
    {
        if (IsConfirmed) return;
        var wall = Event.Instance;
        betAmount?.Value = wall.RiskBetAmount.ToChipString();
        maxWinning?.Value = Event.MaxWinAmountFromBetAmount(wall.RiskBetAmount).ToChipString();
        minus?.Disabled = wall.RiskBetStep == 0;
        plus?.Disabled = wall.RiskBetStep + 1 == Event.RiskBetStepsTotal;
    }
}
