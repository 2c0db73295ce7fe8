using System.Numerics;

namespace Source.Features.Symbols.Components;

/// <summary>A prize on the reel of the quick-win machine; the one that was won comes forward.</summary>
public sealed class SymbolsReward : RewardItem
{
    private const double Time = 0.5;

    public SceneObject? rays, particles;

    public void ShowToUser(SceneObject newParent)
    {
        SceneObject.SetParent(newParent);
        Transform.MoveLocalTo(Vector3.Zero, Time);
        Transform.ScaleTo(1.5f, Time).SetEase(Ease.OutBack);
        itemName?.SceneObject.SetActive(true);
        amount?.SceneObject.SetActive(true);
        rays?.SetActive(true);
        particles?.SetActive(true);
    }
}
