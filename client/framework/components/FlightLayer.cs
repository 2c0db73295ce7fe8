using System.Numerics;
using Source.AssetManagement.Assets;
using Source.Components.Particles;

namespace Source.Components.Misc;

/// <summary>The canvas above all screens, where chips fly over whatever is open. It belongs to the application object and keeps them ready.</summary>
public sealed class FlightLayer : Component
{
    private const int AboveAllScreens = 30_000;

    /// <summary>What flies, and how many of it at once.</summary>
    private static readonly (string Tag, string Template, int Count)[] Things = [("chip", "common/chip", 120), ("joker", "common/joker", 24), ("trophy", "common/trophy", 24)];

    private AddressableObjectPooler? _pooler;

    protected override void OnCreate()
    {
        SceneObject.AddComponent<Canvas>().SortingOrder = AboveAllScreens;
        _pooler = SceneObject.AddComponent<AddressableObjectPooler>();
        App.AppStartupFinished += Prepare;
    }

    protected override void OnDestroy() => App.AppStartupFinished -= Prepare;

    /// <summary>Their templates cannot be found before the content is known.</summary>
    private void Prepare()
    {
        if (!_pooler.IsAlive()) return;
        foreach (var (tag, template, count) in Things)
            if (AssetManager.DoesAddressableExist(template)) _pooler.pools.Add(new AddressableObjectPooler.Pool { tag = tag, address = template, size = count });
        _ = _pooler.Initialize();
    }

    /// <summary>Plays a celebration above all screens ("common/rain", "common/fountain" or a template of your own with an animator) and takes it away afterwards.</summary>
    /// <param name="over">What it covers, on any screen; without it the whole window.</param>
    public static async Task CelebrateAsync(string template = "common/rain", Box? over = null)
    {
        if (Scene.FindAnywhere<FlightLayer>() is not { } layer) return;
        var box = new SceneObject("celebration", layer.SceneObject).Box;
        if (over == null) box.StretchToParent();
        else
        {
            box.Size = over.Size;
            var middle = new Vector3(over.ToWorld(over.Rect.Center), 0);
            box.Position = PlaceOn(layer, middle, over.SceneObject.GetComponentInParent<Canvas>(includeInactive: true));
        }
        var made = await AssetManager.InstantiateSkinnedAssetAsync(template, box.SceneObject);
        if (made?.GetComponentInChildren<AnimatorEngine>() is { } animator) animator.onComplete.Add(box.SceneObject.Destroy);
        else box.SceneObject.Destroy();
    }

    /// <summary>Where on a canvas something is seen that lies on another one: screens stand side by side in the world.</summary>
    public static Vector3 PlaceOn(Component? layer, Vector3 place, Canvas? canvas)
    {
        var way = CenterOf(layer?.SceneObject.GetComponentInParent<Canvas>(includeInactive: true)) - CenterOf(canvas);
        return place + new Vector3(way, 0);
    }

    private static Vector2 CenterOf(Canvas? canvas) => canvas?.Center ?? Vector2.Zero;
}
