/*
 * Keeps the map in step with the server's records and turns taps into actions. UpdateView takes a
 * stage, clears the map when the stage or game is another, and gives each tile its record; the
 * tiles' static events then bring puffs, rewards and the marks of diggers. A tap opens the
 * selector, whose choice passes through SendGameAction to the event. While the player's own dig
 * runs, _canUseSelector blocks further taps. Initialize must come before the first update, as it
 * builds the pools and the lookup of tiles.
 */
using System.Numerics;
using Source.Components.SwitchView;
using Source.Events.DinoDigger.Network;
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Components.GameMap;

/// <summary>The map of four by seven tiles: the player digs there or holds his detector over them, and sees the others dig.</summary>
public sealed class MapController : SwitchViewController
{
    private const int Columns = 4, Rows = 7;
    private const double MarkerTime = 5, BannerFade = 0.3, BannerTime = 2;

    public DigProgression? digProgression;
    public PuffAnimation? puffAnimationPrefab;

    /// <summary>The ground of each stage.</summary>
    public List<string> stagesAddresses = [];
    public CellSelector? selector;

    /// <summary>Announces the next stage.</summary>
    public CanvasGroup? newRound;
    public TileReward? tileRewardPrefab;
    public DetectorFx? detectorFxPrefab;

    /// <summary>Row by row.</summary>
    public List<Tile> tiles = [];
    public AutoClose? autoClose;
    public SceneObject? rewardsHolder, animationsHolder, playersHolder;
    public Player? playerPrefab;
    public float rewardShowTime = 1, digDuration = 2;

    /// <summary>
    /// Keyed by the server's coordinates, which count from one: (1,1) to (4,7).
    /// </summary>
    private readonly Dictionary<Vector2, Tile> _tilesMap = [];
    /// <summary>
    /// For each shape, the tiles with its bones that are open so far.
    /// </summary>
    private readonly Dictionary<string, HashSet<Tile>> _completedShapes = [];
    /// <summary>
    /// By the middle tile of each detector use, so that its waves start only once.
    /// </summary>
    private readonly Dictionary<Vector2, DetectorFx> _detectorsFx = [];
    private PrefabPool<PuffAnimation> _puffAnimPool = null!;
    private PrefabPool<DetectorFx> _detectorFxPool = null!;
    private PrefabPool<TileReward> _tileRewardPool = null!;
    private PlayerStorage _playerStorage = null!;
    private SkinableImage? _background;
    private Sequence? _banner;
    /// <summary>
    /// _canUseSelector is false from the start of the player's own dig until its progress ends or
    /// the map is cleared.
    /// </summary>
    private bool _isInitialized, _canUseSelector = true;
    /// <summary>
    /// -1 means that no stage has been shown in this game.
    /// </summary>
    private int _currentStage = -1;
    /// <summary>
    /// Where the player's last dig was shown, so that the same dig reported again does not start
    /// over.
    /// </summary>
    private Vector2? _lastDigPosition;

    public void Initialize()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        selector!.Initialize();
        newRound!.Alpha = 0;
        _puffAnimPool = new PrefabPool<PuffAnimation>(puffAnimationPrefab!, animationsHolder, 2, true, false);
        _detectorFxPool = new PrefabPool<DetectorFx>(detectorFxPrefab!, animationsHolder, 3, true, false);
        _tileRewardPool = new PrefabPool<TileReward>(tileRewardPrefab!, rewardsHolder, 1, true, false);
        _playerStorage = new PlayerStorage(playerPrefab!, playersHolder!);
        SetupTilesMatrix();
    }

    private void SetupTilesMatrix()
    {
        var matrix = ConvertMatrix(tiles.ToArray(), Columns, Rows);
        for (int x = 0; x < Columns; x++)
            for (int y = 0; y < Rows; y++)
            {
                // The matrix counts from zero and the keys from one: the sixth tile in the list
                // has index 5, lands in matrix[1, 1] and is found under (2,2).
                var tile = _tilesMap[new Vector2(x + 1, y + 1)] = matrix[x, y];
                tile.SceneObject.Name = $"Tile [{x + 1},{y + 1}]";
                tile.Initialize();
            }
    }

    public static T[,] ConvertMatrix<T>(T[] arr, int m, int n)
    {
        var matrix = new T[m, n];
        // The remainder by the width gives the column and the quotient the row. More than m * n
        // items would run over the edge of the matrix; with fewer, the last cells stay at their
        // default.
        for (int i = 0; i < arr.Length; i++) matrix[i % m, i / m] = arr[i];
        return matrix;
    }

    /// <summary>
    /// Null for a place outside the map, which callers have to expect of server data.
    /// </summary>
    public Tile? GetTile(int x, int y) => _tilesMap.GetValueOrDefault(new Vector2(x, y));

    protected override void OnEnable()
    {
        // These events are static and outlive the map. Without the matching removal in OnDisable
        // they would go on calling a closed map and keep it in memory.
        Tile.OnUncovered += OnTileUncovered;
        Tile.OnReward += AddTileReward;
        Tile.OnTap += OnTapTile;
        Tile.OnDig += OnTileDig;
        selector!.OnGameAction += SendGameAction;
    }

    protected override void OnDisable()
    {
        Tile.OnUncovered -= OnTileUncovered;
        Tile.OnReward -= AddTileReward;
        Tile.OnTap -= OnTapTile;
        Tile.OnDig -= OnTileDig;
        selector!.OnGameAction -= SendGameAction;
    }

    // ---- what the server tells

    public void UpdateView(GameData? data)
    {
        // A record without stages leaves the map as it is.
        if (data?.Stages is not { } stage) return;
        ShowBackground(stage.Current);
        // Worked out before _currentStage is overwritten below. From 1 to 2 is a new stage; from
        // -1 to 1 is just the first map and gets no banner.
        bool isNewStage = _currentStage >= 0 && _currentStage < stage.Current;
        // Nothing grows over again: a closed tile where one was open belongs to another game.
        if (_currentStage != stage.Current || stage.Tiles.Any(record => record.Status == TileStatus.Hidden && GetTile(record.X, record.Y) is { IsOpen: true })) Clear();
        if (isNewStage) ShowBanner();
        _currentStage = stage.Current;
        // Records come again and again during a countdown; AutoClose.Play keeps its own clock as
        // long as the offset differs by less than two seconds.
        if (data.AutoClose is { Hint: true } countdown) autoClose!.Play(countdown.Offset);
        else autoClose!.Stop();
        foreach (var record in stage.Tiles)
        {
            if (GetTile(record.X, record.Y) is not { } tile)
            {
                Log.Warning($"Tile Count Mismatch: {record.Coordinate}", "dino-digger");
                continue;
            }
            // The tile gets its record before the shapes are counted, because AddValidMark reads
            // the Data of the tiles.
            tile.UpdateView(record);
            UpdateCompletedShapes(tile, record);
        }
        if (selector!.Target is { IsHidden: false }) selector.Hide(); // somebody else was faster
    }

    /// <summary>The next map is that of another game: it comes without a banner.</summary>
    public void NewGame()
    {
        // Makes the next UpdateView clear the map and skip the banner.
        _currentStage = -1;
        Clear();
        // The markers of other players last from stage to stage and go only with the game; Clear
        // does not touch them.
        _playerStorage.Destroy();
    }

    private void Clear()
    {
        _completedShapes.Clear();
        // The dictionary and the pool are emptied together. An entry left behind would keep a
        // detector at the same place from showing its waves.
        _detectorsFx.Clear();
        _detectorFxPool.DisposeAll();
        _lastDigPosition = null;
        // The callback that unlocks the selector hangs on a finished progress, and the next line
        // cuts that short, so the unlocking is done here.
        _canUseSelector = true;
        digProgression!.KillProgressAnimation();
        selector!.Hide();
        foreach (var tile in tiles) tile.ResetTile();
    }

    private void ShowBackground(int stage)
    {
        _background ??= GetComponent<SkinableImage>();
        // Stage 1 uses stagesAddresses[0]. A stage out of range or an empty address keeps the
        // ground that is there.
        if (stage < 1 || stage > stagesAddresses.Count || stagesAddresses[stage - 1] is not { Length: > 0 } address || _background == null) return;
        if (_background.Address != address) _background.Address = address;
    }

    private void ShowBanner()
    {
        _banner?.Kill();
        // Fades in for 0.3 seconds, stays for 2 and fades out for 0.3, so 2.6 in all. A banner
        // still running is stopped first.
        _banner = new Sequence().SetTarget(newRound!).Append(newRound!.FadeTo(1, BannerFade)).AppendPause(BannerTime).Append(newRound!.FadeTo(0, BannerFade));
    }

    private void UpdateCompletedShapes(Tile tile, TileData data)
    {
        // Only an open tile with something in it counts towards a shape.
        if (data.Status != TileStatus.Open || data.IsEmpty) return;
        if (!_completedShapes.TryGetValue(data.Shape!, out var found)) _completedShapes[data.Shape!] = found = [];
        // Add returns false for a tile already counted, so repeated records do not bring a second
        // mark. A shape of three bones gets its mark with the third open tile; a single bone gets
        // none.
        if (found.Add(tile) && data.BonesCount > 1 && found.Count == data.BonesCount) AddValidMark(data.Shape!);
    }

    /// <summary>
    /// Picks the tile with the largest Y, and among equals the largest X: of (3,1), (1,2) and (2,2)
    /// it is (2,2).
    /// </summary>
    private void AddValidMark(string shape) => _completedShapes[shape].MaxBy(tile => (tile.Data!.Y, tile.Data.X))!.AddValidMark();

    /// <summary>What the player's detectors have found shines through the grass.</summary>
    public void ShowDetectors(DetectorData? data)
    {
        foreach (var record in data?.Tiles ?? [])
        {
            if (GetTile(record.X, record.Y) is not { } tile) continue;
            // A detector covers several tiles, but the waves belong to its middle one. The records
            // are told again with later updates, hence the check for waves already started.
            if (record.Center && !_detectorsFx.ContainsKey(record.Coordinate))
            {
                _detectorsFx[record.Coordinate] = _detectorFxPool.Spawn()!;
                _detectorsFx[record.Coordinate].Play(tile.position);
            }
            // Runs for each record with a tile, whether or not it is the middle one.
            tile.DiscoverDetectedBone(record);
        }
    }

    // ---- what the player does

    private void OnTapTile(Tile tile)
    {
        // Taps are ignored while the player's own dig is in progress.
        if (_canUseSelector) selector!.ShowMenu(tile);
    }

    public void SendGameAction(string gameAction, Tile target)
    {
        if (Event.Instance.Data is not { } data) return;
        // Digging draws on both kinds of shovels: 1 earned and 2 from the user's record make 3. An
        // unknown action gives -1, which neither sends anything nor opens the shop.
        int left = gameAction switch
        {
            GameActions.Detector => data.UserData?.DetectorAmount ?? 0,
            GameActions.DigUp => (data.ShovelData?.Amount ?? 0) + (data.UserData?.ShovelAmount ?? 0),
            _ => -1,
        };
        // The amounts are only read here, not lowered. With none left the shop opens, provided
        // that the game's record brings one.
        if (left > 0)
        {
            Event.Instance.TriggerAction(gameAction, target);
            if (gameAction == GameActions.Detector) SoundController.Play(SfxList.detector01);
        }
        else if (left == 0 && data.GameData?.Shop is { } shop) Event.Instance.OpenShopLayer(shop);
    }

    // ---- what happens on the map

    private void OnTileDig(Tile target)
    {
        var digger = target.Data!.UserId!;
        if (digger != App.Instance.UserId)
        {
            var rival = _playerStorage.GetPlayer(digger);
            rival.Initialize(digger);
            rival.Show(target.position.X, target.position.Y);
            // The delay carries the digger's id, so that each rival has a timer of his own for
            // hiding his marker after five seconds.
            this.DelayActionWithId(digger, rival.Hide, MarkerTime);
            return;
        }
        // A dig of his own is already being shown, and its progress should run to the end.
        if (!_canUseSelector) return;
        // The same tile told again after the progress has ended: it is not played a second time.
        if (target.position == _lastDigPosition)
        {
            digProgression!.KillProgressAnimation();
            return;
        }
        _lastDigPosition = target.position;
        SoundController.PlayRandomShovel();
        // Locks the selector until the callback below opens it after digDuration, or until Clear
        // does.
        _canUseSelector = false;
        digProgression!.Box!.AnchoredPosition = target.position;
        digProgression.Play(digDuration, () => _canUseSelector = true);
    }

    private void OnTileUncovered(Tile target)
    {
        var puff = _puffAnimPool.Spawn()!;
        // Called for each puff, new or used before; only the first call has an effect.
        puff.Initialize(_puffAnimPool);
        puff.Play(target.position.X, target.position.Y);
        if (target.Data!.IsEmpty) SoundController.PlayRandomEmptyField();
        else SoundController.PlayRandomItemDinoField();
    }

    private void AddTileReward(RewardData? reward, Vector2 position)
    {
        // Without a reward nothing is taken from the pool. The pool is passed along because the
        // reward returns itself after fading.
        if (reward != null) _tileRewardPool.Spawn()!.Show(reward, position, rewardShowTime, _tileRewardPool);
    }
}
