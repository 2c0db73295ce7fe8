/*
 * Shows one ball whose look follows from two separate settings, its number and its type. Show sets
 * both and turns the slot on; Hit later changes the type and leaves the number, so a slot can be
 * filled first and light up once its number is drawn.
 */
namespace Source.Features.Orvanta.Components;

/// <summary>A place for a numbered pearl.</summary>
public sealed class BallSlot : Component
{
    public SkinableImage? ball;
    public SkinableText? ballText;
    public Material? glowMaterial;

    private BallTypeEnum _ballType;
    private int _number = -1;

    public enum BallTypeEnum { Empty = 0, Regular = 1, Glow = 2, Spun = 3 }

    public BallTypeEnum BallType
    {
        get => _ballType;
        set
        {
            _ballType = value;
            if (ball == null) return;
            ball.SceneObject.SetActive(value != BallTypeEnum.Empty);
            ball.Material = value == BallTypeEnum.Glow ? glowMaterial : null;
            // Empty keeps the last address, since the image is hidden then; Glow, for example,
            // gives orvanta/balls/glow.
            if (value != BallTypeEnum.Empty) ball.Address = "orvanta/balls/" + value.ToString().ToLowerInvariant();
            // The blue pearls are dark.
            ballText?.ColorAddress = value == BallTypeEnum.Spun ? "colors/ivory" : "colors/umber";
        }
    }

    /// <summary>-1 shows none.</summary>
    public int Number
    {
        get => _number;
        set
        {
            _number = value;
            ballText?.Value = value == -1 ? "" : value.ToString();
        }
    }

    public void Show(int number, BallTypeEnum type)
    {
        (Number, BallType) = (number, type);
        SceneObject.SetActive(true);
    }

    /// <summary>It turns into a hit before the player's eyes.</summary>
    public void Hit()
    {
        // WheelScene calls this after every spin for all numbers drawn so far, so without this
        // test earlier hits would punch again.
        if (BallType == BallTypeEnum.Glow) return;
        BallType = BallTypeEnum.Glow;
        ball?.Transform.PunchScale(new System.Numerics.Vector3(0.35f, 0.35f, 0), 0.45, 4, 0.4f);
    }
}
