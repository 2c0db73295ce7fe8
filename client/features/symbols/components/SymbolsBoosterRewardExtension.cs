namespace Source.Features.Symbols.Components;

/// <summary>Shows a pack of cards that was won in the colours of its book.</summary>
public sealed class SymbolsBoosterRewardExtension : RewardPrefabExtension
{
    public PackPicture? pack;

    protected override void SetReward(RewardHelper.Reward reward)
    {
        // A pack without a book is one for the book that runs.
        var theme = reward.SerializedReward.SubType;
        if (string.IsNullOrEmpty(theme)) theme = Array.Find(Feature.Instance.Books, book => book.Status == Book.BookStatus.Active)?.Theme;
        pack?.Show(theme ?? "violet");
    }
}
