using System.Numerics;
using Source.AssetManagement.Assets;

namespace Source.Utils;

/// <summary>Chips that fly over all screens. Places are those of the front screen; objects may lie on any.</summary>
public static class Effects
{
    private const float SecondsPerUnit = 0.00125f;

    /// <summary>Up to 100 chips fly from one place to another.</summary>
    /// <param name="amount">How rich the stream is, from 0 to 1.</param>
    public static void ChipsStream(Vector3 start, Vector3 end, float amount = 0.5f, float transferTime = 2, bool flyLinear = false) =>
        StreamAbove(Above(start), Above(end), amount, transferTime, flyLinear);

    /// <returns>When the first chip lands and when the last one does, in seconds from now.</returns>
    public static (float First, float Last) ChipsStream(Transform start, Transform end, float amount = 0.5f, float transferTime = 2, bool flyLinear = false)
    {
        return Stream("chip", start, end, (int)(Math.Clamp(amount, 0, 1) * 100), transferTime, flyLinear);
    }

    /// <summary>Things of one of the pools above all screens.</summary>
    /// <returns>When the first one lands and when the last one does, in seconds from now.</returns>
    public static (float First, float Last) Stream(string pool, Transform start, Transform end, int count, float transferTime, bool flyLinear = false)
    {
        var (from, to) = (Above(start), Above(end));
        Stream(count, transferTime, () => FlyAbove(from, to, flyLinear, scale: true, pool));
        float flight = Vector3.Distance(from, to) * SecondsPerUnit;
        return (flight, flight + transferTime);
    }

    /// <summary>Up to 500 chips, each from a random place on the upper edge of a box.</summary>
    public static void ChipsStreamFromSpread(
        Box startContainer, Vector3 end, float amount = 0.5f, float transferTime = 2, bool flyLinear = false, bool scale = true)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        startContainer.GetWorldCorners(corners);
        var (left, top, right, z) = (corners[0].X, corners[1].Y, corners[3].X, startContainer.Position.Z);
        Stream(Math.Clamp(amount, 0, 1) * 500, transferTime,
            () => ChipFly(new Vector3(Between(left, right), top, z), end, flyLinear, scale));
    }

    public static void ChipFly(Vector3 start, Vector3 end, bool flyLinear = false, bool scale = true) =>
        FlyAbove(Above(start), Above(end), flyLinear, scale);

    private static void StreamAbove(Vector3 start, Vector3 end, float amount, float seconds, bool flyLinear) =>
        Stream(Math.Clamp(amount, 0, 1) * 100, seconds, () => FlyAbove(start, end, flyLinear, scale: true));

    private static Vector3 Above(Vector3 place) =>
        App.Instance?.Scenes.FrontScreen?.Canvas is { } screen ? FlightLayer.PlaceOn(AddressableObjectPooler.Instance, place, screen) : place;

    /// <summary>Its middle: a box that sits in a corner has its own place there, too.</summary>
    private static Vector3 Above(Transform thing) => FlightLayer.PlaceOn(AddressableObjectPooler.Instance,
        thing is Box box ? new Vector3(box.ToWorld(box.Rect.Center), box.Position.Z) : thing.Position, thing.SceneObject.GetComponentInParent<Canvas>(includeInactive: true));

    private static void FlyAbove(Vector3 start, Vector3 end, bool flyLinear, bool scale, string pool = "chip")
    {
        if (AddressableObjectPooler.Instance?.Spawn(pool, start, Vector3.Zero) is not { } chip) return;
        // A chip taken out of its flight must not be hidden by the end of the old one.
        Tween.KillAll(chip);
        chip.Transform.LocalScale = Vector3.One;

        float distance = Vector3.Distance(start, end), seconds = distance * SecondsPerUnit, spread = distance * 0.25f;
        if (scale)
            chip.Transform.ScaleTo(1, seconds / 2).From(new Vector3(0.1f)).SetLoops(2, LoopKind.Yoyo)
                .OnComplete(() => chip.Transform.LocalScale = Vector3.One);

        var turn = new Vector3(0, 0, Random.Shared.Next(360));
        // One that turns through the frames of a sheet need not be narrowed as well.
        int tumble = chip.GetComponent<SpriteSheetAnimator>() == null ? Random.Shared.Next(360, 720) : 0;
        var spin = new Vector3(tumble, 0, Random.Shared.Next(180)) * seconds;
        chip.Transform.LocalRotation = turn;
        chip.Transform.RotateTo(turn + spin, seconds).SetEase(Ease.Linear);

        var middle = (start + end) / 2 + new Vector3(Between(-spread, spread) / 2, Between(-spread, spread) / 2, 0);
        if (!flyLinear) middle += SideOf(end - start) * spread;
        chip.Transform.MoveAlong([middle, end], seconds).SetEase(Ease.InOutQuad).OnComplete(() => chip.SetActive(false));
    }

    /// <summary>Across the flight and upwards, whichever way it goes.</summary>
    private static Vector3 SideOf(Vector3 flight)
    {
        var side = new Vector3(-flight.Y, flight.X, 0);
        if (side.Length() <= 1e-5f) return Vector3.Zero;
        return Vector3.Normalize(flight.X > 0 ? side : -side);
    }

    private static void Stream(float count, float seconds, Action spawn)
    {
        int spawned = 0;
        Tween.Count(0f, 1f, seconds, t =>
        {
            for (; spawned < (int)(t * count); spawned++) spawn();
        });
    }

    private static float Between(float min, float max) => min + (max - min) * Random.Shared.NextSingle();
}
