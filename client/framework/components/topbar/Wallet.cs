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

    protected override void OnCreate()
    {
        base.OnCreate();
        spriteAnimation?.onAnimationFinished.Add(() => Show(App.Instance.Data.User.WalletChips));
        _currentChipsAmount = App.Instance.Data.User.WalletChips;
        App.Instance.Data.User.Updated += UpdateWallet;
    }

    protected override void OnStart() => UpdateWallet(App.Instance.Data.User);

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Data.User.Updated -= UpdateWallet;
    }

    private void UpdateWallet(UserData user)
    {
        spriteAnimation?.ShowLastFrame();
        long amount = user.WalletChips;
        if (amount == _currentChipsAmount) Show(amount);
        else if (amount > _currentChipsAmount) Increase(amount);
        else
        {
            Count(amount, PlayTime / 2);
            _scaleTweener?.Kill();
            amountLabel!.Transform.LocalScale = Vector3.One;
        }
    }

    private float PlayTime => spriteAnimation?.PlayTime ?? 1;

    /// <summary>The figure swells, then counts while it shrinks back. A newer amount begins anew.</summary>
    private void Increase(long amount)
    {
        if (CanPlayChipsAnimation) spriteAnimation?.Animate();
        chipsFX?.Play();
        float step = PlayTime / 3;
        var label = amountLabel!.Transform;
        _scaleTweener?.Kill();
        label.LocalScale = Vector3.One;
        _scaleTweener = label.ScaleTo(new Vector3(Swollen, Swollen, 1), step).SetEase(Ease.OutBack).OnComplete(() =>
        {
            _scaleTweener = label.ScaleTo(1, step).SetEase(Ease.InBack).SetDelay(step);
            Count(amount, PlayTime);
        });
    }

    private void Count(long amount, float seconds)
    {
        _textTweener?.Kill();
        Show(_currentChipsAmount);
        _textTweener = Tween.Count(_currentChipsAmount, amount, seconds, value =>
        {
            if (this.IsAlive()) Show(value);
        });
        _currentChipsAmount = amount;
    }

    private void Show(long amount) => amountLabel!.Value = amount.ToChipString();
}
