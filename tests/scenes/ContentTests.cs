/*
 * Checks the content on disk, then plays single screens from it or from text written in the test.
 * Three tests point the static SceneFiles.Source at a content source, let frames pass, compare
 * what the scene shows, and set the source to null at their end. One opens and leaves a hundred
 * screens through a helper and waits until the garbage collector has taken them.
 */
using System.Runtime.CompilerServices;
using ContentBuild;
using Engine;
using SkiaSharp;
using Tests.Engine;

namespace Tests.Scenes;

/// <summary>The real content: every scene file is in order, and a screen can be seen alone.</summary>
public class ContentTests : WorldTest
{
    [Fact]
    public void NoSceneFileHasAMistake()
    {
        var mistakes = SceneCheck.Run(Repository.Content);
        Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));
    }

    [Fact]
    public void APopupComesForwardAndGoesWithoutAWordOfItsOwn()
    {
        SceneFiles.Source = new FolderSource(Repository.Content);
        var popup = SceneFiles.Instantiate("common/popup", new SceneObject("screen").AddComponent<Canvas>().SceneObject);
        (float Alpha, float Scale, float Y) Look() => (popup.GetComponent<CanvasGroup>()!.Alpha, popup.Transform.LocalScale.X, popup.Box.AnchoredPosition.Y);
        // Read before a frame has run, so the entry animations must set their starting values
        // while the popup is being created.
        Assert.Equal((0, 0.92f, -16), Look());
        Frames(60);
        Assert.Equal((1, 1, 0), Look());
        Assert.Equal(1, popup.Find("body")!.GetComponent<CanvasGroup>()!.Alpha);
        // The exit tweens wait to be played. They don't mirror the entry: scale ends at 0.96
        // instead of 0.92, and Y stays at 0.
        foreach (var exit in popup.GetComponents<TweenAnimation>().Where(a => a.Id == "exit")) exit.Tween!.Play();
        Frames(60);
        Assert.Equal((0, 0.96f, 0), Look());
        SceneFiles.Source = null;
    }

    [Fact]
    public void AClosedScreenIsReallyGone()
    {
        SceneFiles.Source = new FolderSource(Repository.Content);
        var visits = Enumerable.Range(0, 100).Select(_ => Visit("samples/engine")).ToList();
        // What was still being loaded may hold its screen a moment longer.
        Assets.ContentWorld.RunUntil(() =>
        {
            // A WeakReference reports its target alive until a collection has taken it, so each
            // round collects before asking.
            GC.Collect();
            return !visits.Exists(visit => visit.IsAlive);
        });
        SceneFiles.Source = null;
    }

    /// <summary>
    /// Inlined into the caller, the locals load and root could stay reachable there and keep a
    /// screen alive.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static WeakReference Visit(string address)
    {
        var load = SceneLoad.Start(address);
        while (!load.IsDone) Frames(1);
        Frames(3);
        var root = load.Scene!.Roots[0];
        load.Unload();
        Frames(1);
        return new WeakReference(root);
    }

    [Fact]
    public void AScreenIsSavedWithItsSampleTheSameWayEachTime()
    {
        SceneFiles.Source = new TextSource(("test/screen", """
            <template>
              <image name="light" size="400 300" color="#FF0000"><TweenAnimation kind="scale" from="0" duration="1" /></image>
              <sample name="green"><change name="light" color="#00FF00" /></sample>
            </template>
            """));
        var files = new[] { Path.GetTempFileName(), Path.GetTempFileName() };
        foreach (var file in files) SingleScreen.SavePicture(file, "test/screen", "green", 1024, 576);
        using var picture = SKBitmap.Decode(files[0]);
        Assert.Equal((1024, 576), (picture.Width, picture.Height));
        // Lime shows that the sample's change was applied and the scaling from 0 was over. The
        // edge lies between 155 and 165 pixels from the middle, so the half width of 200 is drawn
        // at 0.775 to 0.825 of its size.
        Assert.Equal((SKColors.Lime, SKColors.Black), (picture.GetPixel(512 - 155, 288), picture.GetPixel(512 - 165, 288)));
        Assert.Equal(File.ReadAllBytes(files[0]), File.ReadAllBytes(files[1]));
        Assert.Empty(Scene.Loaded);
        foreach (var file in files) File.Delete(file);
        SceneFiles.Source = null;
    }
}
