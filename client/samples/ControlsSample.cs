using Source.Components.Touch;

namespace Source.Samples;

/// <summary>Answers the controls of the sample screen, so that one sees and hears what each of them does.</summary>
public sealed class ControlsSample : Component
{
    /// <summary>Says what happened last, and how often.</summary>
    public Text? report;
    public ProgressBar? bar;
    public SwapButton[] dots = [];
    public DefaultButton? shy;

    private string _last = "";
    private int _count;

    public void Tell(string what)
    {
        _count = what == _last ? _count + 1 : 1;
        _last = what;
        report!.Value = _count == 1 ? what : $"{what} ({_count})";
    }

    public void Advance() => bar!.Progress = bar.Progress >= 1 ? 0 : bar.Progress + 0.25f;

    public void ShowPage(int page)
    {
        for (int i = 0; i < dots.Length; i++) dots[i].Active = i == page;
    }

    public void ShowShy(bool on) => shy!.Hidden = !on;
    public void SetSound(bool on) => AudioManager.Instance.Muted = !on;
    public void SetMusic(float volume) => AudioManager.Instance.MusicVolume = volume;
    public void SetEffects(float volume) => AudioManager.Instance.SFXVolume = volume;

    protected override void OnStart() => ShowPage(0);
}
