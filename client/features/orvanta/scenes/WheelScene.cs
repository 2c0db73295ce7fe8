using Source.Features.Orvanta.Components;
using Source.Features.Orvanta.Network;
using static Source.Features.Orvanta.Components.BallSlot;

namespace Source.Features.Orvanta.Scenes;

/// <summary>
/// The drawing. The backend draws the numbers one by one, and the wheel turns to each; what is hit lights up and lifts the
/// player on the ladder of prizes. A drawing that was left goes on where it stood.
/// </summary>
public sealed class WheelScene : SceneController
{
    private const int FullSet = 6;

    /// <summary>Seconds: the least between two numbers, before the result, and for fading to it.</summary>
    private const double LeastPause = 0.5, BeforeSummary = 1, FadeTime = 0.5;

    public CanvasGroup? mainContent, summary;
    public Jukebox? jukebox;

    /// <summary>Says that the set is not full.</summary>
    public SceneObject? notification;
    public SceneObject? mainPanel, spunDisplay;
    public Wheel? wheel;
    public SkinableText? spinsLeft;
    public WinBar? winBar;
    public BallSlot[] balls = [], spunBalls = [];

    public SceneObject? consolation, jackpotHeadline, rays;
    public LocalizedText? hitsHeadline;
    public SkinableText? winAmount;
    public ChipsStream? chipStack;
    public BallSlot[] summaryBalls = [], summarySpunBalls = [];
    public SceneObject? collectButton;

    /// <summary>Shown while the drawing loads, when it can't be had, and when a number did not come.</summary>
    public SceneObject? loader, failed, trouble;

    private Feature _feature = null!;
    private JackpotData _drawing = null!;
    private int _shown;
    private bool _isDrawing;

    private int[] Own => _feature.NumbersCollected ?? [];

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        _feature.KeepInformed(this, ShowNewNumber);
        Load();
    }

    public void Load()
    {
        mainPanel?.SetActive(false);
        failed?.SetActive(false);
        loader?.SetActive(true);
        new InitRequest().Request(answer => Loaded(answer.Data), _ => Loaded(null));
    }

    private void Loaded(JackpotData? drawing)
    {
        if (!this.IsAlive()) return;
        loader?.SetActive(false);
        failed?.SetActive(drawing == null);
        if (drawing == null) return;
        _drawing = drawing;
        Setup();
    }

    private void Setup()
    {
        spinsLeft?.Value = _drawing.DrawSpins.ToString();
        // It was hidden, and what fades needs to be seen.
        if (_drawing.Status != Feature.JackpotStatus.Collectable) mainPanel?.SetActive(true);
        winBar?.SetupBar(_drawing.DrawPrizes);
        ShowOwn();
        if (_drawing.Status == Feature.JackpotStatus.Collectable)
        {
            ShowSummary();
            return;
        }
        jukebox?.PlayTrack("Intro");
        bool isEarly = _drawing.Status == Feature.JackpotStatus.Open && Own.Length < FullSet;
        notification?.SetActive(isEarly);
        spunDisplay?.SetActive(!isEarly);
        if (_drawing.Status == Feature.JackpotStatus.Closed) ShowDrawn();
    }

    private void ShowOwn()
    {
        _shown = Own.Length;
        foreach (var (slot, number) in balls.Zip(Own)) slot.Show(number, BallTypeEnum.Regular);
    }

    /// <summary>As long as the drawing hasn't begun another number may come, and with it a higher prize.</summary>
    private void ShowNewNumber(Feature feature)
    {
        if (_isDrawing || _drawing is not { Status: Feature.JackpotStatus.Open } || Own.Length <= _shown) return;
        ShowOwn();
        if (Own.Length >= FullSet)
        {
            notification?.SetActive(false);
            spunDisplay?.SetActive(true);
        }
        new InitRequest().Request(answer =>
        {
            if (this.IsAlive() && !_isDrawing) winBar?.SetupBar(answer.Data!.DrawPrizes);
        });
    }

    // ---- drawing

    public void StartJackpot()
    {
        if (_feature.Status == Feature.JackpotStatus.Closed || Own.Length >= FullSet) _ = DrawAsync();
        else App.Instance.Scenes.ShowPopupScene("orvanta/scenes/Warning");
    }

    public override void HandleMessage(SceneParameter parameter)
    {
        if (parameter.TryGetValueAs("spin", out bool spin) && spin) _ = DrawAsync();
    }

    /// <summary>All that waits here ends with the screen.</summary>
    private async Task DrawAsync()
    {
        if (_isDrawing) return;
        _isDrawing = true;
        notification?.SetActive(false);
        spunDisplay?.SetActive(true);
        trouble?.SetActive(false);
        wheel!.HideSpinButton();
        while (await NextAsync() is { } drawing)
        {
            _drawing = drawing;
            if (drawing.Status == Feature.JackpotStatus.Collectable)
            {
                await PauseAsync(BeforeSummary);
                ShowSummary();
                return;
            }
            // The wheel would never stop at what it doesn't have.
            if (drawing.DrawCurrentNumber is not (int number and >= 0 and < Wheel.Numbers)) break;
            jukebox?.PlayTrack("Spin");
            await SpinAsync(number);
            jukebox?.FadeOut("Spin", 0.2f);
            if (Own.Contains(number)) jukebox?.PlayTrack("Hit");
            ShowDrawn();
            spinsLeft?.Value = drawing.DrawSpins.ToString();
            winBar?.SetSafeField(drawing.CurrentSafeWinField);
            winBar?.MoveIndicatorToPosition(drawing.PossibleWinField);
        }
        if (!this.IsAlive()) return;
        // Nothing is lost: the next tap goes on from here.
        _isDrawing = false;
        trouble?.SetActive(true);
        wheel.ShowSpinButton();
    }

    /// <summary>The next number, after half a second at least.</summary>
    private async Task<JackpotData?> NextAsync()
    {
        var pause = PauseAsync(LeastPause);
        var answer = await new SpinRequest().RequestAsync();
        if (!this.IsAlive()) return null;
        await pause;
        return answer?.Data;
    }

    private Task SpinAsync(int number)
    {
        var complete = new TaskCompletionSource();
        void End()
        {
            wheel!.onSpinComplete.Remove(End);
            complete.SetResult();
        }
        wheel!.onSpinComplete.Add(End);
        wheel.SpinToNumber(number);
        return complete.Task;
    }

    private Task PauseAsync(double seconds)
    {
        var over = new TaskCompletionSource();
        this.DelayAction(over.SetResult, seconds);
        return over.Task;
    }

    private void ShowDrawn()
    {
        foreach (var (slot, number) in spunBalls.Zip(_drawing.DrawNumbers)) slot.Show(number, BallTypeEnum.Spun);
        foreach (var slot in balls)
            if (_drawing.DrawNumbers.Contains(slot.Number)) slot.Hit();
    }

    // ---- the result

    private void ShowSummary()
    {
        summary!.SceneObject.SetActive(true);
        mainContent?.FadeTo(0, FadeTime);
        summary.FadeTo(1, FadeTime).From(0);
        var drawn = _drawing.DrawNumbers;
        foreach (var (slot, number) in summarySpunBalls.Zip(drawn)) slot.Show(number, Own.Contains(number) ? BallTypeEnum.Glow : BallTypeEnum.Spun);
        foreach (var (slot, number) in summaryBalls.Zip(Own)) slot.Show(number, drawn.Contains(number) ? BallTypeEnum.Glow : BallTypeEnum.Regular);
        int hits = Own.Intersect(drawn).Count();
        consolation?.SetActive(!_drawing.HasWon);
        rays?.SetActive(App.Instance.Purse.IsTreasure(_drawing.DrawCurrentPrizeChips ?? 0));
        jackpotHeadline?.SetActive(_drawing.HasWon && hits >= FullSet);
        hitsHeadline?.SceneObject.SetActive(_drawing.HasWon && hits < FullSet);
        hitsHeadline?.AddReplacement("amount", hits.ToString());
        winAmount?.Value = (_drawing.HasWon ? _drawing.DrawCurrentPrizeChipsText : _drawing.Solatium?.AmountText) ?? "";
        jukebox?.PlayTrack(_drawing.HasWon ? "Jackpot Win" : "Normal Win");
    }

    public async Task<bool> Collect()
    {
        GenericRequest<BaseResponse> request = _drawing.HasWon ? new CollectRequest() : new CollectSolatiumRequest();
        return await request.RequestAsync() != null;
    }

    /// <summary>The chips fly when the backend has booked them.</summary>
    public void Celebrate()
    {
        collectButton?.SetActive(false);
        chipStack?.MakeItRain();
        this.DelayAction(CloseScene, (chipStack?.time ?? 0) + 1);
    }

    public void ShowInfoPopup() => App.Instance.Scenes.ShowPopupScene("orvanta/scenes/Info");
}
