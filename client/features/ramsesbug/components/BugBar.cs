using System.Numerics;

namespace Source.Events.RamsesBug.Components;

/// <summary>The bar above the wall: here the player sets his bugs.</summary>
public sealed class BugBar : Component
{
    private const int MostBugs = 5;

    public int placeableBugs = 3;

    /// <summary>One for each place.</summary>
    public List<Image> ringLights = [];
    public List<SkinableImage> bugs = [];

    /// <summary>Lets the bar grow; the bugs stay.</summary>
    public TweenAnimation? anim;

    /// <summary>Counted from 0, in the order in which they were set.</summary>
    private readonly List<int> _bugPositions = [];
    private bool _interactable = true;
    private (SceneObject Parent, Vector2 Place)[] _homes = [];
    private Routine? _moving;

    /// <summary>A bug was set or taken away.</summary>
    public event Action? Updated;

    public int PlaceableBugs { get => placeableBugs; set => placeableBugs = Math.Clamp(value, 1, MostBugs); }

    /// <summary>Counted from 1, as the backend does.</summary>
    public List<int> BugPositions => _bugPositions.ConvertAll(position => position + 1);

    /// <summary>From the left.</summary>
    public List<Box> PlacedBugs => [.. bugs.Where((_, position) => _bugPositions.Contains(position)).Select(bug => bug.Box)];

    public bool Interactable
    {
        get => _interactable;
        set
        {
            _interactable = value;
            foreach (var button in SceneObject.GetComponentsInChildren<DefaultButton>(includeInactive: true)) button.Interactable = value;
        }
    }

    protected override void OnCreate()
    {
        _homes = [.. bugs.Select(bug => (bug.SceneObject.Parent!, bug.Box.AnchoredPosition))];
        anim?.Tween?.Rewind();
    }

    public void ToggleBug(int position)
    {
        if (!_bugPositions.Remove(position))
        {
            // One too many takes the place of the last one.
            if (_bugPositions.Count >= placeableBugs) _bugPositions.RemoveAt(_bugPositions.Count - 1);
            _bugPositions.Add(position);
        }
        Show();
    }

    private void Show()
    {
        for (int i = 0; i < bugs.Count; i++)
        {
            bool isPlaced = _bugPositions.Contains(i);
            bugs[i].SceneObject.SetActive(isPlaced);
            ringLights[i].Enabled = !isPlaced && _bugPositions.Count < placeableBugs;
        }
        Updated?.Invoke();
    }

    /// <summary>Empties the bar for another game, wherever its bugs are by now.</summary>
    /// <param name="picture">What the next ones look like.</param>
    public void Clear(string picture)
    {
        foreach (var (bug, (parent, place)) in bugs.Zip(_homes))
        {
            bug.SceneObject.SetParent(parent, keepWorldPlace: false);
            bug.Box.AnchoredPosition = place;
            if (bug.Address != picture) bug.Address = picture;
        }
        _bugPositions.Clear();
        Interactable = true;
        Show();
    }

    public void Grow(Action? onComplete = null)
    {
        anim?.Tween?.Play();
        Follow(onComplete);
    }

    public void Shrink(Action? onComplete = null)
    {
        anim?.Tween?.PlayBackwards();
        Follow(onComplete);
    }

    /// <summary>Whoever turns the bar round has the last word.</summary>
    private void Follow(Action? then)
    {
        _moving?.Stop();
        _moving = this.StartRoutine(Steps());

        IEnumerator<Wait> Steps()
        {
            while (anim?.Tween is { IsPlaying: true }) yield return Wait.Frame;
            then?.Invoke();
        }
    }
}
