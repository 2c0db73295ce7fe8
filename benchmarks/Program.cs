using Benchmarks;

if (args is [LobbyProgram.Switch, var what]) return LobbyProgram.Run(what);

// Arguments choose cases by parts of their names.
BenchCase[] all = [.. AssetCases.All, .. CoreCases.All, .. DrawingCases.All, .. FigureCases.All, .. LobbyCases.All, .. SceneCases.All, .. TweenCases.All, .. WebCases.All];
bool kept = true;
foreach (var test in all.Where(c => args.Length == 0 || args.Any(a => c.Name.Contains(a, StringComparison.OrdinalIgnoreCase))))
{
    double value = test.Measure();
    bool holds = value <= test.Limit;
    kept &= holds;
    Console.WriteLine($"{(holds ? "ok  " : "SLOW")} {value,8:0.00}  at most {test.Limit,-6:0.##} {test.Name}");
}
return kept ? 0 : 1;
