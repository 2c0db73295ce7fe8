/*
 * Plays image effects, number streams and panel fades on a world whose time moves only through
 * Frames, and reads the state between frames. An effect puts its own material on the image while
 * it runs, so most tests compare the image's material with _own to see whether the effect still
 * holds it. Tests that run no frames check what happens within the call itself.
 */
using Engine;
using Source.Utils;
using Tests.Engine;

namespace Tests.Foundation;

public class EffectTests : WorldTest
{
    private readonly Image _image;
    private readonly Material _own = new("own");

    public EffectTests()
    {
        _image = new SceneObject("image").AddComponent<Image>();
        _image.Material = _own;
    }

    /// <summary>
    /// Reads whatever material the image carries at that moment, so it is only usable while there
    /// is one.
    /// </summary>
    private float Glow => _image.Material!.GetFloat(ImgFX.GlowIntensity);

    [Fact]
    public void GlowRisesAndFallsAndGivesTheMaterialBack()
    {
        // With a linear ease the pulse can be read at its quarters: 0.25, 0.5 and 0.25 after 0.5,
        // 1 and 1.5 seconds, and at 2 seconds the image has its own material again.
        _image.Glow(ease: Ease.Linear);
        Frames(1, 0.5);
        Assert.Equal(0.25f, Glow, 0.001f);
        Frames(1, 0.5);
        Assert.Equal(0.5f, Glow, 0.001f);
        Frames(1, 0.5);
        Assert.Equal(0.25f, Glow, 0.001f);
        Frames(1, 0.5);
        Assert.Same(_own, _image.Material);
    }

    [Fact]
    public void SecondEffectReplacesTheFirst()
    {
        _image.Flash();
        Frames(3, 0.1);
        // Shine starts after 0.3 seconds of Flash. At its end the image must get _own and not the
        // material that Flash had put there.
        _image.Shine();
        Assert.Equal(ImgFX.SHINESHADER, _image.Material!.Shader);
        Frames(30, 0.1);
        Assert.Same(_own, _image.Material);
    }

    [Fact]
    public void GreyStaysUntilItIsFadedBack()
    {
        _image.Flash();
        _image.FadeToGrey();
        Frames(20, 0.1);
        var grey = _image.Material!;
        Assert.Equal((ImgFX.GREYSCALESHADER, 1f), (grey.Shader, grey.GetFloat(ImgFX.GreyscaleAmount)));
        // Greying a grey image again must keep the same material instance.
        _image.FadeToGrey();
        Assert.Same(grey, _image.Material);

        // A passing effect on a grey image gives back the grey material when stopped, because that
        // is what the image wore before.
        _image.Glow();
        _image.StopFX();
        Assert.Same(grey, _image.Material);

        // A button that is switched on and off again in one frame.
        _image.FadeFromGrey();
        // The later call wins: the amount must end at 1 and not be pulled down by the fade that
        // began just before.
        _image.FadeToGrey();
        Frames(20, 0.1);
        Assert.Equal(1, _image.Material!.GetFloat(ImgFX.GreyscaleAmount));

        _image.FadeFromGrey();
        Frames(20, 0.1);
        Assert.Null(_image.Material);
    }

    [Fact]
    public void StoppingMayWaitForTheEndOfThePulse()
    {
        // Loops of -1 repeat until stopped. The stop comes at 0.6 seconds, the effect is still
        // there at 1.6 and gone by 2.4, which fits the end of a 2 second pulse.
        _image.Glow(loops: -1);
        Frames(6, 0.1);
        _image.StopFX(waitForComplete: true);
        Frames(10, 0.1);
        Assert.NotSame(_own, _image.Material);
        Frames(8, 0.1);
        Assert.Same(_own, _image.Material);
    }

    [Fact]
    public void EffectsOfLostImagesEnd()
    {
        int errors = 0;
        // Counts error lines only. The event is static, so the handler has to be removed in the
        // finally block or it would go on counting for later tests.
        void Hear(LogLevel level, string text, object? about) => errors += level == LogLevel.Error ? 1 : 0;
        TestLog.LineWritten += Hear;
        try
        {
            var button = new SceneObject("button").AddComponent<Image>();
            button.FadeToGrey();
            button.SceneObject.Destroy();
            Frames(5);
            Assert.Equal(0, errors);
            var before = Scene.Active;
            var screen = Scene.Active = Scene.Open("screen");
            new SceneObject("light").AddComponent<Image>().Glow();
            screen.Unload();
            Scene.Active = before;
            Frames(5);
            Assert.Equal(0, errors);
            // An endless glow that loses its image logs one error, unlike the grey fade and the
            // unloaded scene above. Starting a glow on the destroyed image logs the second one
            // within the call.
            _image.Glow(loops: -1);
            _image.SceneObject.Destroy();
            Frames(5);
            Assert.Equal(1, errors);
            _image.Glow();
            Assert.Equal(2, errors);
        }
        finally
        {
            TestLog.LineWritten -= Hear;
        }
    }

    [Fact]
    public void NumbersEndExactlyAtTheirTarget()
    {
        var seen = new List<long>();
        // The target has no exact double; the nearest one is 10^18, one too high. The last value
        // must therefore be the target itself and not the result of an interpolation. The sorted
        // comparison below shows that the numbers do not fall on the way.
        TavoUtils.NumberStreamEffect(0, 999_999_999_999_999_999, 1, seen.Add);
        Frames(12, 0.1);
        Assert.Equal(999_999_999_999_999_999, seen[^1]);
        Assert.Equal(seen.Order(), seen);

        int calls = 0;
        TavoUtils.WeightedCallbackSequence(3, 1, Ease.Linear, () => calls++);
        Frames(6, 0.1);
        Assert.Equal(1, calls);
        Frames(6, 0.1);
        Assert.Equal(3, calls);
    }

    [Fact]
    public void FadedPanelIsHiddenAndReadyToShowAgain()
    {
        var panel = new SceneObject("panel").AddComponent<CanvasGroup>();
        panel.Alpha = 0.8f;
        panel.FadeAndDeactivate();
        Frames(7, 0.1);
        // The second call comes in the middle of the first fade. The panel is still active after
        // 1.4 seconds, and the alpha it gets back is 0.8, not the lower value it had when the
        // second call came.
        panel.FadeAndDeactivate();
        Frames(7, 0.1);
        Assert.True(panel.SceneObject.ActiveSelf);
        Frames(6, 0.1);
        Assert.Equal((false, 0.8f), (panel.SceneObject.ActiveSelf, panel.Alpha));
    }

    [Fact]
    public void WithoutTimeGreyComesAndGoesAtOnce()
    {
        _image.FadeToGrey(0);
        Assert.Equal(1, _image.Material!.GetFloat(ImgFX.GreyscaleAmount));
        _image.FadeFromGrey(0);
        Assert.Null(_image.Material);
        // Fading back must leave the amount of ImgFX.GreyscaleMaterial at 1.
        Assert.Equal(1, ImgFX.GreyscaleMaterial.GetFloat(ImgFX.GreyscaleAmount));
    }
}
