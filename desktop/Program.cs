/*
 * Reads the options, then runs the game or a single screen and returns its exit code; help gives
 * 0, a listed failure 1, and a command line that makes no sense 2.
 */
using Desktop;
using Engine;
using Source.Core;

LogConsole.JoinTerminal();
Options options;
try
{
    options = Options.Read(args);
}
catch (FormatException e)
{
    Console.Error.WriteLine($"{e.Message}\n\n{Options.Help}");
    return 2;
}
if (options.WantsHelp)
{
    Console.WriteLine(Options.Help);
    return 0;
}

MainThread.Claim();
if (options.Language is { } language) Device.LanguageCode = language;
try
{
    return options.Screen != null ? ScreenTool.Run(options) : Game.Run(options);
}
catch (Exception e) when (e is WindowException or ContentException or TimeoutException or IOException or UnauthorizedAccessException)
{
    LogConsole.Error(e.Message);
    return 1;
}
