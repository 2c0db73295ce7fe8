/*
 * Climbs from the program's own folder to the repository, then does one of three jobs: "check"
 * looks for mistakes in the scenes, "sheet" with a file name writes a contact sheet, and anything
 * else builds the content into artifacts. Problems go to the error output and make the exit code
 * 1.
 */
using System.Diagnostics;
using ContentBuild;
using ContentBuild.Art;

// Run from anywhere in the repository: the folders are found from here upwards.
var root = new DirectoryInfo(AppContext.BaseDirectory);
while (root != null && !File.Exists(Path.Combine(root.FullName, "Pellora.slnx"))) root = root.Parent;
if (root == null)
{
    Console.Error.WriteLine("Start this inside the repository.");
    return 1;
}
var (content, output) = (Path.Combine(root.FullName, "content"), Path.Combine(root.FullName, "artifacts"));

// Only this exact argument counts; with a second one the content is built instead.
if (args is ["check"])
{
    var mistakes = SceneCheck.Run(content);
    foreach (var mistake in mistakes) Console.Error.WriteLine($"content/{mistake}");
    Console.WriteLine(mistakes.Count == 0 ? "All scenes are in order." : $"{mistakes.Count} mistakes.");
    return mistakes.Count == 0 ? 0 : 1;
}

if (args is ["sheet", var file])
{
    var fonts = Path.Combine(output, "fonts");
    Fonts.Fetch(fonts);
    ContactSheet.Write(content, fonts, file);
    return 0;
}

// With "first" no turn is taken, so this build does not queue behind another.
var onlyFirst = args is ["first"];
// Two at a time would draw everything twice. One whose content changed meanwhile ends by itself.
using var only = onlyFirst ? null : new Turn(output);
// Started after the turn is taken, so that getting it is not counted.
var time = Stopwatch.StartNew();
var builder = new Builder(content, output);
builder.Run(onlyFirst);
foreach (var problem in builder.Problems) Console.Error.WriteLine(problem);
Console.WriteLine(builder.Problems.Count > 0
    ? "The content was not built."
    : $"Content built in {time.Elapsed.TotalSeconds:0.0} s; {builder.Changed} files were made, {builder.Postponed} are left for later.");
return builder.Problems.Count > 0 ? 1 : 0;
