/*
 * Plays each celebration from a chest in the lobby and follows it on the flight layer, where it
 * has to take the chest's size and place, send things flying and then vanish with its animator.
 */
using System.Numerics;
using Engine;
using Source.Components.Misc;
using Source.Components.Particles;
using Source.Core;
using Tests.Core;
using Tests.Play;

namespace Tests.Framework;

public class CelebrationTests
{
    [Theory]
    [InlineData("common/rain")]
    [InlineData("common/fountain")]
    public void ACelebrationPlaysAboveAllScreensAndGoesAway(string template)
    {
        using var world = new PlayWorld();
        var layer = Scene.FindAnywhere<FlightLayer>()!.SceneObject;
        var chest = new SceneObject("chest", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]).Box;
        (chest.Size, chest.AnchoredPosition) = (new(300, 200), new(-200, 50));
        // Kept as a task, since its beginning may need frames and only this test runs them.
        var begins = FlightLayer.CelebrateAsync(template, chest);
        ClientWorld.RunUntil(() => begins.IsCompleted);
        var animator = layer.GetComponentInChildren<AnimatorEngine>()!;
        Assert.Equal((new Vector2(300, 200), -200f), (animator.Box.Size, MathF.Round(animator.Transform.Position.X)));
        ClientWorld.RunUntil(() => animator.Flying > 5, 0.02);
        // Awaited only after something has flown, so an empty layer means the end and not a
        // missing start.
        ClientWorld.RunUntil(() => layer.Children.All(child => child.Name != "celebration"), 0.05);
        Assert.True(animator.IsDestroyed);
    }
}
