/*
 * Measures in frames how the client behaves as screens come and go: how many pass from a tap to
 * the first redraw, how many until a popup stands open, and how far the slowest frames lie above
 * the median meanwhile. Each case makes its own Client, which prepares generated scenes, builds
 * the application without its start-up and waits for the lobby. Client.Run then drives the main
 * loop until a condition holds, and hands each frame's time to a Tour if it was given one.
 */
using System.Numerics;
using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Core.SceneManagement;
using Tests.Drawing;

namespace Benchmarks;

/// <summary>What players feel when screens come and go.</summary>
internal static class ScreenCases
{
    public static readonly BenchCase[] All =
    [
        new("screens: frames from a tap to the first answer on the screen", 1, FramesToAnswer),
        new("screens: frames from a tap until the screen it opens is seen", 5, FramesToScreen),
        new("screens: the slowest of 100 frames against the median, while screens of 300 objects open and close", 2, SlowFrames),
    ];

    /// <summary>Each popup has other texts and is opened once, as by a player who looks round.</summary>
    private const int Popups = 14;

    /// <summary>
    /// This string is not interpolated, so its braces stay in the text as the template's own places
    /// for picture and text, which each use element in a popup fills.
    /// </summary>
    private const string Tile = """
        <template picture="" text="">
          <image color="#342262" gradientColor="#1A1039" cornerRadius="14" shadowColor="#0602148C" shadowOffset="0 -6" shadowBlur="14">
            <skinableImage address="{picture}" autoSetNativeSize="false" size="44" pos="0 10" />
            <text fontSize="13" at="top" height="18">{text}</text>
            <image color="#0E0624" cornerRadius="8" at="bottom" height="18"><text fontSize="13">184,220</text></image>
          </image>
        </template>
        """;

    private const string Lobby = """
        <scene>
          <box name="root">
            <SceneLoader camera="#camera" canvas="#canvas" />
            <DefaultSceneController />
            <node name="camera"><Camera /></node>
            <box name="canvas"><Canvas camera="#camera" /><image color="#171030" /><image size="200"><DefaultButton clickSound="false" /></image></box>
          </box>
        </scene>
        """;

    /// <summary>
    /// The texts run on from popup to popup: number 2 shows Garden 100 to Garden 149. The fifty
    /// picture addresses are the same in all popups.
    /// </summary>
    private static string Popup(int number) => $"""
        <scene>
          <box name="root">
            <SceneLoader camera="#camera" canvas="#canvas" />
            <DefaultSceneController />
            <node name="camera"><Camera /></node>
            <box name="canvas">
              <Canvas camera="#camera" />
              <image color="#090418CC"><TweenAnimation kind="fade" from="0" duration="0.16" /><TweenAnimation id="exit" kind="fade" to="0" duration="0.16" /></image>
              <image color="#22154A" cornerRadius="28" size="1160 620">
                <CanvasGroup />
                <TweenAnimation kind="scale" from="0.92" duration="0.28" ease="outBack" />
                <TweenAnimation id="exit" kind="fade" to="0" duration="0.16" />
                <box margin="20">
                  <GridLayoutGroup cellSize="104 108" spacing="8 8" childAlignment="middleCenter" />
                  {string.Concat(Enumerable.Range(0, 50).Select(i => $"<use template='tile' picture='pictures/{i}' text='Garden {number * 50 + i}' />"))}
                </box>
              </image>
            </box>
          </box>
        </scene>
        """;

    /// <summary>A client whose pictures nobody sees.</summary>
    private sealed class Client : IDisposable
    {
        /// <summary>
        /// Field initialisers run before the constructor's body, so the content and the window
        /// exist before the application is built and asks for the lobby.
        /// </summary>
        private readonly BenchContent _content = new([("tile", Tile), ("lobby", Lobby), .. Enumerable.Range(0, Popups).Select(i => ($"popup{i}", Popup(i)))]);
        private readonly MemoryWindow _window = new(1280, 720);

        public Client()
        {
            AppScene.Build(Scene.Open("App"), [typeof(ScenesManager)], StartUp.Mode.SkipStartup);
            Loop.RunFrame(0);
            FontFace.Default = FontFace.Load("Label", Fonts.Read());
            Display.DrawingThreads = null;
            Display.PresentTo(_window);
            Scenes.ShowScene(ScenesManager.SceneType.Overlay, "lobby");
            // An open lobby is not enough: its controller must also have a loader with an order
            // index above 0. While either is null the pattern fails and the frames go on.
            Run(() => Scenes.IsSceneOpen("lobby") && Scenes.SceneHandles[0].Controller?.Loader is { OrderIndex: > 0 });
        }

        public static ScenesManager Scenes => App.Instance.Scenes;

        /// <summary>Runs frames at the speed of a screen until something is true.</summary>
        public static int Run(Func<bool> condition, Tour? tour = null)
        {
            // The condition is asked before each frame, so one that holds at once gives 0 and no
            // frame runs. The result is the number of frames it took.
            int frames = 0;
            for (; !condition(); frames++)
            {
                // Keeps a screen that never comes from hanging the benchmark: after 1,001 frames,
                // roughly 16 seconds or more, the wait ends with an exception.
                if (frames > 1000) throw new TimeoutException("The screen does not come.");
                int drawn = Display.DrawnFrames;
                double start = WorkTime.Now;
                Loop.RunFrame(1 / 60.0);
                // Taken before the sleep, so the pause does not count. After a frame of 5.3 ms the
                // sleep is 10 ms, as the fraction is cut off; after one of 16 ms or more there is
                // none.
                double milliseconds = WorkTime.Now - start;
                tour?.Add(milliseconds, Display.DrawnFrames > drawn);
                // What goes on beside the frames has the rest of each for itself, as in the window.
                if (milliseconds < 16) Thread.Sleep((int)(16 - milliseconds));
            }
            return frames;
        }

        public void Dispose()
        {
            // The display lets go of the window before the window is disposed.
            Display.PresentTo(null);
            _content.Dispose();
            _window.Dispose();
        }
    }

    /// <summary>What each frame of a visit took.</summary>
    private sealed class Tour
    {
        /// <summary>
        /// Every frame goes into the first list, and only those that raised the count of drawn
        /// frames into the second. The slowest are sought among the first, the median among the
        /// second.
        /// </summary>
        private readonly List<double> _all = [], _drawn = [];

        public void Add(double milliseconds, bool isDrawn)
        {
            _all.Add(milliseconds);
            if (isDrawn) _drawn.Add(milliseconds);
        }

        /// <summary>Frames in which nothing moves cost nothing and would make all others look slow.</summary>
        public double Slowest
        {
            get
            {
                // Sorts in place, so the order in which the frames ran is lost. At least one drawn
                // frame is needed, or the median below has nothing to read.
                _all.Sort();
                _drawn.Sort();
                // Up to 100 frames the index is that of the very slowest: 80 * 99 / 100 gives 79.
                // With 200 frames it is 198, the second slowest, so a single outlier drops out of
                // a longer tour.
                return _all[_all.Count * 99 / 100] / _drawn[_drawn.Count / 2];
            }
        }
    }

    /// <summary>
    /// Opens one popup, lets it stand, closes it and waits until it is gone, with the frames of all
    /// these phases in one tour. Waiting for the end also keeps the next visit from starting over a
    /// popup that is still fading.
    /// </summary>
    private static Tour Visit(int popup)
    {
        var tour = new Tour();
        Client.Scenes.ShowPopupScene($"popup{popup}");
        Client.Run(() => IsShown(popup), tour);
        int frames = 0;
        // The condition counts its own calls and comes true at the 21st, so exactly 20 frames run.
        Client.Run(() => frames++ == 20, tour);
        Client.Scenes.CloseCurrentPopupScene();
        Client.Run(() => !Client.Scenes.IsPopUpVisible(), tour);
        return tour;
    }

    /// <summary>
    /// The name alone would match a popup still on its way; it counts as shown once its loader's
    /// order index has reached 50.
    /// </summary>
    private static bool IsShown(int popup) =>
        Client.Scenes.SceneHandles.Exists(h => h.Controller is { Loader.OrderIndex: >= 50 } controller && controller.Name == $"popup{popup}");

    /// <summary>The quietest of several tours: others may use the machine, too.</summary>
    private static double SlowFrames()
    {
        using var client = new Client();
        // Popups 0 to 2 are opened without using their times, so that the costs of first use stay
        // out of the result.
        for (int i = 0; i < 3; i++) Visit(i);
        // Popups 3 to 13 give eleven tours. Min runs them one after the other and finishes before
        // the client is disposed.
        return Enumerable.Range(3, Popups - 3).Min(i => Visit(i).Slowest);
    }

    private static double FramesToScreen()
    {
        using var client = new Client();
        // The fewest frames of five openings count, each with a popup this client has not shown
        // before. Each is closed and gone before the next is asked for.
        return Enumerable.Range(0, 5).Min(i =>
        {
            Client.Scenes.ShowPopupScene($"popup{i}");
            int frames = Client.Run(() => IsShown(i));
            Client.Scenes.CloseCurrentPopupScene();
            Client.Run(() => !Client.Scenes.IsPopUpVisible());
            return frames;
        });
    }

    private static double FramesToAnswer()
    {
        using var client = new Client();
        // The tap takes the whole way through the input and the button, and the popup is opened by
        // the click.
        Scene.FindAnywhere<DefaultButton>()!.Clicked += () => Client.Scenes.ShowPopupScene("popup0");
        // Waits until nothing asks for a redraw, so that the next drawn frame can be put down to
        // the tap and not to something still moving in the lobby.
        Client.Run(() => !Redraw.IsNeeded);
        Input.PressPointer(new Vector2(640, 360));
        Input.ReleasePointer(new Vector2(640, 360));
        // Read after the tap but before any further frame, so the first frame drawn from here on
        // ends the count.
        int drawn = Display.DrawnFrames;
        int frames = Client.Run(() => Display.DrawnFrames > drawn);
        // Lets the popup finish opening before the client is disposed; these frames are not in the
        // result.
        Client.Run(() => IsShown(0));
        return frames;
    }
}
