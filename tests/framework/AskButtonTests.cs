/*
 * Drives ask buttons in a popup whose markup ties them by press and done to methods of
 * AskingScreen and AskingRow. Each test begins with Open, which fills the screen field that Button
 * and Tap read, then taps, settles the answer and compares counters after some frames. Ask puts a
 * new source into Answer with each question that does not go through Sends, so a test has to
 * settle Answer after the tap it belongs to.
 */
using Backend.Core;
using Engine;
using Source.Components.Touch;
using Source.Core;
using Source.Core.Network.Request;
using Source.Core.SceneManagement;
using Tests.Core;
using Tests.Play;

namespace Tests.Framework;

public sealed class AskButtonTests
{
    private const string Screen = """
        <scene>
          <popup-screen name="root" title="Ask">
            <AskingScreen />
            <ask-button name="first" label="Collect" icon="icons/gift" press="#root.Ask" done="#root.Celebrate" at="top" />
            <ask-button name="second" label="Double" press="#root.Ask" look="plum" at="bottom" />
            <box name="row"><AskingRow /><ask-button name="other" label="Another" press="#row.Ask" look="quiet" /></box>
          </popup-screen>
        </scene>
        """;

    private AskingScreen _screen = null!;

    private ClientWorld Open()
    {
        var world = new ClientWorld(new Dictionary<string, string>(PlayWorld.ReadLayouts()) { ["ask"] = Screen }) { Mode = StartUp.Mode.AwakeAfterStartup };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        App.Instance.Scenes.ShowPopupScene("ask");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<AskingScreen>() != null);
        _screen = ClientWorld.FindScreen<AskingScreen>()!;
        Pause();
        return world;
    }

    /// <summary>
    /// Twenty frames of 0.05 make one second, enough for a button to take a new click after a quick
    /// answer.
    /// </summary>
    private static void Pause()
    {
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
    }

    /// <summary>
    /// Finds inactive buttons too, and fails when a name is missing or occurs twice.
    /// </summary>
    private AskButton Button(string name) => _screen.SceneObject.Scene!.FindAll<AskButton>(includeInactive: true).Single(button => button.SceneObject.Name == name);

    /// <summary>
    /// A frame follows each click, so the same name given twice makes a quick double click and not
    /// one merged press.
    /// </summary>
    private void Tap(params ReadOnlySpan<string> buttons)
    {
        foreach (var name in buttons)
        {
            ScriptedInput.Click(Button(name).Box);
            ClientWorld.RunFrame();
        }
    }

    private bool IsTrouble => Button("first").HasTrouble;

    [Fact]
    public void OneQuestionIsAskedAtATimeAndOthersAreFree()
    {
        using var world = Open();
        // Four taps make two questions: the repeat and the tap on second find the question to root
        // still open, while other asks row and is free.
        Tap("first", "first", "second", "other");
        Pause();
        Assert.Equal((1, 1, true), (_screen.Asked, AskingRow.Asked, Button("first").IsAsking));
        _screen.Answer.SetResult(true);
        Pause();
        Assert.Equal((1, false, false), (_screen.Celebrated, Button("first").IsAsking, IsTrouble));
        Tap("second");
        Assert.Equal(2, _screen.Asked);
    }

    [Fact]
    public void ADoubleClickAsksOnceHoweverQuickTheAnswerIs()
    {
        using var world = Open();
        // The task is complete when the button gets it, so an open question cannot be what holds
        // back the second click; only the short time since the first one is left.
        _screen.Sends = static () => Task.FromResult(true);
        Tap("first", "first");
        Assert.Equal((1, false), (_screen.Asked, Button("first").IsAsking));
        Pause();
        Tap("first");
        Assert.Equal(2, _screen.Asked);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ANoIsToldAndTheButtonWorksAgain(bool throws)
    {
        using var world = Open();
        Tap("first");
        // Both ways have to end in trouble without a celebration, but only the exception may leave
        // its message among the lines of the world.
        if (throws) _screen.Answer.SetException(new InvalidOperationException("The answer makes no sense."));
        else _screen.Answer.SetResult(false);
        Pause();
        Assert.Equal((0, true, throws), (_screen.Celebrated, IsTrouble, world.Lines.Exists(line => line.Contains("The answer makes no sense."))));
        // The new question clears the trouble at once, before it has an answer of its own.
        Tap("first");
        Assert.Equal((2, false), (_screen.Asked, IsTrouble));
    }

    [Fact]
    public void OnlyTheButtonTellsOfARequestThatFailed()
    {
        using var world = Open();
        world.Backend.Faults.Add(new Fault("test/question") { Status = 503 });
        // The request asks for its error to be shown to the user, yet the count of popups must
        // stay at one, the asking popup itself.
        _screen.Sends = static async () => await new GenericRequest<BaseResponse>("test/question", showResponseErrorToUser: true).RequestAsync() != null;
        Tap("first");
        ClientWorld.RunUntil(() => !Button("first").IsAsking);
        Pause();
        Assert.Equal((true, 1), (IsTrouble, App.Instance.Scenes.CurrentPopupScenes.Count));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NothingHappensWhenTheScreenHasGone(bool answer)
    {
        using var world = Open();
        Tap("first");
        _screen.CloseScene();
        ClientWorld.RunUntil(() => !_screen.IsAlive());
        // Counted once the screen is gone, so that only what the late answer causes is searched
        // for errors.
        int lines = world.Lines.Count;
        _screen.Answer.SetResult(answer);
        Pause();
        Assert.Equal(0, _screen.Celebrated);
        Assert.DoesNotContain(world.Lines.Skip(lines), line => line.StartsWith("Error"));
    }
}

/// <summary>Its backend answers when the test says so.</summary>
public sealed class AskingScreen : SceneController
{
    public TaskCompletionSource<bool> Answer { get; private set; } = new();

    /// <summary>In the place of that answer.</summary>
    public Func<Task<bool>>? Sends { get; set; }
    public int Asked { get; private set; }
    public int Celebrated { get; private set; }

    public override void Initialize(SceneParameter parameter) { }

    public Task<bool> Ask()
    {
        Asked++;
        // With Sends set, Answer keeps its old source, and settling it would reach nobody who
        // asked.
        return Sends?.Invoke() ?? (Answer = new()).Task;
    }

    public void Celebrate() => Celebrated++;
}

/// <summary>Something in a list, with a question of its own.</summary>
public sealed class AskingRow : Component
{
    /// <summary>
    /// Static, so that tests can read it without finding the row; OnCreate sets it back, or the
    /// count would carry over from one test to the next.
    /// </summary>
    public static int Asked { get; private set; }

    protected override void OnCreate() => Asked = 0;

    public Task<bool> Ask()
    {
        Asked++;
        // Nobody holds the source, so this question stays open for the rest of the test.
        return new TaskCompletionSource<bool>().Task;
    }
}
