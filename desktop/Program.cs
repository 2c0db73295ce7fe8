using Desktop;
using Engine;

var options = Options.Read(args, out string error);
if (options == null || options.WantsHelp)
{
    if (error != "") Console.Error.WriteLine(error);
    Console.WriteLine(Options.Help);
    return options == null ? 2 : 0;
}

MainThread.Claim();
try
{
    if (options.Screen != null) return ScreenTool.Run(options);
    Window.Open("Pellora", options.Width, options.Height);
    SoundDevice.Open();
    Window.Run();
    SoundDevice.Close();
    return 0;
}
catch (WindowException e)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
