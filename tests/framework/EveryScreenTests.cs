using System.Numerics;
using Backend.Core;
using Engine;
using Source.AssetManagement.Assets;
using Source.Components.Common;
using Source.Core;
using Source.Core.SceneManagement;
using Tests.Core;
using Tests.Features;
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
        // Without its feature, or below its level, a screen leaves at once, and nobody sees what is wrong with it.
        using var world = new PlayerWorld(60, [.. AppScene.Features]);
        var screens = new Dictionary<string, WeakReference>();
        var open = new List<string>();
        var addresses = SceneFiles.Source!.Addresses.Where(AssetManager.DoesSceneExist).Where(a => !Manager.IsSceneOpen(a)).ToArray();
        Assert.NotEmpty(addresses);
        foreach (var address in addresses)
        {
            Visit(address, screens, open);
        }
        Assert.Empty(open.Except(WithoutWayOut));
        // A browser that is still starting for a closed screen holds it until then.
        for (var patience = new Patience(20); screens.Values.Any(screen => screen.IsAlive) && patience.Wait(10);)
        {
            ClientWorld.RunFrame(0.1);
            GC.Collect();
        }
        Assert.Empty(screens.Where(screen => screen.Value.IsAlive).Select(screen => screen.Key));
    }

    /// <summary>
    /// The rooms themselves, the cover that whoever plays a video takes away, the update without which nobody may go on, and the way into
    /// the lounge, which begins the client anew.
    /// </summary>
    private static readonly string[] WithoutWayOut = ["lobby/scenes/lobby", "play/scenes/play", "highroller/scenes/highrollerlobby", "highroller/scenes/highrollerplay",
        "common/scenes/videoad", "update-reminder/scenes/updatereminder", "highroller/scenes/highrollerbecame"];

    [Fact]
    public void EveryScreenLeadsBackWhenNothingIsAnswered()
    {
        using var world = new PlayerWorld(60, [.. AppScene.Features]);
        world.Client.Backend.Faults.Add(new Fault("*") { Status = 503 });
        var traps = new List<string>();
        foreach (var address in SceneFiles.Source!.Addresses.Where(AssetManager.DoesSceneExist).Except(WithoutWayOut).ToArray())
        {
            bool isThere = false;
            Manager.ShowPopupScene(address, null, _ => isThere = true);
            ClientWorld.RunUntil(() => isThere || !Manager.IsSceneOpen(address), 0.05);
            for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.1);
            for (int tries = 0; Manager.SceneHandles.Count > 2 && tries < 100; tries++) TryToLeave(tries); // on a busy machine some steps need several
            if (Manager.SceneHandles.Count == 2) continue;
            traps.Add(address);
            ClientWorld.RunUntil(OnlyBaseScenesAreOpen, 0.05);
        }
        Assert.Empty(traps);
    }

    /// <summary>As a player does: first the Escape key, which taps the cross, then one button after the other.</summary>
    private static void TryToLeave(int tries)
    {
        var buttons = Manager.SceneHandles[^1].Scene?.FindAll<DefaultButton>(includeInactive: false).Where(button => button.interactable).ToList() ?? [];
        if (tries % 2 == 0 || buttons.Count == 0) ScriptedInput.Press(Key.Escape);
        else ScriptedInput.Click(buttons[tries / 2 % buttons.Count].Box);
        for (int i = 0; i < 8; i++)
        {
            Thread.Sleep(1);
            ClientWorld.RunFrame(0.1);
        }
    }

    /// <param name="open">Gets those that let taps through to what lies below.</param>
    private static void Visit(string address, Dictionary<string, WeakReference> screens, List<string> open)
    {
        Manager.ShowPopupScene(address, null, scene => screens[address] = new WeakReference(scene));
        ClientWorld.RunUntil(() => screens.ContainsKey(address) || !Manager.IsSceneOpen(address), 0.05);
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
        if (Manager.IsSceneOpen(address) && LetsTapsThrough()) open.Add(address);
        Manager.CloseScene(address);
        ClientWorld.RunUntil(() => !Manager.IsSceneOpen(address) && OnlyBaseScenesAreOpen(), 0.05);
    }

    /// <summary>Whether there is a place where nothing of the front screen takes the pointer.</summary>
    private static bool LetsTapsThrough()
    {
        var below = Manager.SceneHandles.Where(handle => handle.Type == ScenesManager.SceneType.Base).Select(handle => handle.Scene).ToArray();
        for (int x = 1; x < 16; x++)
            for (int y = 1; y < 9; y++)
                if (Pointers.ObjectAt(new Vector2(Display.PixelWidth * x / 16, Display.PixelHeight * y / 9)) is not { Scene: { } hit } || below.Contains(hit)) return true;
        return false;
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
