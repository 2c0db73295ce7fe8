/*
 * Sells cards for jokers. Load fetches the offers and shows a loader, a failure or the buttons; a
 * click buys the offer with the same index. After a purchase the feature fetches the new card and
 * opens it, and this scene closes.
 */
using Source.Features.ThreeLuckySymbols.Components;
using Source.Features.ThreeLuckySymbols.Network.Request;
using Source.Features.ThreeLuckySymbols.Network.Response;

namespace Source.Features.ThreeLuckySymbols.Scenes;

/// <summary>Three cards for jokers.</summary>
public sealed class BuyScene : SceneController
{
    public const string Address = "threeluckysymbolsjoker/scenes/buy";

    public OptionsButton[] options = [];
    public SceneObject? loader, failed, trouble;

    private GetOptionsResponse.Sale? _sale;
    private bool _isBuying;

    public override void Initialize(SceneParameter parameter) => Load();

    public void Load()
    {
        Show(isLoading: true);
        new GetOptionsRequest().Request(OnOptionsRequest, _ => Show(hasFailed: true));
    }

    private void Show(bool isLoading = false, bool hasFailed = false)
    {
        // The answer may arrive after the scene has been closed.
        if (!this.IsAlive()) return;
        loader?.SetActive(isLoading);
        failed?.SetActive(hasFailed);
        // While _sale is null the comparison is false, so no button shows; with two offers only
        // buttons 0 and 1 do.
        for (int i = 0; i < options.Length; i++) options[i].SceneObject.SetActive(i < _sale?.Options.Length);
    }

    private void OnOptionsRequest(GetOptionsResponse response)
    {
        _sale = response.Data;
        Show(hasFailed: _sale == null);
        foreach (var (button, option) in options.Zip(_sale?.Options ?? [])) button.Init(option.MaxChips, option.Price);
    }

    public void OnOptionButtonClicked(int id)
    {
        if (_isBuying || _sale == null || id >= _sale.Options.Length) return;
        var option = _sale.Options[id];
        // True ends the purchase here, before anything is sent.
        if (App.Instance.Data.User.TryJokerBailout(option.Price, () => { })) return;
        // Keeps a second click from buying again while the request runs; only a failure releases
        // it, since success closes the scene.
        _isBuying = true;
        trouble?.SetActive(false);
        new BuyRequest(option.Id).Request(OnBuyRequest, _ =>
        {
            if (!this.IsAlive()) return;
            _isBuying = false;
            trouble?.SetActive(true);
        });
    }

    private void OnBuyRequest(BuyResponse response)
    {
        // Runs even if the scene is gone, because the card has been bought and must still be
        // fetched.
        Feature.Instance.Init(isAskedByPlayer: true);
        if (this.IsAlive()) CloseScene();
    }
}
