using System.Numerics;

namespace Source.Features.Loyalty.Components;

/// <summary>Can be dragged about: directly, or on a spring, with weight.</summary>
public sealed class Grabbable : Component, IPressHandler, IDragHandler
{
    private const float Mass = 0.1f, Drag = 1, Frequency = 2;

    public bool isGrabbable = true;
    public bool useSpring;

    /// <summary>For the body that it gets while it hangs on the spring.</summary>
    public bool freezeRotation = true;
    public float gravityScale = 1;
    public string group = "";

    /// <summary>It falls when it is let go, and doesn't stay where it is.</summary>
    public bool keepRigidbodyOnRelease;
    public Listeners onGrabbed = new(), onReleased = new();

    private Camera? _camera;
    private Vector2 _pointer, _grabOffset, _start;
    private Body? _body;
    private bool _grabbed;

    public bool IsGrabbable { get => isGrabbable; set => isGrabbable = value; }

    public bool Grabbed
    {
        get => _grabbed;
        set
        {
            if (value == _grabbed) return;
            _grabbed = value;
            if (value)
            {
                _start = MouseXY;
                _grabOffset = Place - _start;
                if (useSpring) AddSpring();
                onGrabbed.Invoke();
            }
            else
            {
                if (useSpring) RemoveSpring();
                onReleased.Invoke();
            }
        }
    }

    /// <summary>How far the hand has come with it. On a soft spring the object itself is slower.</summary>
    public float Way => _grabbed ? (MouseXY - _start).Length() : 0;

    private Vector2 Place => new(Transform.Position.X, Transform.Position.Y);
    private Vector2 MouseXY => (_camera ??= SceneObject.Scene!.GetSceneLoader()!.camera!).ScreenToWorld(_pointer);

    public void OnPointerDown(PointerEvent pointer)
    {
        _pointer = pointer.Position;
        if (isGrabbable) Grabbed = true;
    }

    public void OnPointerUp(PointerEvent pointer) => Grabbed = false;
    public void OnBeginDrag(PointerEvent pointer) { }
    public void OnDrag(PointerEvent pointer) => _pointer = pointer.Position;
    public void OnEndDrag(PointerEvent pointer) { }

    protected override void OnFrame()
    {
        if (!_grabbed) return;
        if (useSpring) _body!.Pull(MouseXY, Frequency);
        else Transform.Position = new Vector3(MouseXY + _grabOffset, Transform.Position.Z);
    }

    private void AddSpring()
    {
        if (_body == null)
        {
            _body = SceneObject.AddComponent<Body>();
            (_body.Mass, _body.Drag, _body.KeepsUpright, _body.Gravity, _body.Group) = (Mass, Drag, freezeRotation, gravityScale, group);
            _body.Kind = BodyKind.Free; // takes all of it over
        }
        _body.Enabled = true;
        _body.Pull(MouseXY, Frequency);
    }

    private void RemoveSpring()
    {
        _body!.LetGo();
        if (!keepRigidbodyOnRelease) _body.Enabled = false;
    }

    protected override void OnDisable() => Grabbed = false;
}
