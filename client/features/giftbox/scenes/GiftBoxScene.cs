/*
 * Lets the player pick one box and asks the backend what was won. The answer fills the picked box
 * and hands the other rewards to the remaining ones; the congratulation follows after 2.5 seconds.
 * If no reward comes back, the boxes are unlocked for another try.
 */
using Source.Network.Endpoints.Video;

namespace Source.Features.GiftBox.Scenes;

/// <summary>Three boxes, and the player picks one. The others show what they held.</summary>
public sealed class GiftBoxScene : SceneController
{
    public SceneObject? header, trouble, confirmButton;
    public CanvasGroup? congratulation;
    public Jukebox? jukebox;
    public List<Components.GiftBox> boxes = [];
    public ChipsStream? chips;

    private bool _boxPicked;

    public override void Initialize(SceneParameter parameter)
    {
        jukebox?.PlayTrack("Treasure");
        foreach (var box in boxes) box.Clicked += () => PickBox(box);
    }

    public async void PickBox(Components.GiftBox giftBox)
    {
        if (_boxPicked) return;
        // Locking comes before the await, so that a second tap during the request finds _boxPicked
        // set and starts no other.
        Lock(true);
        trouble?.SetActive(false);
        var answer = await new VideoBookRandomRequest().RequestAsync();
        // The scene may have been closed while the request ran.
        if (!this.IsAlive() || IsClosing) return;
        if (answer?.Video?.Reward is not { } won)
        {
            // The video was watched: the player says when he tries again.
            Lock(false);
            trouble?.SetActive(true);
            return;
        }
        chips?.HoldBack([won.ToReward()]);
        header?.SetActive(false);
        jukebox?.PlayTrack("Epic Hit");
        giftBox.Choose(won.ToReward());
        var others = new Stack<SerializedReward>(answer.Video.OtherRewards ?? []);
        // The stack gives out its last entry first: of [A, B], the first unpicked box shows B.
        // Boxes beyond the number of rewards stay shut.
        foreach (var box in boxes)
            if (box != giftBox && others.TryPop(out var missed)) box.Miss(missed.ToReward());
        this.DelayAction(() =>
        {
            congratulation!.FadeTo(1, 0.5);
            congratulation!.Transform.ScaleTo(1.1f, 1);
            confirmButton!.SetActive(true);
            chips?.MakeItRain();
        }, 2.5);
    }

    private void Lock(bool isPicked)
    {
        _boxPicked = isPicked;
        foreach (var box in boxes) box.Interactable = !isPicked;
    }
}
