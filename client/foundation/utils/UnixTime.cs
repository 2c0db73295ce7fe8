namespace Source.Utils;

/// <summary>The backend's timestamps, whole seconds since 1970 in 32 bits, and the local times that the client reckons with.</summary>
/// <remarks>
/// Those keep one distance to UTC for the whole run, also where the player's clocks change to or from summer time: what lies
/// between two of them is always right. Who shows one as a date or a time of day uses <see cref="ToWallClock"/>, as "DateFormatted" does.
/// </remarks>
public static class UnixTime
{
    private static TimeSpan _offset = DateTimeOffset.Now.Offset;

    /// <summary>Tests set another one.</summary>
    internal static TimeProvider Clock
    {
        get;
        set => (field, _offset) = (value, value.GetLocalNow().Offset);
    } = SteadyClock.Instance;

    /// <summary>The device's time.</summary>
    public static DateTime Now => ToLocal(Clock.GetUtcNow().UtcDateTime);

    public static int CurrentTime => unchecked((int)Clock.GetUtcNow().ToUnixTimeSeconds());

    /// <summary>A time of unknown kind counts as local.</summary>
    public static int ToTimestamp(DateTime time) =>
        unchecked((int)((ToUtc(time).Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerSecond));

    public static DateTime TimestampToDateTime(int unixTimeStamp) => ToLocal(DateTime.UnixEpoch.AddSeconds(unixTimeStamp));

    /// <summary>What the clock on the player's wall shows at a local time.</summary>
    public static DateTime ToWallClock(DateTime time) =>
        time.Kind == DateTimeKind.Local ? TimeZoneInfo.ConvertTimeFromUtc(ToUtc(time), Clock.LocalTimeZone) : time;

    private static DateTime ToLocal(DateTime utc) => DateTime.SpecifyKind(utc + _offset, DateTimeKind.Local);
    private static DateTime ToUtc(DateTime time) => time.Kind == DateTimeKind.Utc ? time : DateTime.SpecifyKind(time - _offset, DateTimeKind.Utc);

    public static DateTime ToDateTime(int unixTimeStamp) => TimestampToDateTime(unixTimeStamp);

    public static TimeSpan Difference(int timeStamp1, int timeStamp2) => TimeSpan.FromSeconds(Math.Abs((long)timeStamp1 - timeStamp2));

    /// <summary>Negative for a time still to come.</summary>
    public static TimeSpan TimePassedSince(int unixTimestamp) => TimeSpan.FromSeconds((long)CurrentTime - unixTimestamp);

    public static int FromMilliseconds(long milliseconds) => unchecked((int)(milliseconds / 1000));
}
