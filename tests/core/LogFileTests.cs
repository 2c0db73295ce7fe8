/*
 * Checks that the log file keeps breadcrumbs and errors, folds repeats, hides secrets and stays
 * within a size limit. Each LogFile is disposed before its files are read, so that all lines are
 * written by then.
 */
using Engine;
using Source.Core;
using TavoNative;

namespace Tests.Core;

public class LogFileTests
{
    [Fact]
    public void TheFileTellsWhatHappenedWithoutSecretsAndStaysSmall()
    {
        var folder = Directory.CreateTempSubdirectory("pellora-log-").FullName;
        // A static switch, so it is turned back on in the finally block for the tests that follow.
        LogConsole.WriteToTerminal = false;
        try
        {
            using (new LogFile(folder, longest: 20_000))
            {
                Log.Breadcrumb("Scene open", new() { ["Address"] = "shop" });
                // The first is written in full and the other 99 are summed up.
                for (int i = 0; i < 100; i++) Log.Error("the same");
                Log.Error(new InvalidOperationException("""broke at https://a.b/c?token=12345 with {"sessionId":"67890"}"""));
            }
            var text = File.ReadAllText(folder + "/pellora.log");
            Assert.Contains("Scene open (Address: shop)", text);
            Assert.Contains("99 more times", text);
            Assert.Contains("broke at https://a.b/c?******", text);
            Assert.DoesNotContain("12345", text);
            Assert.DoesNotContain("67890", text);

            // The messages alone come to more than 25,000 characters, so one file of 20,000 cannot
            // hold them. Three full files make 60,000, which leaves some room below the limit
            // checked, and the newest lines stay in pellora.log.
            using (new LogFile(folder, longest: 20_000))
                for (int i = 0; i < 3000; i++) Log.Warning($"line {i}");
            Assert.Equal(3, Directory.GetFiles(folder).Length);
            Assert.True(Directory.GetFiles(folder).Sum(file => new FileInfo(file).Length) < 70_000);
            Assert.Contains("line 2999", File.ReadAllText(folder + "/pellora.log"));
        }
        finally
        {
            LogConsole.WriteToTerminal = true;
            Directory.Delete(folder, recursive: true);
        }
    }
}
