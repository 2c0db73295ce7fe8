namespace Engine;

/// <summary>Lets the player pull the body of this object about on a spring.</summary>
[Requires(typeof(Body))]
public sealed class PointerSpring : Component, IPressHandler, IDragHandler
{
    /// <summary>Swings a second: more is stiffer.</summary>
    public float Frequency = 4;
    public Listeners Grabbed = new(), Released = new();

    public void OnPointerDown(PointerEvent pointer)
    {
        Pull(pointer);
        Grabbed.Invoke();
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        GetComponent<Body>()!.LetGo();
        Released.Invoke();
    }

    public void OnBeginDrag(PointerEvent pointer) { }
    public void OnDrag(PointerEvent pointer) => Pull(pointer);
    public void OnEndDrag(PointerEvent pointer) { }

    private void Pull(PointerEvent pointer) => GetComponent<Body>()!.Pull(Pointers.ToWorld(pointer.Position, Box), Frequency);

    protected override void OnDisable() => GetComponent<Body>()?.LetGo();
}
