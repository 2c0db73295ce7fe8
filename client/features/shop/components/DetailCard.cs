/*
 * Flips one flag per call and lets the content's animations and the button's picture follow it.
 */
namespace Source.Features.Shop.Components;

/// <summary>A card whose explanation slides over its picture.</summary>
public abstract class DetailCard : BaseCard
{
    private const string Animations = "detail";

    public SkinableImage? expandButton;
    public SceneObject? content;

    /// <summary>
    /// Only ToggleDetails changes it, so a subclass that wants the details shut must check it
    /// before toggling.
    /// </summary>
    protected bool AreDetailsShown { get; private set; }

    public virtual void ToggleDetails()
    {
        AreDetailsShown = !AreDetailsShown;
        content!.PlayChildrenAnimations(Animations, playCompletedBackwards: !AreDetailsShown);
        expandButton!.Address = AreDetailsShown ? "shop/extras_btn_close" : "shop/extras_btn_info";
    }
}
