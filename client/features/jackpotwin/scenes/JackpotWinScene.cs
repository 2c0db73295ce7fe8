using Engine;
using Newtonsoft.Json.Linq;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Components.Misc;
using Source.Core;
using Source.Core.Network.Socket;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Utils;

namespace Source.Features.JackpotWin.Scenes;

/// <summary>Names the jackpot, counts it up and waits for the player. His tap sends the chips into the wallet.</summary>
public sealed class JackpotWinScene : SceneController
{
    private const double CountTime = 3, TapsCountAfter = 1;

    public LocalizedText? title;
    public SkinableText? game, amount;
    public SceneObject? hint;
    public ChipsStream? chips;

    private JObject? _wallet;
    private Tween? _counting;
    private bool _isCollected;

    public override void Initialize(SceneParameter parameter)
    {
        long won = parameter.GetValueAs<long>("chips");
        parameter.TryGetValueAs("wallet", out _wallet);
        var slug = "jackpotwin." + parameter.GetValueAs<string>("name");
        title?.TranslationSlug = App.Instance.Localization.KeyExists(slug) ? slug : "jackpotwin.grand";
        game?.Value = parameter.TryGetValueAs("game", out Game? played) ? played.Name : "";
        amount?.Value = "0";
        _counting = TavoUtils.NumberStreamEffect(0, won, (float)CountTime, value => amount?.Value = value.ToChipString());
        hint?.SetActive(false);
        this.DelayAction(() => hint?.SetActive(true), TapsCountAfter);
    }

    /// <summary>The first tap shows the whole sum and sends the chips off; the screen goes when they have landed.</summary>
    public void Collect()
    {
        if (_isCollected || hint is { ActiveSelf: false }) return;
        _isCollected = true;
        _counting?.Complete();
        hint?.SetActive(false);
        chips?.MakeItRain();
        TakeWallet();
        this.DelayAction(CloseScene, (chips?.time ?? 0) + 1);
    }

    private void TakeWallet()
    {
        if (_wallet != null) WalletParser.Apply(_wallet);
        _wallet = null;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _counting?.Kill();
        // However the screen went, the chips are the player's.
        if (App.Instance.IsAlive()) TakeWallet();
    }
}
