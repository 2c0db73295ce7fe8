/*
 * Keeps the sound addresses of the game's screen together and plays them through GameScene.JBox.
 * Callers hand an address from SfxMapping to Play or Stop; the two random methods choose a
 * numbered variant first and then take the same way.
 */
namespace Source.Events.RichSpoils.Scenes.Audio;

/// <summary>The sounds of the game's screen, by their addresses.</summary>
public static class SfxMapping
{
    private const string BaseAddress = "richspoils/sounds";

    public const string
        CaseSelectMusic = BaseAddress + "/case_select_music", DealMusic = BaseAddress + "/deal_music",
        ListMarker = BaseAddress + "/list_marker", CaseOpen = BaseAddress + "/case_open", CaseClose = BaseAddress + "/case_close",
        DealCar = BaseAddress + "/deal_car", DealCoinsKling = BaseAddress + "/deal_coin_kling", DealButtonWush = BaseAddress + "/deal_button_wush",
        DealDecideHmm = BaseAddress + "/deal_decide_hmm", DealCoinUpUp = BaseAddress + "/deal_coin_upup";

    /// <summary>
    /// The number goes in unchecked and counts from 1: CaseDrop(1) gives
    /// "richspoils/sounds/case_drop1".
    /// </summary>
    public static string CaseDrop(int index) => $"{BaseAddress}/case_drop{index}";
    public static string DealAcceptLaugh(int index) => $"{BaseAddress}/deal_accept_laugh{index}";
}

/// <summary>Plays them from anywhere on that screen; without it nothing is heard.</summary>
public static class SoundController
{
    /// <summary>
    /// Also the highest numbers in use: Next(3) gives 0 to 2, and the added 1 makes 1 to 3.
    /// </summary>
    private const int CaseDrops = 3, Laughs = 2;

    public static void Play(string sfxName) => GameScene.JBox?.PlayTrack(sfxName);
    public static void Stop(string sfxName) => GameScene.JBox?.StopTrack(sfxName);
    public static void PlayRandomCaseDrop() => Play(SfxMapping.CaseDrop(Random.Shared.Next(CaseDrops) + 1));
    public static void PlayRandomDealAcceptLaugh() => Play(SfxMapping.DealAcceptLaugh(Random.Shared.Next(Laughs) + 1));
}
