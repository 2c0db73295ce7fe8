using Newtonsoft.Json;
using Source.Features.SpinBot.Network;
using Config = Source.Features.SpinBot.Network.Config;

namespace Source.Features.SpinBot;

/// <summary>What the backend has told of the bot, and what the player wants of the next run.</summary>
public sealed class SpinBotDataController
{
    /// <summary>None until the backend has answered.</summary>
    public Config? Config { get; private set; }
    public SpinBotStatus Status { get; private set; } = new();
    public Stats? Stats { get; private set; }
    public Conditions Conditions { get; } = new();

    public async Task RequestConfig()
    {
        if (await new ConfigRequest().ShareAsync() is not { Data: { Bets.Count: > 0, Spins.Count: > 0 } config }) return;
        Config = config;
        Log.Print("Config " + JsonConvert.SerializeObject(config), Feature.LogTag);
        (Conditions.Bet, Conditions.Spins) = (config.DefaultBet, config.DefaultSpin);
    }

    public async Task<bool> RequestGet()
    {
        if (await new GetRequest().RequestAsync() is not { } answer) return false;
        if (answer.Data != null) Stats = answer.Data.Stats;
        Status = answer.Data?.Slot ?? new SpinBotStatus();
        return true;
    }

    public async Task<bool> RequestStats()
    {
        if (await new StatsRequest().RequestAsync() is not { } answer) return false;
        Stats = answer.Data;
        return true;
    }

    /// <summary>False when the backend refused; then nothing has changed.</summary>
    public async Task<bool> StartSpinBot()
    {
        if (await new StartRequest(Conditions).RequestAsync() is not { } answer) return false;
        (Status, Stats) = (answer.Data ?? new SpinBotStatus(), null);
        Feature.ShowsSummary = true;
        Feature.Instance.TellUpdate(Status);
        return true;
    }

    /// <summary>False when the bot plays on.</summary>
    public async Task<bool> StopSpinBot()
    {
        var isStillHere = Conductor.Here();
        if (await new StopRequest().RequestAsync() is not { } answer) return false;
        Status = answer.Data ?? new SpinBotStatus();
        Feature.ShowsSummary = false;
        Feature.Instance.TellUpdate(Status);
        if (isStillHere()) Feature.Instance.ShowHistory(true);
        return true;
    }

    public void UpdateStatus(SpinBotStatusSocket news)
    {
        (Status.ChipsWon, Status.Spins, Status.Status) = (news.Won, news.Spins, news.Status);
        Status.SpinsRemaining = news.SpinsRemaining ?? Status.SpinsRemaining;
        // The summary of a run that ended while the player was elsewhere shows these.
        Stats = new Stats { Won = news.Won, Spins = news.Spins, FreeSpins = news.FreeSpins, Wins = news.Wins };
    }
}
