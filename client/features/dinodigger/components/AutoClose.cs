namespace Source.Events.DinoDigger.Components;

/// <summary>Counts down to the end of the dig.</summary>
public sealed class AutoClose : Component
{
    public SkinableText? timeLeftTxt;

    private double _end;
    private int _shown = -1;

    /// <param name="startTime">Seconds. The countdown goes its own way as long as that is about the same.</param>
    public void Play(int startTime)
    {
        SceneObject.SetActive(true);
        if (_shown >= 0 && Math.Abs(startTime - (_end - Time.UnscaledNow)) < 2) return;
        _end = Time.UnscaledNow + startTime;
        Show(startTime);
    }

    public void Stop()
    {
        _shown = -1;
        SceneObject.SetActive(false);
    }

    protected override void OnFrame()
    {
        if (_shown >= 0) Show((int)Math.Max(0, _end - Time.UnscaledNow));
    }

    private void Show(int seconds)
    {
        if (seconds == _shown) return;
        _shown = seconds;
        timeLeftTxt!.Value = TimeSpan.FromSeconds(seconds).Formatted(true, true);
    }
}
