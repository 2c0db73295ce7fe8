using System.Numerics;

namespace Engine;

/// <summary>A scroll view that always comes to rest on one of its pages: the active children of its content.</summary>
public class PageView : ScrollView
{
    /// <summary>Speed, in units a second, from which a flick turns the page however short it was.</summary>
    private const float FlickSpeed = 250;

    private readonly List<Box> _pages = [];
    private int _page, _startPage;
    private long _enabledIn;
    private double _wheelRests;

    /// <summary>The page that shows first.</summary>
    [Authored]
    public int StartPage { get => _startPage; set => _startPage = _page = value; }

    /// <summary>Another page came to the front, by hand or by call.</summary>
    public Listeners<int> PageChanged = new();

    public int Page => _page;

    public int PageCount
    {
        get
        {
            FindPages();
            return _pages.Count;
        }
    }

    /// <summary>Moves to a page; numbers beyond the ends give the first or last one.</summary>
    public void GoToPage(int page)
    {
        page = Math.Clamp(page, 0, Math.Max(0, PageCount - 1));
        if (page == _page) return;
        _page = page;
        PageChanged.Invoke(page);
    }

    protected override void OnEnable() => _enabledIn = Time.FrameCount;

    protected override void OnLateFrame()
    {
        // The pages get their places in the first layout: until then the start page is simply there, without gliding.
        if (Time.FrameCount <= _enabledIn + 2 && Content != null) MoveContent(Content.AnchoredPosition + WayToRest());
        base.OnLateFrame();
    }

    protected override Vector2 WayToRest()
    {
        FindPages();
        if (_pages.Count == 0) return Vector2.Zero;
        _page = Math.Min(_page, _pages.Count - 1);
        var way = WayTo(_pages[_page]);
        return new Vector2(Horizontal ? way.X : 0, Vertical ? way.Y : 0);
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        FindPages();
        int nearest = _page;
        for (int i = 0; i < _pages.Count; i++)
            if (WayTo(_pages[i]).LengthSquared() < WayTo(_pages[nearest]).LengthSquared()) nearest = i;
        // Pages follow each other to the right or downwards: the content moves against them.
        float speed = Horizontal ? -Velocity.X : Velocity.Y;
        if (nearest == _page && Math.Abs(speed) > FlickSpeed) nearest += Math.Sign(speed);
        GoToPage(nearest);
    }

    public override void OnScroll(PointerEvent pointer)
    {
        float steps = Math.Abs(pointer.Scroll.X) > Math.Abs(pointer.Scroll.Y) ? pointer.Scroll.X : -pointer.Scroll.Y;
        // One turn of a page for one push of a wheel or touchpad, which reports many steps.
        if (steps == 0 || Time.UnscaledNow < _wheelRests) return;
        _wheelRests = Time.UnscaledNow + 0.25;
        GoToPage(_page + Math.Sign(steps));
    }

    /// <summary>Turns to the page on which a part lies.</summary>
    public override void Show(Box part)
    {
        FindPages();
        int page = _pages.FindIndex(page => Pointers.IsWithin(part.SceneObject, page.SceneObject));
        if (page >= 0) GoToPage(page);
    }

    private Vector2 WayTo(Box page)
    {
        var way = Window.Rect.Center - Window.ToLocal(page.ToWorld(page.Rect.Center));
        return way.LengthSquared() < 0.0001f ? Vector2.Zero : way;
    }

    private void FindPages()
    {
        _pages.Clear();
        if (Content == null) return;
        foreach (var child in Content.SceneObject.ChildList)
            if (child is { ActiveSelf: true, Transform: Box box }) _pages.Add(box);
    }
}
