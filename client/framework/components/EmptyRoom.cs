using Engine;
using Source.Core;

namespace Source.Components.Common;

/// <summary>Shows only while there is nothing that a popup could lie on, as before and after a failed start.</summary>
public sealed class EmptyRoom : Component
{
    protected override void OnCreate() => SceneObject.SetActive(App.Instance is not { Scenes.HasScreen: true });
}
