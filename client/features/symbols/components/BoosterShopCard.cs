/*
 * Shows one price point of a booster pack as a shop card and sells it. DisplayPricePoint comes
 * first: it fills the texts and keeps the pack and its price point, which Buy reads later. Buy
 * returns false before that. Otherwise it tries the joker bailout, then sends the request, and a
 * non-null answer leads to OnSuccessBuyResponse, which starts a GetRequest.
 */
using Source.Core.L10n;
using Source.Features.Symbols.Network.Request;
using Source.Features.Symbols.Scenes;

namespace Source.Features.Symbols.Components;

/// <summary>Some packs at one price.</summary>
public sealed class BoosterShopCard : Component
{
    public PackPicture? packHeadline;

    /// <summary>Gets one line for each benefit.</summary>
    public SkinableText? benefitList;
    public SkinableText? packAmount, jokerPrice;

    private BoosterPack? _booster;
    private BoosterPack.PricePoint? _pricePoint;

    /// <summary>
    /// The index must lie within the PricePoints of the pack.
    /// </summary>
    public void DisplayPricePoint(BoosterPack boosterPack, int index)
    {
        _booster = boosterPack;
        _pricePoint = boosterPack.PricePoints[index];
        packHeadline?.Show(boosterPack.BookTheme, _pricePoint.CardAmountPerPackage);
        jokerPrice?.Value = _pricePoint.JokerPrice.ToString();
        packAmount?.Value = _pricePoint.PackageAmount.ToCountText();
        var cards = new TextReplacement("amount", _pricePoint.CardAmountPerPackage.ToString());
        // With 3 packages of 5 cards the line gets amount 5 and amountPacks 3 under the plural
        // slug; with one package it gets the amount alone under the singular slug.
        if (_pricePoint.PackageAmount > 1) cards.AddOrReplace("amountPacks", _pricePoint.PackageAmount.ToString());
        AddBulletPoint(_pricePoint.PackageAmount > 1 ? "symbols.buy_bullet_packages" : "symbols.buy_bullet_package", cards);
        AddBulletPoint("symbols.buy_bullet_betsize", new TextReplacement("amount", boosterPack.BetSize.ToNarrowChipString()));
    }

    public void AddBulletPoint(string translationSlug, TextReplacement replacement)
    {
        if (benefitList == null) return;
        var line = benefitList.SceneObject.AddComponent<LocalizedText>();
        line.TranslationSlug = translationSlug;
        (line.Prefix, line.Suffix) = ("• <indent=6%>", "</indent>");
        line.SetReplacements(replacement);
    }

    public async Task<bool> Buy()
    {
        if (_booster == null || _pricePoint == null) return false;
        // When the bailout returns true, Buy ends with true and sends no request, so true alone
        // does not prove a purchase.
        if (App.Instance.Data.User.TryJokerBailout(_pricePoint.JokerPrice, () => { })) return true;
        var answer = await new BuyBoosterRequest(_booster.BookTheme, _pricePoint.PackageAmount).RequestAsync();
        // A null answer counts as a failure: nothing is refreshed and the caller gets false.
        if (answer != null) OnSuccessBuyResponse(answer);
        return answer != null;
    }

    /// <summary>The shop stays until the packs are there, so that a refusal is seen and can be tried again.</summary>
    public void Leave() => SceneObject.Scene?.GetSceneController()?.CloseScene();

    /// <summary>The packs are pushed, too; whoever has no connection for that gets them here.</summary>
    public static void OnSuccessBuyResponse(BaseResponse answer) => new GetRequest().Request();
}
