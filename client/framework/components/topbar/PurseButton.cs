using System.Numerics;
using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>Shows how much the player has of one kind of money, and opens the shop on one of its tabs. Where there is no shop it only shows.</summary>
public abstract class PurseButton : DefaultButton
{
    protected const float Swollen = 1.05f;

    /// <summary>The sign that one can buy here.</summary>
    public SceneObject? plus;
    public SkinableText? amountLabel;

    private long _shownAmount, _countedTo;
    private Tween? _textTweener, _scaleTweener;

    public abstract Money Kind { get; }

    /// <summary>Where things of this kind fly to.</summary>
    public virtual Transform Goal => Transform;

    protected abstract string Tab { get; }
    protected abstract long Owned { get; }

    /// <summary>What is to be seen: all but what is still to come flying.</summary>
    protected long Balance => Math.Max(0, Owned - Purse.HeldBack(Kind));

    private static Purse Purse => App.Instance.Purse;

    protected override void OnCreate()
    {
        base.OnCreate();
        interactable = App.Instance.Scenes.Helper.HasShop;
        plus?.SetActive(interactable);
        Purse.Add(this);
        App.Instance.Data.User.KeepInformed(this, Follow);
        Jump();
    }

    protected override void OnDestroy()
    {
        if (App.Instance is not { Data: { } data } app) return;
        app.Purse.Remove(this);
    }

    protected override void ActualClick() => App.Instance.Scenes.Helper.ShowShop(Tab);

    protected virtual void Follow(UserData user)
    {
        if (Balance == _countedTo) ShowBalance();
        else if (Balance < _countedTo) Decrease();
        else if (Purse.IsLanding(Kind)) CountLanding();
        else Increase();
    }

    protected virtual void Increase() => Jump();
    protected virtual void Decrease() => Jump();

    /// <summary>Something begins to land.</summary>
    protected virtual void Shine() { }

    /// <summary>It shows a sum already that the player has.</summary>
    internal bool HasCounted(long sum) => _countedTo > Balance - sum;

    /// <summary>More is held back than before, or less.</summary>
    internal void Recount()
    {
        if (Balance == _countedTo) return;
        if (Purse.IsLanding(Kind) && Balance > _countedTo) CountLanding();
        else Jump();
    }

    /// <summary>What was shown already while the reward was on its way to the screen is counted as well, unless it has long been counted.</summary>
    internal void CountWhileLanding()
    {
        if (_shownAmount >= Balance) return;
        _countedTo = _shownAmount;
        CountLanding();
    }

    /// <summary>Each thing that lands gives the figure a little push.</summary>
    private void CountLanding()
    {
        const double push = 0.09;
        var (wait, last) = Purse.LandingOf(Kind);
        double seconds = last - wait;
        Rest();
        CountToBalance((float)seconds, wait);
        int pushes = Math.Max(1, (int)(seconds / push / 2)) * 2;
        Swell(push).SetLoops(pushes, LoopKind.Yoyo).SetDelay(wait).OnStart(() =>
        {
            Shine();
            if (Kind == Money.Chips) _ = Jukebox.PlayOneShot("sounds/sfx/chips_count", AudioManager.Channel.SFX, 0.6f, 1);
        });
    }

    protected Tween Swell(double seconds) => _scaleTweener = amountLabel!.Transform.ScaleTo(new Vector3(Swollen, Swollen, 1), seconds);

    protected Tween Shrink(double seconds) => _scaleTweener = amountLabel!.Transform.ScaleTo(1, seconds);

    protected void Rest()
    {
        _scaleTweener?.Kill();
        amountLabel!.Transform.LocalScale = Vector3.One;
    }

    protected void CountToBalance(float seconds, double wait = 0)
    {
        _textTweener?.Kill();
        Show(_countedTo);
        _textTweener = Tween.Count(_countedTo, Balance, seconds, value =>
        {
            if (this.IsAlive()) Show(value);
        }).SetDelay(wait);
        _countedTo = Balance;
    }

    /// <summary>A change that is under way gets there by itself; jumping ahead of it would flicker.</summary>
    protected void ShowBalance()
    {
        if (_scaleTweener is not { IsPlaying: true } && _textTweener is not { IsPlaying: true }) Show(Balance);
    }

    private void Jump()
    {
        _textTweener?.Kill();
        Rest();
        Show(_countedTo = Balance);
    }

    private void Show(long amount)
    {
        _shownAmount = amount;
        amountLabel!.Value = amount.ToChipString();
    }
}
