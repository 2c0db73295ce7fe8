using Source.Core.Data;

namespace Source.Features.Play.Components;

/// <summary>One jackpot of the running game. Features with jackpots of their own derive their rows from it.</summary>
public class JackpotBarRowBase : Component
{
    private const string Explanation = "jackpotinfo/scenes/JackpotInfo";

    public string GameSlug { get; private set; } = "";

    /// <summary>Place in the game's list of jackpots.</summary>
    public int JackpotIndex { get; private set; }

    public virtual void SetJackpot(string game, int index, long userDefinedBet) => (GameSlug, JackpotIndex) = (game, index);

    public Jackpot? GetJackpot() => App.Instance.Data.Games.GetJackpotsByGame(GameSlug)?.ElementAtOrDefault(JackpotIndex);

    public virtual void OnTap()
    {
        if (App.Instance.Scenes.DoesSceneExist(Explanation)) App.Instance.Scenes.ShowOverlayScene(Explanation, new SceneParameter("game", GameSlug.ToGame()));
    }
}

/// <summary>Shows how much can be won, or from which bet on. While the jackpot rests it invites nobody.</summary>
public class JackpotBarRow : JackpotBarRowBase
{
    /// <summary>Shown while the player's bet is too low, and while no bet plays for the jackpot.</summary>
    public SceneObject? lockedContent, lockedBackground;
    public SkinableText? lockedLabel, amountLabel;

    private long _bet;

    /// <summary>Why no bet plays for it.</summary>
    protected virtual string RestSlug => "jackpot.rests";

    private static GamesManager Games => App.Instance.Data.Games;

    protected override void OnCreate()
    {
        Games.GameRoundBetReceived += Evaluate;
        Games.JackpotChanged += OnJackpotChanged;
    }

    protected override void OnDestroy()
    {
        if (App.Instance is not { } app) return;
        app.Data.Games.GameRoundBetReceived -= Evaluate;
        app.Data.Games.JackpotChanged -= OnJackpotChanged;
    }

    public override void SetJackpot(string game, int index, long userDefinedBet)
    {
        base.SetJackpot(game, index, userDefinedBet);
        Evaluate(userDefinedBet);
    }

    private void OnJackpotChanged(Jackpot jackpot)
    {
        if (jackpot == GetJackpot()) Evaluate(_bet);
    }

    private void Evaluate(long bet)
    {
        _bet = bet;
        if (GetJackpot() is not { } jackpot) return;
        bool isLocked = !jackpot.Active || bet < jackpot.MinBetAmount;
        lockedContent?.SetActive(isLocked);
        lockedBackground?.SetActive(isLocked);
        lockedLabel?.SceneObject.SetActive(isLocked);
        amountLabel?.SceneObject.SetActive(!isLocked);
        if (!isLocked) amountLabel?.Value = jackpot.Amount.ToChipString();
        else lockedLabel?.Value = !jackpot.Active ? App.Instance.Localization.GetTranslatedText(RestSlug)
            : $"{App.Instance.Localization.GetTranslatedText("jackpot.minbet")} {jackpot.MinBetAmount.ToChipString()}";
    }
}
