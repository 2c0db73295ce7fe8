/*
 * Runs a card from the first tap to the win, reading its state from Feature.Data. A tap goes
 * through SendRevealRequest, and OnRevealSuccess turns the tile and updates the list of finds.
 * When the card becomes Collectable, the other places turn over, OnFrame waits for the last of
 * them, and Collect books the win and brings up the win screen. A card begun earlier enters the
 * same path through Restore.
 */
using Source.Features.ThreeLuckySymbols.Components;
using Source.Features.ThreeLuckySymbols.Network.Response;

namespace Source.Features.ThreeLuckySymbols.Scenes;

/// <summary>The card: the player uncovers three places, the card turns over the others, and the sum is paid.</summary>
public sealed class Scene : SceneController
{
    private const float WIN_NUMBER_STREAM_EFFECT_TIME = 2;
    private const double BeforeTheOthers = 1.5, BeforeCollecting = 2;

    public Jukebox? jukebox;
    public SkinableText? horseshoeBonus, cloverBonus, sevenBonus;
    public PartialWins? partialWins;
    public WinScreen? winScreen;
    public Tiles? tiles;
    public Tutorial? tutorial;

    /// <summary>Shown when a place or the win did not come.</summary>
    public SceneObject? trouble, collectTrouble;

    private Feature _feature = null!;
    /// <summary>
    /// Set from the moment the last places turn until the collecting is scheduled; OnFrame does
    /// nothing without it.
    /// </summary>
    private bool _isFinishing;

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        Init();
    }

    public void Init()
    {
        if (_feature.Data is not { IsWhole: true } card)
        {
            Log.Trace("Three Lucky Symbols Error", "feature data is not set anymore");
            CloseScene();
            return;
        }
        tiles!.Init(jukebox);
        partialWins!.Init();
        // Hides the tutorial, so it has to come before Show below, which a new card alone gets.
        tutorial!.Init();
        winScreen!.Init(WIN_NUMBER_STREAM_EFFECT_TIME, jukebox);
        // Without a table all three bonuses are 0, and their labels stay empty.
        var bonuses = card.TripleSymbolBonusInfo ?? new Common.TripleSymbolBonusInfo();
        foreach (var (label, chips) in new[] { (horseshoeBonus, bonuses.Horseshoe), (cloverBonus, bonuses.Clover), (sevenBonus, bonuses.Seven) })
            label?.Value = chips == 0 ? "" : chips.ToNarrowChipString();
        if (card.State == Common.State.New) tutorial.Show();
        Restore();
    }

    public void Restore()
    {
        if (_feature.Data is not { State: not Common.State.New } card) return;
        tiles!.Restore(card);
        partialWins!.Restore(card);
        // A card left just before collecting has all its tiles turned at once by Restore, so the
        // next frame schedules Collect without another tap.
        _isFinishing = card.State == Common.State.Collectable;
    }

    /// <summary>The backend decides whether a place may still be uncovered.</summary>
    public void OnTileClicked(int index)
    {
        if (_feature.Data?.State is not (Common.State.New or Common.State.Reveal1 or Common.State.Reveal2)) return;
        if (!tiles!.tiles[index].UserRevealed) _feature.SendRevealRequest(index, OnRevealSuccess, OnRevealError);
    }

    private void OnRevealSuccess(int tileIndex)
    {
        // The player may have closed the scene while the request was under way; the feature keeps
        // the new card all the same.
        if (!this.IsAlive() || _feature.Data is not { } card) return;
        trouble?.SetActive(false);
        tiles!.Reveal(card, tileIndex);
        partialWins!.Refresh(card);
        if (card.State == Common.State.Collectable) this.DelayAction(TransitionToGameEnd, BeforeTheOthers);
    }

    private void OnRevealError()
    {
        Log.Error("Reveal failed", "[Match3]");
        if (this.IsAlive()) trouble?.SetActive(true);
    }

    private void TransitionToGameEnd()
    {
        tiles!.AutoRevealNotSelectedTiles(_feature.Data!);
        // The tiles are still turning here; AllRevealed holds OnFrame back until the last one has
        // finished.
        _isFinishing = true;
    }

    protected override void OnFrame()
    {
        if (!_isFinishing || !tiles!.AllRevealed) return;
        // Cleared first, or each further frame would schedule another Collect.
        _isFinishing = false;
        this.DelayAction(Collect, BeforeCollecting);
    }

    public void Collect()
    {
        collectTrouble?.SetActive(false);
        _feature.SendCollectRequest(OnCollectSuccess);
    }

    private void OnCollectSuccess(bool isSuccess)
    {
        if (!this.IsAlive()) return;
        collectTrouble?.SetActive(!isSuccess);
        if (!isSuccess) return;
        winScreen!.Show(_feature.Data!);
        // Gets the same time as the counting on the win screen, so the marks are spread over the
        // count.
        partialWins!.DisplayCheckMarks(_feature.Data!, WIN_NUMBER_STREAM_EFFECT_TIME);
    }

    /// <summary>Further cards, for jokers.</summary>
    public void OpenShop() => App.Instance.Scenes.ShowOverlayScene(BuyScene.Address, saveHistory: false);
}
