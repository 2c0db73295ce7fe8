namespace Source.Features.JackpotBet;

/// <summary>A chip that can be laid down: the bet of every spin.</summary>
public sealed class BetOption : DefaultButton
{
    public SkinableText? label;
    public SkinableImage? buttonImage;

    /// <summary>What the chip stands in, with its shadow.</summary>
    public SceneObject? place;

    public void SetBetOption(long betAmount, bool isJackpot, bool isLocked)
    {
        label?.Value = betAmount.ToChipString();
        if (isJackpot) buttonImage?.Address = isLocked ? "jackpotbet/jackpot_button_locked" : "jackpotbet/jackpot_button";
        if (isLocked) Interactable = false;
    }

    protected override void ActualClick() => _ = Jukebox.PlayOneShot("jackpotbet/sounds/pick");

    public void Remove() => (place ?? SceneObject).Destroy();
}
