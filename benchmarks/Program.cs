using System.Diagnostics;
using System.Reflection;
using Benchmarks;
using Benchmarks.Economy;

const string OneCase = "--case";

if (args is [LobbyProgram.Switch, var what]) return LobbyProgram.Run(what);
if (args is [BackendCases.Switch]) return BackendCases.Run();
if (args is [MemoryCases.Switch]) return MemoryCases.Run();
if (args is [EconomyCases.Switch, .. var part]) return await EconomyCases.RunAsync(part);
if (args is ["economy", _, ..]) return EconomyCases.Show(args[1..]);

// What the client says is no result.
var results = Console.Out;
Console.SetOut(Console.Error);

// Arguments choose cases by parts of their names; every class with a list of cases joins by itself.
BenchCase[] all = [.. typeof(BenchCase).Assembly.GetTypes().OrderBy(type => type.Name, StringComparer.Ordinal)
    .Select(type => type.GetField("All", BindingFlags.Public | BindingFlags.Static)?.GetValue(null))
    .OfType<IEnumerable<BenchCase>>().SelectMany(cases => cases)];
if (args is [OneCase, var name]) return Measure(all.First(c => c.Name == name)) ? 0 : 1;

// No case may end the others or leave them anything behind: each has a process of its own.
var longest = TimeSpan.FromMinutes(30);
var chosen = all.Where(c => args.Length == 0 || args.Any(a => c.Name.Contains(a, StringComparison.OrdinalIgnoreCase))).ToList();
var missed = chosen.FindAll(test =>
{
    if (test.StartsPrograms) return !Measure(test);
    var start = BenchCase.Again(OneCase, test.Name);
    start.RedirectStandardError = true;
    using var program = Process.Start(start)!;
    var remarks = program.StandardError.ReadToEndAsync();
    bool hasEnded = program.WaitForExit(longest);
    if (hasEnded && program.ExitCode == 0) return false;
    if (!hasEnded)
    {
        program.Kill(entireProcessTree: true);
        results.WriteLine($"FAIL {test.Name}: has not ended after {longest.TotalMinutes} minutes.");
    }
    // What the client said meanwhile may explain a failure. Beside lines that hold it is noise.
    if (remarks.Wait(TimeSpan.FromSeconds(5))) Console.Error.Write(remarks.Result);
    return true;
});
results.WriteLine($"{chosen.Count - missed.Count} of {chosen.Count} hold.{string.Concat(missed.Select(test => "\n  not: " + test.Name))}");
return chosen.Count > 0 && missed.Count == 0 ? 0 : 1;

bool Measure(BenchCase test)
{
    double value;
    try
    {
        value = test.Measure();
    }
    catch (Exception e)
    {
        results.WriteLine($"FAIL {test.Name}: {e}");
        return false;
    }
    bool holds = value >= test.Least && value <= test.Limit;
    var range = double.IsNegativeInfinity(test.Least) ? $"at most {test.Limit:0.##}" : $"{test.Least:0.##} to {test.Limit:0.##}";
    results.WriteLine($"{(holds ? "ok  " : "MISS")} {value,8:0.00}  {range,-14} {test.Name}");
    return holds;
}
