/*
 * Names the relative server paths for login, collecting a reward, and asking about, carrying out
 * or refusing the unlocking of a day.
 */
namespace Source.Features.DailyLoginBonus.Network;

public static class ApiEndPoints
{
    public const string UserLogin = "daily-login-bonus/userLogin";
    public const string CollectReward = "daily-login-bonus/collectReward";
    public const string RefuseUnlock = "daily-login-bonus/refuseUnlock";
    public const string CanUnlock = "daily-login-bonus/canUnlockDay";
    public const string UnlockDay = "daily-login-bonus/unlockDay";
}
