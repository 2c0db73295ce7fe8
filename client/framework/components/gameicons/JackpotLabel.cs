using Source.Core.Data;

namespace Source.Components.GameIcons;

/// <summary>Tells a jackpot's amount and, in turns with it, the smallest bet that plays for it.</summary>
public class JackpotLabel : Component
{
    public enum State { Amount, Bet }

    /// <summary>All labels switch on the same beat: a row of them stays calm.</summary>
    private const double SwitchTime = 5;
    private const string Inactive = "- - - - - - - - -";

    private Jackpot? _jackpot;
    private State _state;
    private Text? _label;

    public Text? Label => _label ??= GetComponent<Text>();

    public void Init(Jackpot jackpot)
    {
        if (_jackpot == null) App.Instance.Data.Games.JackpotChanged += OnJackpotChanged;
        _jackpot = jackpot;
        if (SceneObject.ActiveInHierarchy) StartAnimating();
    }

    // A game that was played has new records for the same jackpots.
    private void OnJackpotChanged(Jackpot jackpot)
    {
        if (jackpot.Slug == _jackpot!.Slug) _jackpot = jackpot;
    }

    protected override void OnEnable()
    {
        if (_jackpot != null) StartAnimating();
    }

    protected override void OnDestroy()
    {
        if (_jackpot != null && App.Instance is { } app) app.Data.Games.JackpotChanged -= OnJackpotChanged;
    }

    private void StartAnimating()
    {
        _state = State.Amount;
        Switch();
    }

    private void Switch()
    {
        var jackpot = _jackpot!;
        bool showsBet = _state == State.Bet && jackpot.MinBetAmount != 0;
        var (beat, part) = Math.DivRem((long)(Time.Now * 1000), (long)(SwitchTime * 1000));
        // Every second beat is the bets'.
        _state = beat % 2 == 0 ? State.Bet : State.Amount;
        this.DelayActionWithId("switch", Switch, SwitchTime - part / 1000.0);
        if (Label is not { } label) return;
        label.Value = !jackpot.Active ? Inactive
            : showsBet ? $"{App.Instance.Localization.GetTranslatedText("jackpot.minbet")} {jackpot.MinBetAmount.ToChipString()}"
            : jackpot.Amount.ToChipString();
    }
}
