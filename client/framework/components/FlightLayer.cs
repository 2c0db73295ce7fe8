using System.Numerics;
using Engine;
using Source.AssetManagement.Assets;
using Source.Core;

namespace Source.Components.Misc;

/// <summary>The canvas above all screens, where chips fly over whatever is open. It belongs to the application object and keeps the chips ready.</summary>
public sealed class FlightLayer : Component
{
    private const int AboveAllScreens = 30_000;
    private const string Chip = "common/chip";

    private AddressableObjectPooler? _pooler;

    protected override void OnCreate()
    {
        SceneObject.AddComponent<Canvas>().SortingOrder = AboveAllScreens;
        _pooler = SceneObject.AddComponent<AddressableObjectPooler>();
        App.AppStartupFinished += PrepareChips;
    }

    protected override void OnDestroy() => App.AppStartupFinished -= PrepareChips;

    /// <summary>Their template cannot be found before the content is known.</summary>
    private void PrepareChips()
    {
        if (!_pooler.IsAlive() || !AssetManager.DoesAddressableExist(Chip)) return;
        _pooler.pools.Add(new AddressableObjectPooler.Pool { tag = "chip", address = Chip, size = 120 });
        _ = _pooler.Initialize();
    }

    /// <summary>Where on a canvas something is seen that lies on another one: screens stand side by side in the world.</summary>
    public static Vector3 PlaceOn(Component? layer, Vector3 place, Canvas? canvas)
    {
        var way = CenterOf(layer?.SceneObject.GetComponentInParent<Canvas>(includeInactive: true)) - CenterOf(canvas);
        return place + new Vector3(way, 0);
    }

    private static Vector2 CenterOf(Canvas? canvas) => canvas?.Center ?? Vector2.Zero;
}
