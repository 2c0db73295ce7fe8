/*
 * Shapes the bar by the number of jackpots: one gets a row instantiated on demand, three use the
 * rows already assigned, and with any other count the bar is hidden. SetGame clears what the last
 * game left before it builds anew, then a repeating delayed action drives SwitchJackpots. Rows
 * receive just the game's slug and an index, with which they look up their jackpot themselves.
 */
using Source.AssetManagement.Assets;
using Source.Core.Data;

namespace Source.Features.Play.Components;

/// <summary>The jackpots of the running game: one row, or three that take turns.</summary>
public class JackpotBar : Component
{
    private const string Rotation = "rotation";
    private const double TurnTime = 5;

    /// <summary>Gets the row of a game with a single jackpot.</summary>
    public SceneObject? jackpotHolder;
    [AssetAddress] public string normalJackpotRowAddress = "", jokerJackpotRowAddress = "",
        jumboJackpotRowAddress = "", clubsJackpotRowAddress = "", megaEventJackpotRowAddress = "";
    public JackpotBarRowBase? megaJackpot, superJackpot, turboJackpot;

    private JackpotBarRowBase?[]? _sequence;
    private SceneObject? _singleRow;
    private Game? _game;
    private int _currentSequenceIndex;

    /// <summary>
    /// Position matters: it is passed to each row as its index into the game's jackpots, so
    /// megaJackpot shows the first one.
    /// </summary>
    private JackpotBarRowBase?[] Sequence => _sequence ??= [megaJackpot, superJackpot, turboJackpot];

    public async void SetGame(Game game, long userDefinedBet)
    {
        _game = game;
        this.ClearDelayedActionWithId(Rotation);
        _singleRow?.Destroy();
        _singleRow = null;
        // Must happen before the await below, because PlayScene reads this state right after the
        // call to decide how high the page may reach.
        SceneObject.SetActive(game.Jackpots.Count is 1 or 3);
        foreach (var row in Sequence) row?.SceneObject.SetActive(false);
        if (game.Jackpots.Count == 3)
        {
            for (int i = 0; i < Sequence.Length; i++) Sequence[i]?.SetJackpot(game.Slug, i, userDefinedBet);
            this.DelayActionWithId(Rotation, SwitchJackpots, TurnTime, loops: -1, instant: true);
        }
        else if (game.Jackpots.Count == 1)
        {
            var row = await AssetManager.InstantiateSkinnedAssetAsync(AddressOf(game.Jackpots[0].Type), jackpotHolder, this);
            // The player may be in another game by now.
            if (_game != game || !this.IsAlive() || _singleRow != null)
            {
                // A row already in place means SetGame ran twice for the same game; the load that
                // finished first stays.
                row?.Destroy();
                return;
            }
            _singleRow = row;
            row?.GetComponent<JackpotBarRowBase>()?.SetJackpot(game.Slug, 0, userDefinedBet);
        }
    }

    /// <summary>Shows the next one of three jackpots.</summary>
    public void SwitchJackpots()
    {
        if (_game is not { Jackpots.Count: > 2 }) return;
        for (int i = 0; i < Sequence.Length; i++) Sequence[i]?.SceneObject.SetActive(i == _currentSequenceIndex);
        // With three rows this runs 0, 1, 2 and then (2 + 1) % 3 = 0 again.
        _currentSequenceIndex = (_currentSequenceIndex + 1) % Sequence.Length;
    }

    private string AddressOf(JackpotType type) => type switch
    {
        JackpotType.JokerJackpot => jokerJackpotRowAddress,
        JackpotType.ClubJackpot => clubsJackpotRowAddress,
        JackpotType.MegaJackpot => megaEventJackpotRowAddress,
        JackpotType.JumboJackpot => jumboJackpotRowAddress,
        _ => normalJackpotRowAddress,
    };
}
