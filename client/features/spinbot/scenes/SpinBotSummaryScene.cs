/*
 * Shows the controller's stored stats on opening and replaces them with each push until the scene
 * is destroyed. Both ways end in Show, which works out the stake itself, since neither source
 * carries it.
 */
using Source.Features.SpinBot.Network;

namespace Source.Features.SpinBot.Scenes;

/// <summary>What a run has brought, and still brings while the bot plays on.</summary>
public sealed class SpinBotSummaryScene : SceneController
{
    public SkinableText? legendaryWinsText, megaWinsText, bigWinsText, winsText, amountText;
    public LocalizedText? title, staked, freeSpins;

    public override void Initialize(SceneParameter parameter)
    {
        var stats = Feature.Instance.DataController!.Stats;
        // Missing stats count as zeros, which hides the lines for stake and free spins.
        Show(stats?.Wins, stats?.Won ?? 0, stats?.Spins ?? 0, stats?.FreeSpins ?? 0);
        SpinBotParser.StatusUpdate += OnStatusUpdate;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        SpinBotParser.StatusUpdate -= OnStatusUpdate;
    }

    private void OnStatusUpdate(SpinBotStatusSocket news) => Show(news.Wins, news.Won, news.Spins, news.FreeSpins);

    private void Show(Wins? wins, long won, long spins, long free)
    {
        // Free spins cost nothing: 100 spins, 20 of them free, at a bet of 50 make a stake of
        // 4000. Winning exactly that still earns the better title.
        long paid = (spins - free) * Feature.Instance.DataController!.Status.Bet;
        // He is proud only of what was worth it.
        title!.TranslationSlug = won >= paid ? "spinbot.summary" : "spinbot.summary_less";
        staked!.SceneObject.SetActive(paid > 0);
        staked.AddReplacement("amount", paid.ToChipString());
        legendaryWinsText!.Value = (wins?.Legendary ?? 0).ToCountText();
        megaWinsText!.Value = (wins?.Mega ?? 0).ToCountText();
        bigWinsText!.Value = (wins?.Big ?? 0).ToCountText();
        winsText!.Value = (wins?.Normal ?? 0).ToCountText();
        amountText!.Value = won.ToChipString();
        freeSpins!.SceneObject.SetActive(free > 0);
        freeSpins.AddReplacement("count", free.ToString());
    }
}
