/*
 * Checks that a copy made by InstantiateAndSkin stays hidden until its skins have finished or are
 * destroyed, or until enough time has passed. The nested Skin component starts loading when asked
 * but finishes only when the test says so, which lets the test hold the copy at each stage.
 */
using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Core;
using Tests.Core;

namespace Tests.Foundation;

public class InstantiateAndSkinTests
{
    private sealed class Skin : Component, ISkinable
    {
        public bool IsLoading { get; private set; }
        public bool HasFinishedLoading { get; set; }
        public bool HasErrorLoading => false;
        public bool IsSkinned => HasFinishedLoading;
        public string[] SerializedAddresses => [];
        public void Release() { }

        /// <summary>
        /// The task is complete at once while HasFinishedLoading stays false, so a finished task
        /// alone does not count as a finished skin.
        /// </summary>
        public Task SetSkinAsync(bool sendDownloadEvent)
        {
            IsLoading = true;
            return Task.CompletedTask;
        }
    }

    [Fact]
    public void CopyShowsWhenEverySkinIsOnOrGone()
    {
        using var world = new ClientWorld();
        var template = new SceneObject("card");
        template.AddComponent<Skin>();
        new SceneObject("part", template).AddComponent<Skin>();
        var caller = new SceneObject("caller").AddComponent<Image>();
        var list = new SceneObject("list");

        var card = caller.InstantiateAndSkin(template.GetComponent<Skin>()!, list);
        // The waiting must outlive the component that asked for the copy.
        caller.SceneObject.Destroy();
        var part = card.SceneObject.Children[0];
        Assert.True(card.IsLoading && part.GetComponent<Skin>()!.IsLoading && card.SceneObject.Parent == list);
        card.HasFinishedLoading = true;
        for (int i = 0; i < 5; i++) ClientWorld.RunFrame();
        Assert.False(card.SceneObject.ActiveSelf);

        // The part never finished loading; destroying it removes the last thing the card waits
        // for.
        part.Destroy();
        for (int i = 0; i < 5; i++) ClientWorld.RunFrame();
        Assert.True(card.SceneObject.ActiveSelf);

        // No skin of this copy finishes, yet after nine frames of 1 it has to be shown.
        var late = caller.InstantiateAndSkin(template, list);
        for (int i = 0; i < 9; i++) ClientWorld.RunFrame(1);
        Assert.True(late.ActiveSelf);
    }
}
