/*
 * Draws one stop of the map from its NodeData and reports taps on it. Map pairs each node with the
 * data whose index equals nodeIndex and assigns Data, again after each new status. The first data
 * that isn't null runs SetupNode, which picks the picture; each one runs UpdateNode, which redraws
 * what can change. A tap raises OnNodeSelected with nodeIndex, and Map passes it on.
 */
using static Source.Features.JackpotJourney.Feature.Enums;

namespace Source.Features.JackpotJourney.Components;

/// <summary>One stop on the map: which game or reward waits there, its stars, and whether the player can go there.</summary>
public sealed class Node : Component
{
    public const string VideoTaskAddress = "jackpotjourney/common/video", ChipRewardAddress = "jackpotjourney/common/coinstack",
        FinalRewardAddress = "jackpotjourney/common/truhe", StarActive = "jackpotjourney/common/star_1";

    /// <summary>Of the journey's stop that it shows.</summary>
    public int nodeIndex;
    public DefaultButton? button;

    /// <summary>Its metal tells from afar how the stop stands.</summary>
    public SkinableImage? ring;
    public RemoteImage? slotTask;
    public SkinableImage? nonSlotTask;

    /// <summary>Stars that the player has, and those that open the stop.</summary>
    public SkinableText? starsNeeded;
    public SceneObject? highlight, notification, taskFinished, blockedStar, starsHolder;
    public SkinableImage[] stars = [];

    private Feature.NodeData? _data;
    /// <summary>
    /// Set after the first data, so a later change of the stop's type or thumbnail does not alter
    /// its picture.
    /// </summary>
    private bool _setup;

    /// <summary>Tells the index.</summary>
    public event Action<int>? OnNodeSelected;

    public Feature.NodeData? Data
    {
        get => _data;
        set
        {
            _data = value;
            if (value == null) return;
            if (!_setup) SetupNode(value);
            _setup = true;
            UpdateNode(value);
        }
    }

    protected override void OnCreate() => button!.Clicked += () => OnNodeSelected?.Invoke(nodeIndex);

    private void SetupNode(Feature.NodeData data)
    {
        bool isGame = data.Type == NodeType.Game;
        slotTask!.SceneObject.SetActive(isGame);
        nonSlotTask!.SceneObject.SetActive(!isGame);
        // The download is not awaited; the rest of the stop is drawn meanwhile.
        if (isGame) _ = slotTask.LoadUrl(data.Game?.RoundThumbnailUrl);
        else nonSlotTask.Address = data.Type switch
        {
            NodeType.Video => VideoTaskAddress,
            NodeType.RewardFinal => FinalRewardAddress,
            _ => ChipRewardAddress,
        };
    }

    private void UpdateNode(Feature.NodeData data)
    {
        // Lights stars from the front of the array: with starsCollected at 2, the first two. Take
        // copes with a count beyond the array, and the others keep their picture.
        if (data.HasTasks)
            foreach (var star in stars.Take(data.starsCollected)) Show(star, StarActive);
        // Running makes both true, Finished only isKnown, and any other status neither, which
        // gives the ring game, done or locked.
        bool isOpen = data.status == NodeStatus.Running, isKnown = isOpen || data.status == NodeStatus.Finished;
        button!.Interactable = isOpen;
        Show(ring!, "jackpotjourney/nodes/" + (isOpen ? "game" : isKnown ? "done" : "locked"));
        blockedStar!.SetActive(data.status == NodeStatus.Restricted);
        // Sets the stars of the whole journey, not of this stop, against the minimum: 7 of 12
        // reads 7/12. Without requirements nothing follows the slash.
        starsNeeded!.Value = $"{Feature.Instance.StarsCollected}/{data.requirements?.starsMin}";
        // A stop without tasks stays highlighted as long as it is open; one with tasks only until
        // they are finished.
        highlight!.SetActive(isOpen && !(data.HasTasks && data.TasksFinished));
        taskFinished!.SetActive(data.status == NodeStatus.Finished);
        if (isKnown) starsHolder!.SetActive(data.HasTasks);
        notification!.SetActive(data.IsCollectable);
        foreach (var icon in new Image[] { slotTask!, nonSlotTask! })
            if (isKnown) icon.FadeFromGrey(0);
            else icon.FadeToGrey(0);
    }

    /// <summary>The journey changes often, the picture seldom.</summary>
    private static void Show(SkinableImage image, string address)
    {
        if (image.Address != address) image.Address = address;
    }
}
