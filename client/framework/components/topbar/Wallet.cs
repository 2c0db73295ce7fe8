using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>The player's chips, counted up and down, and the way to buy more.</summary>
public class Wallet : PurseButton
{
    /// <summary>The sheet plays only while this is seen.</summary>
    public SkinableImage? chipsIcon;
    public SkinableSpriteSheetAnimator? spriteAnimation;

    /// <summary>Lights up when there are more chips than before.</summary>
    public ImageFX? chipsFX;

    public Box? AmountRt => amountLabel?.Box;
    public bool CanPlayChipsAnimation => chipsIcon?.SceneObject.ActiveInHierarchy == true;

    public override Money Kind => Money.Chips;
    public override Transform Goal => chipsIcon?.Transform ?? Transform;

    protected override string Tab => "chips";
    protected override long Owned => App.Instance.Data.User.WalletChips;

    private float PlayTime => spriteAnimation?.PlayTime ?? 1;

    protected override void OnCreate()
    {
        base.OnCreate();
        spriteAnimation?.onAnimationFinished.Add(ShowBalance);
    }

    protected override void OnStart() => Follow(App.Instance.Data.User);

    protected override void Follow(UserData user)
    {
        if (spriteAnimation is { IsPlaying: false }) spriteAnimation.ShowLastFrame();
        base.Follow(user);
    }

    /// <summary>The figure swells, then counts while it shrinks back. A newer amount begins anew.</summary>
    protected override void Increase()
    {
        float step = PlayTime / 3;
        Rest();
        Swell(step).SetEase(Ease.OutBack).OnComplete(() =>
        {
            Shrink(step).SetEase(Ease.InBack).SetDelay(step);
            CountToBalance(PlayTime);
        });
        // Last: without frames the sheet ends at once.
        Shine();
    }

    protected override void Shine()
    {
        if (CanPlayChipsAnimation) spriteAnimation?.Animate();
        chipsFX?.Play();
    }

    protected override void Decrease()
    {
        CountToBalance(PlayTime / 2);
        Rest();
    }
}
