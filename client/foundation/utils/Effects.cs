using System.Numerics;
using Engine;
using Source.AssetManagement.Assets;

namespace Source.Utils;

/// <summary>Chips that fly to the wallet.</summary>
public static class Effects
{
    /// <summary>Up to 100 chips fly from one place to another.</summary>
    /// <param name="amount">How rich the stream is, from 0 to 1.</param>
    public static void ChipsStream(Vector3 start, Vector3 end, float amount = 0.5f, float transferTime = 2, bool flyLinear = false) =>
        Stream(Math.Clamp(amount, 0, 1) * 100, transferTime, () => ChipFly(start, end, flyLinear));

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

    public static void ChipFly(Vector3 start, Vector3 end, bool flyLinear = false, bool scale = true)
    {
        if (AddressableObjectPooler.Instance?.Spawn("chip", start, Vector3.Zero) is not { } chip) return;
        // A chip taken out of its flight must not be hidden by the end of the old one.
        Tween.KillAll(chip);
        chip.Transform.LocalScale = Vector3.One;

        float distance = Vector3.Distance(start, end), seconds = distance * 0.00125f, spread = distance * 0.25f;
        if (scale)
            chip.Transform.ScaleTo(1, seconds / 2).From(new Vector3(0.1f)).SetLoops(2, LoopKind.Yoyo)
                .OnComplete(() => chip.Transform.LocalScale = Vector3.One);

        var turn = new Vector3(0, 0, Random.Shared.Next(360));
        var spin = new Vector3(Random.Shared.Next(360, 720), 0, Random.Shared.Next(180)) * seconds;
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
