using System.Reflection;
using Benchmarks;
using Benchmarks.Economy;

if (args is [LobbyProgram.Switch, var what]) return LobbyProgram.Run(what);
if (args is [BackendCases.Switch]) return BackendCases.Run();
if (args is [MemoryCases.Switch]) return MemoryCases.Run();
if (args is [EconomyCases.Switch, .. var part]) return await EconomyCases.RunAsync(part);
if (args is ["economy", _, ..]) return EconomyCases.Show(args[1..]);

// Arguments choose cases by parts of their names; every class with a list of cases joins by itself.
BenchCase[] all = [.. typeof(BenchCase).Assembly.GetTypes().OrderBy(type => type.Name, StringComparer.Ordinal)
    .Select(type => type.GetField("All", BindingFlags.Public | BindingFlags.Static)?.GetValue(null))
    .OfType<IEnumerable<BenchCase>>().SelectMany(cases => cases)];
bool kept = true;
foreach (var test in all.Where(c => args.Length == 0 || args.Any(a => c.Name.Contains(a, StringComparison.OrdinalIgnoreCase))))
{
    double value = test.Measure();
    bool holds = value >= test.Least && value <= test.Limit;
    kept &= holds;
    var range = double.IsNegativeInfinity(test.Least) ? $"at most {test.Limit:0.##}" : $"{test.Least:0.##} to {test.Limit:0.##}";
    Console.WriteLine($"{(holds ? "ok  " : "MISS")} {value,8:0.00}  {range,-14} {test.Name}");
}
return kept ? 0 : 1;
