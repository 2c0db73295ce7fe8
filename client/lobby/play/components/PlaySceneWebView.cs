/*
 * Adds to a native web view what a running game needs: room at the left edge, page styles injected
 * as load scripts, a starting volume and the window's played flag. PlayScene copies it from a
 * prefab for each game, sets the teaser space and the scroll fix, and loads the address
 * afterwards.
 */
using System.Numerics;

namespace Source.Features.Play.Components;

/// <summary>The page of the running game.</summary>
public class PlaySceneWebView : NativeWebView
{
    private const float TabTeaserWidth = 120;
    private const string BlackBackground = "document.getElementById('gamecontainer').style.background = 'black'";
    private const string DefaultScrollFix = "document.body.style.overflow = 'hidden';";

    /// <summary>Games of one publisher set their own styles late, so theirs must outrank them.</summary>
    private const string GamomatScrollFix =
        "\n" +
        "                var styleElement = document.createElement('style');\n" +
        "                styleElement.innerText = `\n" +
        "                  body {\n" +
        "                    overflow: hidden !important;\n" +
        "                    height: 100%;\n" +
        "                  }\n" +
        "                `;\n" +
        "                document.head.appendChild(styleElement);\n" +
        "            ";

    private bool _makeSpaceForTabTeasers;

    /// <summary>Teasers stand at the left edge.</summary>
    public bool MakeSpaceForTabTeasers
    {
        get => _makeSpaceForTabTeasers;
        set
        {
            // This moves only the box; PlayScene calls Resize afterwards so that the page follows.
            _makeSpaceForTabTeasers = value;
            AdjustOffsetLeft();
        }
    }

    protected override void OnCreate()
    {
        AdjustOffsetLeft();
        AddPageLoadScript(BlackBackground);
        // Just the starting value: PlayScene then fades it between zero and this volume, depending
        // on whether music is heard.
        Volume = AudioManager.Instance.SlotsVolume;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Window.IsPlayed = true;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Window.IsPlayed = false;
    }

    /// <summary>
    /// A notch of 40 with teasers gives 40 + 120 = 160, without them 40. The lower offset is kept.
    /// </summary>
    public void AdjustOffsetLeft() =>
        Box.OffsetMin = new Vector2(Device.NotchWidth + (MakeSpaceForTabTeasers ? TabTeaserWidth : 0), Box.OffsetMin.Y);

    public void EnableDefaultScrollFix() => AddPageLoadScript(DefaultScrollFix);
    /// <summary>
    /// Removal passes the same text that was added, so both must use one constant.
    /// </summary>
    public void DisableDefaultScrollFix() => RemovePageLoadScript(DefaultScrollFix);
    public void EnableGamomatScrollFix() => AddPageLoadScript(GamomatScrollFix);
    public void DisableGamomatScrollFix() => RemovePageLoadScript(GamomatScrollFix);
}
