using Source.AssetManagement.Assets;

namespace Source.Components.Common;

/// <summary>Shows one reward: its picture, or a template that its feature brings.</summary>
public class RewardPrefab : Component
{
    /// <summary>A template for one kind of reward on this display only.</summary>
    public class CustomExtension
    {
        public string name = "";
        public RewardPrefabExtension? customPrefab;
    }

    public SkinableImage? icon;
    public SceneObject? extensionContent;
    public List<CustomExtension> customExtensions = [];

    private RewardHelper.Reward? _reward;
    private int _changes;

    public RewardHelper.Reward? Reward
    {
        get => _reward;
        set
        {
            if (value != null) Set(value);
        }
    }

    public void Set(RewardHelper.Reward? reward)
    {
        _reward = reward;
        _changes++;
        if (reward == null)
        {
            if (icon != null) icon.Address = "";
            ClearExtension();
            return;
        }
        if (reward.AssetType == RewardHelper.AssetTypes.Prefab) SetExtension(reward);
        else SetImage(reward, true);
        SetText(reward);
    }

    protected virtual void SetImage(RewardHelper.Reward reward, bool clearExtensionContent)
    {
        if (icon != null) (icon.Address, icon.KeepAspect, icon.Enabled) = (PictureOf(reward), true, true);
        if (clearExtensionContent) ClearExtension();
    }

    protected virtual void SetText(RewardHelper.Reward reward) { }

    /// <summary>Something that the client does not know yet is still a present.</summary>
    private static string PictureOf(RewardHelper.Reward reward)
    {
        if (AssetManager.DoesAddressableExist(reward.ImageAddress)) return reward.ImageAddress;
        Log.Warning($"No picture for the reward \"{reward.Key}\".", "rewards");
        return "rewards/gift";
    }

    public void SetIconMaterial(Material? material) => icon?.Material = material;

    private void ClearExtension()
    {
        if (extensionContent == null) return;
        extensionContent.DestroyChildren();
    }

    private async void SetExtension(RewardHelper.Reward reward)
    {
        ClearExtension();
        if (extensionContent == null)
        {
            Log.Breadcrumb("Reward Prefab Path: " + SceneObject.GetScenePath());
            Log.Error("Reward Prefab Extension was initialized without content transform.");
        }
        var container = extensionContent ?? SceneObject;
        int change = _changes;
        var custom = customExtensions.Find(extension => extension.name == reward.Key)?.customPrefab;
        // The plain picture stands in while the template is on its way, and stays when it never comes.
        if (custom == null) SetImage(reward, false);
        var addOn = custom != null
            ? custom.Copy(container)
            : await AssetManager.InstantiateSkinnedAssetAsync<RewardPrefabExtension>(reward.PrefabAddress, container, this);
        if (addOn == null) return;
        // Another reward, or the same once more, may have come while this one's template was on its way.
        if (!this.IsAlive() || _changes != change) addOn.SceneObject.Destroy();
        else Show(addOn, reward);
    }

    private void Show(RewardPrefabExtension addOn, RewardHelper.Reward reward)
    {
        if (addOn.ShouldReplaceRewardIcon && icon != null) icon.Enabled = false;
        else SetImage(reward, false);
        addOn.Reward = reward;
        addOn.Box.StretchToParent();
        if (extensionContent != null && icon != null) addOn.SceneObject.SiblingIndex = icon.SceneObject.SiblingIndex;
    }
}
