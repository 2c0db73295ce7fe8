using System.Numerics;
using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Core;
using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>The player's chips, counted up and down, and the way to buy more.</summary>
public class Wallet : ShopButton
{
    private const float Swollen = 1.05f;

    public SkinableText? amountLabel;

    /// <summary>The sheet plays only while this is seen.</summary>
    public SkinableImage? chipsIcon;
    public SkinableSpriteSheetAnimator? spriteAnimation;

    /// <summary>Lights up when there are more chips than before.</summary>
    public ImageFX? chipsFX;

    private long _currentChipsAmount;
    private Tween? _textTweener, _scaleTweener;

    public Box? AmountRt => amountLabel?.Box;
    public bool CanPlayChipsAnimation => chipsIcon?.SceneObject.ActiveInHierarchy == true;

    protected override string Tab => "chips";

    private static long Balance => App.Instance.Data.User.WalletChips;

    protected override void OnCreate()
    {
        base.OnCreate();
        spriteAnimation?.onAnimationFinished.Add(ShowBalance);
        _currentChipsAmount = Balance;
        App.Instance.Data.User.Updated += UpdateWallet;
    }

    protected override void OnStart() => UpdateWallet(App.Instance.Data.User);

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Data.User.Updated -= UpdateWallet;
    }

    private void UpdateWallet(UserData user)
    {
        if (spriteAnimation is { IsPlaying: false }) spriteAnimation.ShowLastFrame();
        if (user.WalletChips > _currentChipsAmount) Increase();
        else if (user.WalletChips < _currentChipsAmount) Decrease();
        else ShowBalance();
    }

    private float PlayTime => spriteAnimation?.PlayTime ?? 1;

    /// <summary>The figure swells, then counts while it shrinks back. A newer amount begins anew.</summary>
    private void Increase()
    {
        float step = PlayTime / 3;
        Rest();
        _scaleTweener = amountLabel!.Transform.ScaleTo(new Vector3(Swollen, Swollen, 1), step).SetEase(Ease.OutBack).OnComplete(() =>
        {
            _scaleTweener = amountLabel.Transform.ScaleTo(1, step).SetEase(Ease.InBack).SetDelay(step);
            CountToBalance(PlayTime);
        });
        // Last: without frames the sheet ends at once.
        if (CanPlayChipsAnimation) spriteAnimation?.Animate();
        chipsFX?.Play();
    }

    private void Decrease()
    {
        CountToBalance(PlayTime / 2);
        Rest();
    }

    private void Rest()
    {
        _scaleTweener?.Kill();
        amountLabel!.Transform.LocalScale = Vector3.One;
    }

    private void CountToBalance(float seconds)
    {
        _textTweener?.Kill();
        Show(_currentChipsAmount);
        _textTweener = Tween.Count(_currentChipsAmount, Balance, seconds, value =>
        {
            if (this.IsAlive()) Show(value);
        });
        _currentChipsAmount = Balance;
    }

    // A change that is under way gets there by itself; jumping ahead of it would flicker.
    private void ShowBalance()
    {
        if (_scaleTweener is not { IsPlaying: true } && _textTweener is not { IsPlaying: true }) Show(Balance);
    }

    private void Show(long amount) => amountLabel!.Value = amount.ToChipString();
}
