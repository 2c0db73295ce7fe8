using Source.Components.Touch;

namespace Source.Features.Lobby.Components;

/// <summary>The pages in the lobby's window, which turn by themselves, with one dot for each.</summary>
public sealed class RotationTeaserList : TeaserList
{
    private const string Timer = "rotation";

    public SceneObject? paginationContainer;
    public SwapButton? paginationPrefab;

    /// <summary>Seconds until the next page; 0 leaves turning to the player.</summary>
    public float rotationTime;

    private readonly List<(Teaser Teaser, SwapButton Dot)> _pagination = [];
    private int _page;

    private bool HasDots => paginationPrefab != null && paginationContainer != null;

    protected override void OnStart()
    {
        paginationContainer?.DestroyChildren();
        base.OnStart();
    }

    // The timer went with the lobby when a game began.
    protected override void OnEnable()
    {
        if (_pagination.Count > 0) SetPagination(_page);
    }

    protected override void OnLoaded(Teaser teaser)
    {
        if (HasDots)
        {
            var dot = paginationPrefab!.Copy(paginationContainer);
            dot.activateOnClick = false;
            dot.Clicked += () => Turn(_pagination.FindIndex(pair => pair.Dot == dot));
            // The pages stand by priority, whichever loaded first.
            _pagination.Add((teaser, dot));
            _pagination.Sort((a, b) => PlaceOf(a.Teaser).CompareTo(PlaceOf(b.Teaser)));
            for (int i = 0; i < _pagination.Count; i++) _pagination[i].Dot.SceneObject.SiblingIndex = i;
        }
        SetPagination(0);
    }

    protected override void OnAdded(Teaser teaser) => SetPagination(0);

    protected override void OnRemoved(Teaser teaser)
    {
        int place = _pagination.FindIndex(pair => pair.Teaser == teaser);
        if (place < 0) return;
        _pagination[place].Dot.SceneObject.Destroy();
        _pagination.RemoveAt(place);
        SetPagination(Math.Max(0, Math.Min(place, _pagination.Count - 1)));
    }

    /// <summary>Another page is in the window: marks its dot, and waits for the next turn.</summary>
    public void SetPagination(int page)
    {
        _page = page;
        for (int i = 0; i < _pagination.Count; i++) _pagination[i].Dot.Active = i == page;
        if (HasDots && rotationTime > 0 && IsActiveAndEnabled)
            this.DelayActionWithId(Timer, () => Turn(IsReached ? page : page + 1 < _pagination.Count ? page + 1 : 0), rotationTime);
    }

    /// <summary>The keyboard is on the page: it must not be carried away.</summary>
    private bool IsReached => Focus.ByKeyboard && Focus.Current?.GetComponentInParent<RotationTeaserList>() == this;

    private int PlaceOf(Teaser teaser) => SortedHolders.FindIndex(holder => holder.Teaser == teaser);

    private void Turn(int page)
    {
        if (SceneObject.GetComponentInParent<PageView>() is { } pages)
        {
            pages.GoToPage(page);
            SetPagination(pages.Page);
        }
        else Log.Error("The rotating teasers lie in no page view", "teasersystem");
    }
}
