/*
 * Swaps the rank picture and plays its animation only when the place differs from the last one; 0
 * means none is shown, so after Reset the same place appears anew.
 */
namespace Source.Events.Competition2Shared.Components;

/// <summary>The player's place as a rosette.</summary>
[Requires(typeof(SkinableImage))]
public sealed class Place : Component
{
    private int _currentPlace;

    public void SetPlace(int place)
    {
        if (place == _currentPlace) return;
        _currentPlace = place;
        GetComponent<SkinableImage>()!.Address = "slotrace/game_ui/src_rank" + place;
        SceneObject.SetActive(true);
        SceneObject.PlayChildrenAnimations("place");
    }

    public void Reset()
    {
        _currentPlace = 0;
        GetComponent<SkinableImage>()!.Address = "";
        SceneObject.SetActive(false);
    }
}
