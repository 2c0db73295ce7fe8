/*
 * Builds a horizontal row of raffle days, keeps one chosen and reports the choice to listeners.
 * The row is filled once, on the first enabling that finds calendar data; each copied day raises
 * Selected, by a click or by Activate, and both end in OnDaySelected. That switches the buttons,
 * scrolls the day to the middle and invokes onDaySelected. Scrolling in turn drives OnScroll,
 * which scales and fades the days by their distance from the middle. All positions rest on
 * _scrollRectWidth, which FollowWidth must measure first.
 */
using System.Numerics;
using Source.AssetManagement.Assets;
using Source.Components.Touch;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Components.Lottery;

/// <summary>The draws in a row, the chosen one in the middle.</summary>
public sealed class DaySelection : Component
{
    public ScrollView? scrollRect;
    public HorizontalLayoutGroup? content;
    public DaySelect? daySelect;
    public Listeners<DataResponse.Broadcast> onDaySelected = new();

    /// <summary>
    /// Ordered by start, which ScrollToNextUpcomingDay relies on. Group is null for a day without a
    /// CanvasGroup; such a day is scaled but not faded.
    /// </summary>
    private readonly List<(DaySelect Day, CanvasGroup? Group)> _days = [];
    /// <summary>
    /// Stays 0 until FollowWidth has run; OnScroll and OnBoxResized do nothing before that.
    /// </summary>
    private float _scrollRectWidth;
    private bool _isCreated;

    private Box Content => content!.Box;

    protected override void OnEnable()
    {
        // Without data the flag stays unset, so a later enabling tries again; once the row is
        // built, enabling must not add the days a second time.
        if (_isCreated || Event.Instance.Data is not { } data) return;
        _isCreated = true;
        foreach (var broadcast in data.Broadcasts.OrderBy(draw => draw.Start))
        {
            var day = daySelect!.Copy(content!.SceneObject);
            day.Initialize(broadcast);
            day.Selected += OnDaySelected;
            _days.Add((day, day.GetComponent<CanvasGroup>()));
        }
        scrollRect!.ValueChanged.Add(_ => OnScroll());
        // The width has to be measured before the first selection, because OnDaySelected computes
        // its scroll target from it.
        this.DelayActionNextFixedUpdate(() =>
        {
            FollowWidth();
            ScrollToNextUpcomingDay();
        });
    }

    /// <summary>The first and the last day reach the middle, too.</summary>
    private void FollowWidth()
    {
        _scrollRectWidth = scrollRect!.Box.Size.X;
        // Half of the space that one day leaves free: a width of 700 and a day of 100 give a
        // margin of 300 on both sides.
        int margin = _days.Count == 0 ? 0 : (int)((_scrollRectWidth - _days[0].Day.Box.Size.X) * 0.5f);
        content!.Padding = new Edges(margin, 0, margin, 0);
        Engine.Layout.RebuildNow(Content);
        OnScroll();
    }

    protected override void OnBoxResized()
    {
        // Compares with the last measured width, so that only a real change of width leads to
        // another layout.
        if (_scrollRectWidth > 0 && _scrollRectWidth != scrollRect!.Box.Size.X) this.DelayActionByFrame(FollowWidth);
    }

    private void OnScroll()
    {
        // The middle of the view in the content's coordinates: with a width of 600 and the content
        // at -200 it is 300 + 200 = 500.
        float half = _scrollRectWidth * 0.5f, middle = half - Content.AnchoredPosition.X;
        if (half <= 0) return;
        foreach (var (day, group) in _days)
        {
            // near is 1 in the middle and 0 half a width away. With half = 300 and middle = 500, a
            // day at 740 has near 0.2, hence scale 0.7 and alpha 0.4.
            float near = 1 - Math.Abs(day.Box.AnchoredPosition.X - middle) / half, scale = Math.Clamp(near + 0.5f, 0.5f, 1);
            day.Box.LocalScale = new Vector3(scale, scale, 1);
            group?.Alpha = Math.Clamp(near + 0.2f, 0, 1);
        }
    }

    public void ScrollToNextUpcomingDay()
    {
        // The first start after server time is the next draw, thanks to the order of _days. If all
        // have started the last day is taken, and an empty row selects nothing.
        var days = _days.ConvertAll(day => day.Day);
        (days.Find(day => day.Broadcast!.StartDateTime > App.Instance.Data.ServerTime) ?? days.LastOrDefault())?.Activate();
    }

    private void OnDaySelected(DaySelect element)
    {
        Log.Print("OnDaySelected button" + element.SceneObject.Name, AssetManager.LogTag);
        foreach (var (day, _) in _days) day.button!.Active = day == element;
        // The inverse of the middle in OnScroll: for a width of 600 and a day at 650 the content
        // goes to -350, which puts the middle at 650.
        scrollRect!.ScrollToAnchoredPosition(new Vector2(_scrollRectWidth * 0.5f - element.Box.AnchoredPosition.X, 0), 0.5, Ease.OutQuad);
        onDaySelected.Invoke(element.Broadcast!);
    }
}

/// <summary>A draw by its date.</summary>
public sealed class DaySelect : Component
{
    public SkinableText? dayLabel, offDayLabel;
    public LocalizedText? monthLabel, offMonthLabel;

    /// <summary>Where there are several draws a day.</summary>
    public SkinableText? timeLabel, offTimeLabel;
    public SwapButton? button;

    public DataResponse.Broadcast? Broadcast { get; private set; }

    public event Action<DaySelect>? Selected;

    /// <summary>
    /// Meant to run once per copy: each call adds another Clicked handler, and a second one would
    /// raise Selected twice per click.
    /// </summary>
    public void Initialize(DataResponse.Broadcast broadcast)
    {
        SceneObject.Name = broadcast.Slug;
        Broadcast = broadcast;
        button!.AllowToggleBack = false;
        button.Clicked += () => Selected?.Invoke(this);
        var start = UnixTime.ToWallClock(broadcast.StartDateTime);
        var day = start.Day + GetDaySuffix(start.Day);
        dayLabel?.Value = day;
        offDayLabel?.Value = day;
        monthLabel?.TranslationSlug = $"timemonth.month_short_{start.Month}";
        offMonthLabel?.TranslationSlug = $"timemonth.month_short_{start.Month}";
        timeLabel?.Value = broadcast.StartDateTime.TimeFormatted();
        offTimeLabel?.Value = broadcast.StartDateTime.TimeFormatted();
    }

    public void Activate()
    {
        button!.Active = true;
        Selected?.Invoke(this);
    }

    /// <summary>
    /// In English 11, 12 and 13 fall through to "th", while 21, 22 and 23 follow their last digit.
    /// Other locales get a dot.
    /// </summary>
    public static string GetDaySuffix(int day) => App.Instance.Localization.Locale != "en" ? "." : day switch
    {
        1 or 21 or 31 => "st",
        2 or 22 => "nd",
        3 or 23 => "rd",
        _ => "th",
    };
}
