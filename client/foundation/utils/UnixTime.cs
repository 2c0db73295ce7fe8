namespace Source.Utils;

/// <summary>The backend's timestamps: whole seconds since 1970 in 32 bits.</summary>
public static class UnixTime
{
    /// <summary>Tests set another one.</summary>
    internal static TimeProvider Clock { get; set; } = TimeProvider.System;

    public static int CurrentTime => unchecked((int)Clock.GetUtcNow().ToUnixTimeSeconds());

    /// <summary>A time of unknown kind counts as local.</summary>
    public static int ToTimestamp(DateTime time) =>
        unchecked((int)((time.ToUniversalTime().Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerSecond));

    public static DateTime TimestampToDateTime(int unixTimeStamp) => DateTime.UnixEpoch.AddSeconds(unixTimeStamp).ToLocalTime();

    public static DateTime ToDateTime(int unixTimeStamp) => TimestampToDateTime(unixTimeStamp);

    public static TimeSpan Difference(int timeStamp1, int timeStamp2) => TimeSpan.FromSeconds(Math.Abs((long)timeStamp1 - timeStamp2));

    /// <summary>Negative for a time still to come.</summary>
    public static TimeSpan TimePassedSince(int unixTimestamp) => TimeSpan.FromSeconds((long)CurrentTime - unixTimestamp);

    public static int FromMilliseconds(long milliseconds) => unchecked((int)(milliseconds / 1000));
}
