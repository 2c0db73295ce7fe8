using Microsoft.AspNetCore.Http;

namespace Backend.Core;

public enum Drop { Never, BeforeWork, AfterWork }

/// <summary>One way of misbehaving, for one path or, as "*", for all.</summary>
public sealed record Fault(string Path)
{
    public TimeSpan Delay { get; init; }
    public Drop Drop { get; init; }

    /// <summary>Answers with this status, and without doing the work.</summary>
    public int? Status { get; init; }

    /// <summary>Answers with this text, and without doing the work.</summary>
    public string? Body { get; init; }

    /// <summary>Does the work and then spoils its answer.</summary>
    public Func<string, string>? Spoil { get; init; }

    /// <summary>Lets this many requests pass first.</summary>
    public int Skip { get; init; }

    /// <summary>Ends after this many requests.</summary>
    public int Times { get; init; } = int.MaxValue;

    public static Fault Maintenance => new("*") { Body = """{"status":406}""" };

    /// <summary>Reads "heartbeat delay=2000 times=1"; a body comes last and may hold blanks.</summary>
    public static Fault Parse(string text)
    {
        var parts = text.Split(" body=", 2);
        var words = parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var fault = new Fault(words.FirstOrDefault() ?? throw Unreadable("nothing")) { Body = parts.ElementAtOrDefault(1) };
        return words.Skip(1).Aggregate(fault, (all, word) => word.Split('=', 2) switch
        {
            ["delay", var value] => all with { Delay = TimeSpan.FromMilliseconds(Number(value)) },
            ["drop", "before"] => all with { Drop = Drop.BeforeWork },
            ["drop", "after"] => all with { Drop = Drop.AfterWork },
            ["status", var value] => all with { Status = Number(value) },
            ["skip", var value] => all with { Skip = Number(value) },
            ["times", var value] => all with { Times = Number(value) },
            ["maintenance"] => all with { Body = Maintenance.Body },
            _ => throw Unreadable(word),
        });

        static int Number(string value) => int.TryParse(value, out var number) && number >= 0 ? number : throw Unreadable(value);
        static FormatException Unreadable(string word) => new(
            $"\"{word}\" is no part of a fault. A path comes first, then any of delay=<ms>, drop=before, drop=after, " +
            "status=<code>, maintenance, skip=<requests>, times=<requests>, and last body=<text>.");
    }
}

/// <summary>The faults in force. Tests add and clear them while the backend runs.</summary>
public sealed class FaultSwitch
{
    private readonly List<(Fault Fault, int[] Seen)> _faults = [];

    public FaultSwitch(IEnumerable<Fault> faults)
    {
        foreach (var fault in faults) Add(fault);
    }

    public void Add(Fault fault)
    {
        lock (_faults) _faults.Add((fault, [0]));
    }

    public void Clear()
    {
        lock (_faults) _faults.Clear();
    }

    internal async Task Apply(HttpContext http, Func<Task> work)
    {
        if (Next(http.Request.Path.Value!.Trim('/')) is not { } fault)
        {
            await work();
            return;
        }
        if (fault.Delay > TimeSpan.Zero) await Task.Delay(fault.Delay, http.RequestAborted);
        if (fault.Drop == Drop.BeforeWork)
        {
            http.Abort();
        }
        else if (fault.Status != null || fault.Body != null)
        {
            http.Response.StatusCode = fault.Status ?? 200;
            await http.Response.WriteAsync(fault.Body ?? "");
        }
        else if (fault.Drop == Drop.AfterWork || fault.Spoil != null)
        {
            var answer = await Capture(http, work);
            if (fault.Drop == Drop.AfterWork) http.Abort();
            else await http.Response.WriteAsync(fault.Spoil!(answer));
        }
        else
        {
            await work();
        }
    }

    private Fault? Next(string path)
    {
        lock (_faults)
        {
            Fault? first = null;
            foreach (var (fault, seen) in _faults)
            {
                if (fault.Path != "*" && !fault.Path.Trim('/').Equals(path, StringComparison.OrdinalIgnoreCase)) continue;
                var number = seen[0]++;
                if (number >= fault.Skip && number - fault.Skip < fault.Times) first ??= fault;
            }
            return first;
        }
    }

    private static async Task<string> Capture(HttpContext http, Func<Task> work)
    {
        var real = http.Response.Body;
        using var kept = new MemoryStream();
        http.Response.Body = kept;
        try
        {
            await work();
        }
        finally
        {
            http.Response.Body = real;
        }
        http.Response.ContentLength = null;
        return System.Text.Encoding.UTF8.GetString(kept.ToArray());
    }
}
