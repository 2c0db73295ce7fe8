namespace Source.Components.Touch;

/// <summary>Takes the pointer on its rectangle and draws nothing.</summary>
public class RayCastTarget : HitArea;
