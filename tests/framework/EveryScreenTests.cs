using Engine;
using Source.AssetManagement.Assets;
using Source.Core;
using Source.Core.SceneManagement;
using Tests.Core;
using Tests.Play;

namespace Tests.Framework;

/// <summary>All screens of the repository, also those to come.</summary>
public class EveryScreenTests
{
    private static ScenesManager Manager => App.Instance.Scenes;

    /// <summary>Without parameters some have nothing to show; those must leave by themselves.</summary>
    [Fact]
    public void EveryScreenOpensAndClosesAndLeavesNothing()
    {
        using var world = new PlayWorld();
        var screens = new Dictionary<string, WeakReference>();
        var addresses = SceneFiles.Source!.Addresses.Where(AssetManager.DoesSceneExist).Where(a => !Manager.IsSceneOpen(a)).ToArray();
        Assert.NotEmpty(addresses);
        foreach (var address in addresses)
        {
            Visit(address, screens);
        }
        // A browser that is still starting for a closed screen holds it until then.
        for (var patience = new Patience(20); screens.Values.Any(screen => screen.IsAlive) && patience.Wait(10);)
        {
            ClientWorld.RunFrame(0.1);
            GC.Collect();
        }
        Assert.Empty(screens.Where(screen => screen.Value.IsAlive).Select(screen => screen.Key));
    }

    private static void Visit(string address, Dictionary<string, WeakReference> screens)
    {
        Manager.ShowPopupScene(address, null, scene => screens[address] = new WeakReference(scene));
        ClientWorld.RunUntil(() => screens.ContainsKey(address) || !Manager.IsSceneOpen(address), 0.05);
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
        Manager.CloseScene(address);
        ClientWorld.RunUntil(() => !Manager.IsSceneOpen(address) && OnlyBaseScenesAreOpen(), 0.05);
    }

    /// <summary>A screen may lead on to others.</summary>
    private static bool OnlyBaseScenesAreOpen()
    {
        if (Manager.SceneHandles.Count == 2) return true;
        Manager.CloseCurrentPopupScene();
        Manager.CloseCurrentOverlayScene(false);
        return false;
    }
}
