namespace Engine;

/// <summary>A moment in which pictures come at once. Asked from several threads.</summary>
internal struct Haste
{
    private const int Milliseconds = 150;
    private long _until;

    public readonly bool IsOn => Environment.TickCount64 < Volatile.Read(in _until);

    public void Begin() => Volatile.Write(ref _until, Environment.TickCount64 + Milliseconds);
}
