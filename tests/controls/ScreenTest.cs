/*
 * Gives the tests a display of known size and one canvas before their own code runs, so that a box
 * at 0,0 lies at 640,360 in the window.
 */
using System.Numerics;
using Engine;
using Tests.Engine;

namespace Tests.Controls;

/// <summary>A window of 1280x720 with one canvas over all of it.</summary>
public abstract class ScreenTest : WorldTest
{
    protected readonly Box Screen;

    protected ScreenTest()
    {
        Display.Resize(1280, 720);
        Screen = new SceneObject("screen").AddComponent<Canvas>().Box;
    }

    protected static Box Area(SceneObject parent, string name, float x, float y, float width, float height)
    {
        var box = new SceneObject(name, parent).Box;
        (box.AnchoredPosition, box.Size) = (new Vector2(x, y), new Vector2(width, height));
        // The hit area lets the pointer find the box.
        box.SceneObject.AddComponent<HitArea>();
        return box;
    }
}
