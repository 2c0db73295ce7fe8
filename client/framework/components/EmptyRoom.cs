namespace Source.Components.Common;

/// <summary>Shows the title picture while there is nothing that a popup could lie on, as before and after a failed start.</summary>
public sealed class EmptyRoom : Component
{
    protected override void OnCreate()
    {
        if (App.Instance is { Scenes.HasScreen: true }) SceneObject.SetActive(false);
        else SceneFiles.Instantiate("loading/title", SceneObject);
    }
}
