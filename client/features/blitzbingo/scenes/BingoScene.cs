using Source.Components.TopBar;
using Source.Events.BlitzBingo.Components;

namespace Source.Events.BlitzBingo.Scenes;

/// <summary>
/// The draw: every few seconds the backend sends a ball, and the player taps its number on his ticket. A game that was left goes on
/// where it stood.
/// </summary>
public sealed class BingoScene : SceneController
{
    private const string Sounds = "blitzbingo/assets/sounds/", Digits = "blitzbingo/assets/game_layer/countdown_";
    private const int Side = 5, ShownBalls = 4;

    /// <summary>Seconds.</summary>
    private const double DigitFades = 0.5, BallRolls = 1, BeforeResult = 1.5;

    public NumberField? numberFieldPrefab;
    public SceneObject? fieldContent, ballContainer;
    public SkinableText? hitAmount, bingoReward, hitCount, missCount, bingoCount, collectAmountLabel;

    /// <summary>The first is where a new ball comes from; a ball that reaches the last one leaves.</summary>
    public List<Box> ballTransforms = [];
    public Ball? redBallPrefab, orangeBallPrefab, yellowBallPrefab, greenBallPrefab, blueBallPrefab;
    public Image? logo, statsFlash;
    public SceneObject? collectLayerContent;

    /// <summary>What the ticket brought, and that it brought nothing, each with the way on.</summary>
    public SceneObject? winText, noWinText;

    /// <summary>A full line is celebrated; without one the hits are named.</summary>
    public SceneObject? bingoTitle;
    public LocalizedText? hitsTitle;

    /// <summary>What to do, as long as nothing has been drawn.</summary>
    public SceneObject? instruction;

    /// <summary>Shown when a ball did not come, and when the event ended meanwhile.</summary>
    public SceneObject? trouble, over;
    public SkinableImage? countdownNumber;
    public Jukebox? jukebox;

    /// <summary>The newest first.</summary>
    private readonly List<(int Number, Ball Ball)> _playedBalls = [];
    private readonly Dictionary<int, NumberField> _fields = [];
    private readonly HashSet<int> _shownLines = [];
    private NumberField[,]? _matrix;
    private BlitzBingoEvent _bingo = null!;
    private int _countdown = 3;
    private DateTime _end;
    private bool _isRequesting, _hasEnded;

    /// <summary>The ticket by column and row.</summary>
    public NumberField[,]? FieldsMatrix => _matrix ??= _fields.Count < Side * Side ? null : ConvertFieldsToMatrix(_fields.Values, Side, Side);

    public override void Initialize(SceneParameter parameter)
    {
        _bingo = BlitzBingoEvent.Instance;
        if (_bingo is not { IsActive: true })
        {
            CloseScene();
            return;
        }
        _end = _bingo.EventEndTime;
        Play("lightning01");
        _bingo.Updated += OnDataUpdate;
        CreateNumberFields();
        FindBingo();
        for (int i = 0; i < ShownBalls; i++) UpdateDrawings(false);
        UpdateStats();
        countdownNumber?.SceneObject.SetActive(false);
        bool isFresh = _bingo.PlayedFields.Count == 0;
        instruction?.SetActive(isFresh);
        if (isFresh) this.DelayActionWithId("countdown", CountDown, 1, loops: 4, instant: true);
        else GameStart(false);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _bingo?.Updated -= OnDataUpdate;
    }

    private void CountDown()
    {
        if (countdownNumber == null) return;
        if (_countdown < 0)
        {
            instruction?.SetActive(false);
            countdownNumber.FadeTo(0, DigitFades).OnComplete(() => GameStart(true));
            return;
        }
        countdownNumber.SceneObject.SetActive(true);
        countdownNumber.Address = Digits + _countdown--;
        countdownNumber.SceneObject.PlayChildrenAnimations("countdown");
        Play(_countdown == 0 ? "countdown_end" : "countdown_step");
    }

    // ---- the draw

    public void GameStart(bool instant)
    {
        if (_bingo.DrawnBalls >= _bingo.TotalCollectableBalls) GameEnd();
        else this.DelayActionWithId("draw", RequestBall, Math.Max(_bingo.DrawSpeed, 0.5), loops: -1, instant: instant);
    }

    /// <summary>On a slow connection the next ball waits for this one, and one that did not come is asked for again.</summary>
    public async void RequestBall()
    {
        if (_isRequesting) return;
        if (_bingo.DrawnBalls >= _bingo.TotalCollectableBalls)
        {
            this.ClearDelayedActionWithId("draw");
            return;
        }
        _isRequesting = true;
        bool isDrawn = await _bingo.DrawBall();
        if (!this.IsAlive()) return;
        _isRequesting = false;
        trouble?.SetActive(!isDrawn && _bingo.IsActive);
    }

    private void OnDataUpdate(BlitzBingoEvent bingo)
    {
        // The next fair may have begun already.
        if (!bingo.IsActive || bingo.EventEndTime != _end)
        {
            // The backend has drawn the rest and booked what it brought.
            this.ClearAllDelayedActions();
            trouble?.SetActive(false);
            bool hasLost = noWinText is { ActiveInHierarchy: true };
            collectLayerContent?.SetActive(false);
            if (hasLost) CloseScene(); // there is nothing to tell
            else over?.SetActive(true);
            return;
        }
        // The ticket is collected: what it brought stays in sight until the screen is gone.
        if (bingo.Fields.Count == 0) return;
        foreach (var ball in bingo.Fields)
        {
            if (!_fields.TryGetValue(ball.Number, out var field) || !field.UpdateField(ball, false)) continue;
            statsFlash.Flash();
            Play("field_hit");
        }
        FindBingo();
        UpdateDrawings(true);
        UpdateStats();
        // The last tap may still have counted.
        if (collectLayerContent is { ActiveSelf: true } && bingo.CollectableOrStarted) ShowResult();
        if (bingo.TotalCollectableBalls == bingo.DrawnBalls) this.DelayActionWithId("end", GameEnd, bingo.DrawSpeed);
    }

    /// <summary>The last numbers may be tapped until the result shows.</summary>
    public void GameEnd()
    {
        if (_hasEnded) return;
        _hasEnded = true;
        foreach (var field in _fields.Values) field.CheckIfMissed();
        UpdateStats();
        this.DelayAction(ShowCollectLayer, BeforeResult);
    }

    // ---- the ticket

    public void CreateNumberFields()
    {
        fieldContent!.DestroyChildren();
        foreach (var ball in _bingo.Fields.OrderBy(ball => ball.Row).ThenBy(ball => ball.Column))
        {
            var field = numberFieldPrefab!.Copy(fieldContent);
            field.Initialize(ball);
            if (!ball.Clicked) field.Clicked += () => OnNumberHit(ball.Number);
            _fields[ball.Number] = field;
        }
    }

    public void OnNumberHit(int number) => _ = _bingo.HitField(number);

    public void UpdateStats()
    {
        hitCount?.Value = _bingo.HitCount.ToString();
        // A number that was drawn can still be tapped until it is crossed out.
        missCount?.Value = _fields.Values.Count(field => field is { Missed: true, IsClicked: false }).ToString();
        bingoReward?.Value = _bingo.PayoutBingoAmount.ToChipString(withChipIcon: true);
        hitAmount?.Value = _bingo.PayoutHitBonusAmount.ToChipString(withChipIcon: true);
        bingoCount?.Value = _bingo.HasBingo ? "1" : "0";
    }

    /// <summary>Adds the next ball that is not on the rail yet; the others roll on.</summary>
    public void UpdateDrawings(bool animateToPosition)
    {
        if (_bingo.PlayedFields is not { Count: > 0 } played) return;
        if (played.Find(drawing => !_playedBalls.Exists(ball => ball.Number == drawing.Number)) is { } next)
        {
            var prefab = next.Column switch { 1 => redBallPrefab, 2 => orangeBallPrefab, 3 => yellowBallPrefab, 4 => greenBallPrefab, _ => blueBallPrefab };
            var ball = prefab!.Copy(ballContainer!);
            ball.SceneObject.SetActive(true);
            ball.Initialize(next.Number);
            Put(ball.SceneObject.Box, ballTransforms[0]);
            _playedBalls.Insert(0, (next.Number, ball));
            if (animateToPosition) Play("release_ball");
        }
        for (int i = 0; i < _playedBalls.Count; i++)
        {
            var (number, ball) = _playedBalls[i];
            if (i + 1 >= ballTransforms.Count)
            {
                _playedBalls.RemoveAt(i);
                ball.SceneObject.Destroy();
                _fields.GetValueOrDefault(number)?.CheckIfMissed();
                break;
            }
            var place = ballTransforms[i + 1];
            if (animateToPosition)
            {
                ball.SceneObject.Box.MoveTo(place.AnchoredPosition, BallRolls);
                ball.Transform.ScaleTo(place.LocalScale, BallRolls);
            }
            else Put(ball.SceneObject.Box, place);
        }

        static void Put(Box ball, Box place) => (ball.AnchoredPosition, ball.LocalScale) = (place.AnchoredPosition, place.LocalScale);
    }

    // ---- full lines

    /// <summary>Marks them as soon as the backend knows of one.</summary>
    public void FindBingo()
    {
        if (!_bingo.HasBingo || FieldsMatrix is not { } matrix) return;
        int index = 0;
        foreach (var line in Lines(matrix))
        {
            index++;
            if (!Array.TrueForAll(line, field => field.IsActivate) || !_shownLines.Add(index)) continue;
            for (int place = 0; place < line.Length; place++) line[place].Bingo(place);
        }
    }

    private static IEnumerable<NumberField[]> Lines(NumberField[,] matrix)
    {
        for (int i = 0; i < Side; i++)
        {
            yield return GetColumn(matrix, i);
            yield return GetRow(matrix, i);
        }
        yield return GetLTRDiagonal(matrix);
        yield return GetRTLDiagonal(matrix);
    }

    public static NumberField[] GetColumn(NumberField[,] matrix, int rowNumber) => Line(i => matrix[rowNumber, i]);
    public static NumberField[] GetRow(NumberField[,] matrix, int columnNumber) => Line(i => matrix[i, columnNumber]);
    public static NumberField[] GetLTRDiagonal(NumberField[,] matrix) => Line(i => matrix[i, i]);
    public static NumberField[] GetRTLDiagonal(NumberField[,] matrix) => Line(i => matrix[i, Side - 1 - i]);
    private static NumberField[] Line(Func<int, NumberField> field) => [.. Enumerable.Range(0, Side).Select(field)];

    public static NumberField[,] ConvertFieldsToMatrix(IEnumerable<NumberField> fields, int width, int height)
    {
        var matrix = new NumberField[width, height];
        foreach (var field in fields) matrix[field.Column - 1, field.Row - 1] = field;
        return matrix;
    }

    // ---- the result

    public void ShowCollectLayer()
    {
        if (!_bingo.IsActive) return;
        collectLayerContent?.SetActive(true);
        ShowResult();
        if (!_bingo.HasBingo) return;
        logo.Flash();
        Play("win");
    }

    private void ShowResult()
    {
        bingoTitle?.SetActive(_bingo.HasBingo);
        hitsTitle?.SceneObject.SetActive(!_bingo.HasBingo);
        hitsTitle?.SetReplacements("amount", _bingo.HitCount.ToString(), "", "");
        winText?.SetActive(_bingo.TotalCollectAmount > 0);
        noWinText?.SetActive(_bingo.TotalCollectAmount == 0);
        collectAmountLabel?.Value = _bingo.TotalCollectAmount.ToChipString(withChipIcon: true);
    }

    public Task<bool> OnTapCollect() => _bingo.Collect();

    public void Celebrate()
    {
        if (winText is { ActiveSelf: true }) App.Instance.Purse.Fly(Money.Chips, collectAmountLabel?.Transform);
        // Beside the game the next ticket begins.
        if (App.Instance.Scenes.IsPlaySceneActive) App.Instance.Scenes.PlayScene!.ShowGameTeaser(_bingo);
        CloseScene();
    }

    private void Play(string sound) => jukebox?.PlayTrack(Sounds + sound);
}
