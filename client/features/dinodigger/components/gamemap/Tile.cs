using System.Numerics;
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Components.GameMap;

/// <summary>A square of the map: grass, and below it earth or a part of a bone.</summary>
public sealed class Tile : Component
{
    private const string _tileShapeAddressPrefix = "dinodigger/Images/shapes";

    public SkinableImage? shapeImg;

    /// <summary>Stands on one tile of each bone that is whole.</summary>
    public SceneObject? validMark;
    public SceneObject? grass;

    /// <summary>Lets a bone that a detector has found come and go.</summary>
    public TweenAnimation? glimmer;
    public Vector2 position;

    /// <summary>Where the menu of tools and its arrow stand for this tile, so that they stay on the map.</summary>
    public Vector2 menuPosition, arrowPosition, arrowScale = Vector2.One;

    private TileStatus _currentStatus;
    private bool _isInitialized, _isFirstUpdate = true;

    /// <summary>It was opened before the player's eyes.</summary>
    public static event Action<Tile>? OnUncovered;

    /// <summary>Somebody digs there; told again with all news of it.</summary>
    public static event Action<Tile>? OnDig;
    public static event Action<RewardData, Vector2>? OnReward;
    public static event Action<Tile>? OnTap;

    public TileData? Data { get; private set; }
    public bool IsOpen => _currentStatus == TileStatus.Open;
    public bool IsHidden => _currentStatus == TileStatus.Hidden;

    public void Initialize()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        GetComponent<DefaultButton>()!.Clicked += OnTapTile;
        ResetTile();
    }

    private void OnTapTile()
    {
        if (Data is { Status: TileStatus.Hidden }) OnTap?.Invoke(this);
    }

    public void ResetTile()
    {
        _currentStatus = TileStatus.Hidden;
        _isFirstUpdate = true;
        StopGlimmer();
        shapeImg!.SceneObject.SetActive(false);
        SetShape("");
        validMark!.SetActive(false);
        grass!.SetActive(true);
        GetComponent<DefaultButton>()!.Interactable = true;
    }

    public void UpdateView(TileData data)
    {
        Data = data;
        if (data.Status == TileStatus.Hidden) return;
        bool wasSeenClosed = !_isFirstUpdate && _currentStatus != TileStatus.Open;
        (_isFirstUpdate, _currentStatus) = (false, data.Status);
        if (data.Status == TileStatus.Dig)
        {
            if (data.UserId is { Length: > 0 }) OnDig?.Invoke(this);
            return;
        }
        OpenTile(data);
        if (!wasSeenClosed) return;
        OnUncovered?.Invoke(this);
        if (data.Reward != null) OnReward?.Invoke(data.Reward, position);
    }

    private void OpenTile(TileData data)
    {
        StopGlimmer();
        grass!.SetActive(false);
        GetComponent<DefaultButton>()!.Interactable = false;
        shapeImg!.SceneObject.SetActive(true);
        SetShape(GetBoneAddress(data));
    }

    /// <summary>Only as long as nobody has looked for himself.</summary>
    public void DiscoverDetectedBone(TileData target)
    {
        if (_currentStatus != TileStatus.Hidden || target.Status != TileStatus.Hidden || target.IsEmpty || shapeImg!.SceneObject.ActiveSelf) return;
        SetShape(GetBoneAddress(target));
        shapeImg.SceneObject.SetActive(true);
        glimmer!.Tween!.Restart();
    }

    private void StopGlimmer()
    {
        glimmer!.Tween!.Pause();
        glimmer.GetComponent<CanvasGroup>()!.Alpha = 1;
    }

    public void AddValidMark() => validMark!.SetActive(true);

    private void SetShape(string address)
    {
        if (shapeImg!.Address != address) shapeImg.Address = address;
    }

    private static string GetBoneAddress(TileData data)
    {
        if (data.IsEmpty) return "";
        var shape = data.Shape!.Replace('-', '_');
        return $"{_tileShapeAddressPrefix}/{shape}/shape_{shape}_0{data.Part}";
    }
}
