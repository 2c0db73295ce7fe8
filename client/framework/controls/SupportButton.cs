using Source.Core.Frameworks;

namespace Source.Components.Touch;

/// <summary>Opens the chat with the support, unless the player may not use it.</summary>
public class SupportButton : DefaultButton
{
    protected override void OnCreate()
    {
        if (App.Instance.Data.User.SupportBlock) SceneObject.SetActive(false);
    }

    protected override void ActualClick() => FrameworkManager.Instance.FreshChat?.Show();
}
