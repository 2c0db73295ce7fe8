using System.Numerics;
using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>The player's chips, counted up and down, and the way to buy more.</summary>
public class Wallet : PurseButton
{
    private const float Swollen = 1.05f;

    public SkinableText? amountLabel;

    /// <summary>The sheet plays only while this is seen.</summary>
    public SkinableImage? chipsIcon;
    public SkinableSpriteSheetAnimator? spriteAnimation;

    /// <summary>Lights up when there are more chips than before.</summary>
    public ImageFX? chipsFX;

    private long _currentChipsAmount, _shownAmount;
    private Tween? _textTweener, _scaleTweener;

    /// <summary>When the first of the chips that are on their way lands, and the last.</summary>
    private double _firstLands, _lastLands;
    private bool _isWaiting;

    public Box? AmountRt => amountLabel?.Box;
    public bool CanPlayChipsAnimation => chipsIcon?.SceneObject.ActiveInHierarchy == true;

    protected override string Tab => "chips";

    /// <summary>Where chips fly to.</summary>
    public Transform Goal => chipsIcon?.Transform ?? Transform;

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

    /// <summary>The wallet of a screen; if it has none, the one that is seen behind it. The top bar makes its parts only when it knows the window's shape.</summary>
    public static Wallet? FindSeen(Scene? scene) =>
        scene?.FindAll<Wallet>(includeInactive: false).FirstOrDefault()
        ?? Scene.Loaded.SelectMany(other => other.FindAll<Wallet>(includeInactive: false))
            .Where(wallet => wallet.SceneObject.GetComponentInParent<Canvas>()?.Root is { Camera: null or { SceneObject.ActiveInHierarchy: true } })
            .MaxBy(wallet => wallet.SceneObject.GetComponentInParent<Canvas>()!.Root.SortingOrder);

    /// <summary>Shows so many chips less until they come flying.</summary>
    public void HoldBack(long chips)
    {
        _textTweener?.Kill();
        Rest();
        Show(_currentChipsAmount = Balance - chips);
        _isWaiting = true;
    }

    /// <summary>What was held back does not come flying after all.</summary>
    public void ShowAll()
    {
        if (!_isWaiting || App.Instance is not { } app) return;
        _isWaiting = false;
        UpdateWallet(app.Data.User);
    }

    /// <summary>Chips are on their way: what they bring is counted while they land, whether it is known already or comes soon.</summary>
    public void CountWhileLanding(float first, float last)
    {
        bool isCounting = _isWaiting || _scaleTweener is { IsPlaying: true } || _textTweener is { IsPlaying: true };
        (_firstLands, _lastLands, _isWaiting) = (Time.Now + first, Time.Now + last, false);
        if (!isCounting || _shownAmount >= Balance) return;
        _currentChipsAmount = _shownAmount;
        Increase();
    }

    private void UpdateWallet(UserData user)
    {
        if (_isWaiting) return;
        if (spriteAnimation is { IsPlaying: false }) spriteAnimation.ShowLastFrame();
        if (user.WalletChips > _currentChipsAmount) Increase();
        else if (user.WalletChips < _currentChipsAmount) Decrease();
        else ShowBalance();
    }

    private float PlayTime => spriteAnimation?.PlayTime ?? 1;

    /// <summary>The figure swells, then counts while it shrinks back. A newer amount begins anew.</summary>
    private void Increase()
    {
        if (Time.Now < _lastLands)
        {
            CountChips();
            return;
        }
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

    /// <summary>Each chip that lands gives the figure a little push.</summary>
    private void CountChips()
    {
        const double push = 0.09;
        double wait = Math.Max(0, _firstLands - Time.Now), seconds = _lastLands - Time.Now - wait;
        Rest();
        CountToBalance((float)seconds, wait);
        int pushes = Math.Max(1, (int)(seconds / push / 2)) * 2;
        _scaleTweener = amountLabel!.Transform.ScaleTo(new Vector3(Swollen, Swollen, 1), push).SetLoops(pushes, LoopKind.Yoyo).SetDelay(wait).OnStart(() =>
        {
            if (CanPlayChipsAnimation) spriteAnimation?.Animate();
            chipsFX?.Play();
        });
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

    private void CountToBalance(float seconds, double wait = 0)
    {
        _textTweener?.Kill();
        Show(_currentChipsAmount);
        _textTweener = Tween.Count(_currentChipsAmount, Balance, seconds, value =>
        {
            if (this.IsAlive()) Show(value);
        }).SetDelay(wait);
        _currentChipsAmount = Balance;
    }

    // A change that is under way gets there by itself, and chips that are held back come flying; jumping ahead of either would flicker.
    private void ShowBalance()
    {
        if (!_isWaiting && _scaleTweener is not { IsPlaying: true } && _textTweener is not { IsPlaying: true }) Show(Balance);
    }

    private void Show(long amount)
    {
        _shownAmount = amount;
        amountLabel!.Value = amount.ToChipString();
    }
}
