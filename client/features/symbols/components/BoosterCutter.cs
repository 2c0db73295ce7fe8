using System.Numerics;

namespace Source.Features.Symbols.Components;

/// <summary>
/// Cuts a pack open with one stroke. Both sides of a cut are copies of what was cut, each below a mask whose edge is the line; the
/// upper one falls off. The pack is open as soon as nothing covers one of its openings any more.
/// </summary>
public sealed class BoosterCutter : Component
{
    /// <summary>More than these are only crumbs, and each costs a copy.</summary>
    private const int MostPieces = 12;
    private const float MaskSize = 1400, OutOfView = -1000, BelowOpenings = 20;

    public Transform? boosterPack;

    /// <summary>What is cut, as large as its box.</summary>
    public SceneObject? piece;
    public LineVisualizer? lineVisualizerPrefab;

    /// <summary>Covered by the pack's top while it is closed.</summary>
    public Box[] openDetectors = [];
    public Listeners onCut = new(), onPackOpened = new();

    private readonly List<Piece> _pieces = [];
    private Camera? _sceneCamera;
    private Vector2 _mouseStart;
    private bool _contact, _denied, _isOpen;
    private int _uncoveredFor;

    /// <summary>One part of the pack, with its outline in its own space.</summary>
    private sealed record Piece(SceneObject Thing, Vector2[] Outline, bool IsLoose)
    {
        public bool Contains(Vector2 world)
        {
            var place = Thing.Transform.ToLocal(world);
            for (int i = 0; i < Outline.Length; i++)
                if (Side(Outline[i], Outline[(i + 1) % Outline.Length], place) < 0) return false;
            return true;
        }
    }

    public static bool IsTouchScreenDevice => Device.CurrentPlatform is Device.Platform.IOS or Device.Platform.Android;

    /// <summary>Only a full pack can be cut.</summary>
    public bool IsReady { get; set; }

    protected override void OnCreate()
    {
        // A pointer that rests on the pack means nothing yet.
        _denied = !IsTouchScreenDevice;
        var box = piece!.Box.Rect;
        _pieces.Add(new Piece(piece, [box.Min, new(box.Max.X, box.Min.Y), box.Max, new(box.Min.X, box.Max.Y)], IsLoose: false));
    }

    protected override void OnFrame()
    {
        foreach (var lost in _pieces.Where(part => part.IsLoose && part.Thing.Transform.Position.Y < OutOfView).ToArray())
        {
            _pieces.Remove(lost);
            lost.Thing.Destroy();
        }
        if (!IsReady) return;
        if (Pointers.Touches is [var finger, ..]) TouchSlice(finger);
        else if (!IsTouchScreenDevice) DesktopSlice();
    }

    /// <summary>A stroke has to begin beside the pack and ends when it leaves it.</summary>
    private void TouchSlice(PointerEvent finger)
    {
        var place = ToWorld(finger.Position);
        if (!finger.IsDown)
        {
            _contact = _denied = false;
            return;
        }
        if (finger.Position == finger.PressPosition) _denied = IsOnPack(place);
        if (!_denied) Follow(place);
    }

    /// <summary>The pointer cuts without any button.</summary>
    private void DesktopSlice()
    {
        var place = ToWorld(Pointers.MousePosition);
        if (!_denied) Follow(place);
        else if (!IsOnPack(place)) _denied = false;
    }

    private void Follow(Vector2 place)
    {
        if (IsOnPack(place))
        {
            if (!_contact) _mouseStart = place;
            _contact = true;
            return;
        }
        if (!_contact) return;
        _contact = false;
        Cut(_mouseStart, place);
    }

    /// <summary>For the keyboard, which has no hand: straight across, right below the openings.</summary>
    public void CutStraight()
    {
        if (!IsReady || _isOpen) return;
        var pack = piece!.Box;
        float height = openDetectors.Min(opening => pack.ToLocal(opening.ToWorld(opening.Rect.Min)).Y) - BelowOpenings;
        Cut(pack.ToWorld(new(pack.Rect.Min.X, height)), pack.ToWorld(new(pack.Rect.Max.X, height)));
    }

    private void Cut(Vector2 from, Vector2 to)
    {
        LinecastCut(from, to);
        RenderCutSlice(from, to);
        onCut.Invoke();
    }

    private Vector2 ToWorld(Vector2 pixel) => (_sceneCamera ??= SceneObject.GetComponentInParent<SceneLoader>()!.camera!).ScreenToWorld(pixel);

    private bool IsOnPack(Vector2 world) => _pieces.Exists(part => part.Contains(world));

    // ---- cutting

    /// <summary>Cuts all that the line between two places of the world runs through.</summary>
    public void LinecastCut(Vector2 lineStart, Vector2 lineEnd)
    {
        foreach (var part in _pieces.ToArray())
        {
            if (_pieces.Count >= MostPieces) return;
            var (from, to) = (part.Thing.Transform.ToLocal(lineStart), part.Thing.Transform.ToLocal(lineEnd));
            // The upper side lies to the left of a line that runs to the right.
            if (from.X > to.X) (from, to) = (to, from);
            var (upper, lower) = (Clip(part.Outline, from, to), Clip(part.Outline, to, from));
            if (upper.Length < 3 || lower.Length < 3) continue;
            var fallen = part.Thing.Copy(part.Thing.Parent);
            fallen.GetComponent<Body>()?.Destroy();
            fallen.Transform.Position = part.Thing.Transform.Position;
            fallen.Transform.Rotation = part.Thing.Transform.Rotation;
            Mask(part.Thing, from, to, isUpper: false);
            Mask(fallen, from, to, isUpper: true);
            _pieces[_pieces.IndexOf(part)] = part with { Outline = lower };
            _pieces.Add(new Piece(fallen, upper, IsLoose: true));
            // Nothing is in its way; it only has to fall.
            var body = fallen.AddComponent<Body>();
            (body.IsSensor, body.Velocity, body.Spin) = (true, new Vector2(Random.Shared.Next(-60, 61), 340), 24 * Random.Shared.Next(-5, 5));
        }
    }

    /// <summary>Puts all that the piece shows below a mask that ends at the line.</summary>
    private static void Mask(SceneObject thing, Vector2 from, Vector2 to, bool isUpper)
    {
        var content = thing.Children.ToArray();
        var mask = new SceneObject("mask", thing);
        mask.AddComponent<Mask>();
        mask.Box.Pivot = new Vector2(0.5f, isUpper ? 0 : 1);
        mask.Box.Size = new Vector2(MaskSize);
        mask.Transform.LocalPosition = new Vector3((from + to) / 2, 0);
        mask.Transform.LocalRotation = new Vector3(0, 0, MathF.Atan2(to.Y - from.Y, to.X - from.X) * 180 / MathF.PI);
        foreach (var child in content) child.SetParent(mask);
    }

    /// <summary>The part of an outline to the left of a line.</summary>
    private static Vector2[] Clip(Vector2[] outline, Vector2 from, Vector2 to)
    {
        var left = new List<Vector2>();
        for (int i = 0; i < outline.Length; i++)
        {
            var (a, b) = (outline[i], outline[(i + 1) % outline.Length]);
            float sideA = Side(from, to, a), sideB = Side(from, to, b);
            if (sideA >= 0) left.Add(a);
            if (sideA * sideB < 0) left.Add(Vector2.Lerp(a, b, sideA / (sideA - sideB)));
        }
        return [.. left];
    }

    /// <summary>Above 0 to the left of the line.</summary>
    private static float Side(Vector2 from, Vector2 to, Vector2 place) => (to.X - from.X) * (place.Y - from.Y) - (to.Y - from.Y) * (place.X - from.X);

    public void RenderCutSlice(Vector2 start, Vector2 end) => lineVisualizerPrefab!.Copy(SceneObject).Visualize(start, end);

    // ---- whether it is open

    protected override void OnFixedStep()
    {
        if (_isOpen) return;
        if (!Array.Exists(openDetectors, IsUncovered)) _uncoveredFor = 0;
        else if (++_uncoveredFor > 1) PackOpened();
    }

    private bool IsUncovered(Box detector)
    {
        var corners = new Vector2[4];
        detector.GetWorldCorners(corners);
        return !_pieces.Exists(part =>
        {
            var covered = Array.ConvertAll(corners, part.Thing.Transform.ToLocal);
            if (Side(covered[0], covered[1], covered[2]) < 0) Array.Reverse(covered);
            for (int i = 0; i < part.Outline.Length && covered.Length > 2; i++) covered = Clip(covered, part.Outline[i], part.Outline[(i + 1) % part.Outline.Length]);
            return covered.Length > 2;
        });
    }

    public void PackOpened()
    {
        _isOpen = true;
        onPackOpened.Invoke();
        var pack = boosterPack!;
        pack.MoveLocalTo(pack.LocalPosition + new Vector3(0, -1000, 0), 1).SetEase(Ease.InQuad);
    }
}
