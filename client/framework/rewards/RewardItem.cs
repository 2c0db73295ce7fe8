namespace Source.Components.Common;

/// <summary>A reward with its amount and its name.</summary>
public class RewardItem : RewardPrefab
{
    public bool swapNameWithAmount, showNameAfterAmount, showNameInAmountIfZero;

    /// <summary>Whole words and numbers in place of the short form.</summary>
    public bool longAmount;
    public bool addAmountBeforeNameOnlyChips;
    public SkinableText? amount, itemName;

    protected override void SetText(RewardHelper.Reward reward)
    {
        if (reward.IsFreeSpins && extensionContent != null)
        {
            // Their picture says how many there are.
            SetNameText(App.Instance.Localization.GetTranslatedText(string.IsNullOrEmpty(reward.SerializedReward.SubType) ? "specialspins.anywhere" : reward.TranslationSlug));
            SetAmountText(App.Instance.Localization.GetTranslatedText("specialspins.bet", new("bet", reward.AmountText)));
            return;
        }
        var amountText = longAmount ? reward.AmountText : reward.AmountTextShort;
        if (amountText == "0" || reward.IsPass) amountText = "";
        var name = reward.Name;
        var nameText = addAmountBeforeNameOnlyChips && reward.Key == "chips" ? $"{amountText} {name}".Trim() : name;
        // The name stands once: either in its own place or in that of the amount.
        bool isNameAlone = reward.IsPass && itemName == null;
        // It is longer than any amount.
        if (isNameAlone) amount?.Wrap = true;
        if (amountText == "" && (showNameInAmountIfZero || isNameAlone)) (amountText, nameText) = (name, "");
        else if (showNameAfterAmount) amountText = $"{amountText} {name}".Trim();
        if (swapNameWithAmount)
        {
            SetAmountText(name);
            SetNameText(amountText == name ? "" : amountText);
        }
        else
        {
            SetAmountText(amountText == nameText ? "" : amountText);
            SetNameText(nameText);
        }
    }

    public void SetAmountText(string newText) => amount?.Value = newText;
    public void SetNameText(string newText) => itemName?.Value = newText;
}
