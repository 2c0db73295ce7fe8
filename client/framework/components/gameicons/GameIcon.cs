using System.Numerics;
using Source.AssetManagement.Assets;
using Source.Components.Touch;

namespace Source.Components.GameIcons;

/// <summary>The picture of a game that starts it. It loads nothing before it is first seen, and carries overlays such as locks and jackpots.</summary>
public abstract class GameIcon : DefaultButton
{
    /// <summary>The layer of an overlay: before or behind the picture.</summary>
    public enum OverlayPosition { Foreground, Background }

    /// <summary>A screenful of icons loads over this many frames.</summary>
    private const int LoadFrames = 4;

    private const double FadeTime = 0.2;

    public RemoteImage? remoteImage;

    /// <summary>Stands in until the content is there.</summary>
    public SceneObject? placeholder;
    public CanvasGroup? contentCanvasGroup, placeholderCanvasGroup;

    /// <summary>Tells the game's name when its picture cannot be had.</summary>
    public SceneObject? missingPicture;

    /// <summary>The layers that hold the overlays.</summary>
    public SceneObject? frontLayer, backLayer;

    /// <summary>By their templates; those without an overlay have none.</summary>
    private readonly Dictionary<string, GameIconOverlayBase?> _overlays = [];
    private readonly Dictionary<(OverlayPosition, TextAnchor), SceneObject> _anchors = [];
    private Game? _game;
    private bool? _visible;
    private bool _isLoading;
    private RayCastTarget? _rayCastTarget;

    /// <summary>A load was scheduled. Cleared, <see cref="LoadContent"/> begins again.</summary>
    protected internal bool _contentStartedLoading;

    public RayCastTarget? RayCastTarget => _rayCastTarget ??= GetComponent<RayCastTarget>();

    /// <summary>The row in which the icon stands; the game gets to know it.</summary>
    public GamesCategory? Category { get; set; }
    public bool IsContentLoaded { get; set; }

    /// <summary>Set once.</summary>
    public Game? Game
    {
        get => _game;
        set
        {
            if (value == null) Log.Error("A GameIcons game can't be reset!");
            else if (_game != null) Log.Error("Replacing a Game on an GameIcon, is not supported!");
            else
            {
                _game = value;
                if (Visible) LoadContent();
            }
        }
    }

    public bool Visible
    {
        get => _visible == true;
        set
        {
            if (_visible == value || !IsActiveAndEnabled) return;
            _visible = value;
            if (RayCastTarget is { } target) target.HitTarget = value;
            if (placeholderCanvasGroup.IsAlive()) placeholderCanvasGroup.Alpha = value && !IsContentLoaded ? 1 : 0;
            if (contentCanvasGroup != null)
            {
                Tween.KillAll(contentCanvasGroup);
                contentCanvasGroup.Alpha = value && IsContentLoaded ? 1 : 0;
            }
            if (value)
            {
                OnShow();
                LoadContent();
            }
            else OnHide();
        }
    }

    public abstract string? IconUrl { get; }

    /// <summary>Templates of the overlays that this game's icon carries.</summary>
    public abstract List<string>? GetOverlaysTemplateAddresses(Game game);

    protected abstract void ContentLoaded();
    protected virtual void OnShow() { }
    protected virtual void OnHide() { }

    protected override void OnEnable()
    {
        if (Visible) LoadContent();
    }

    // ---- content

    /// <summary>Loads picture and overlays within the next frames, once.</summary>
    public void LoadContent()
    {
        if (_contentStartedLoading || IsContentLoaded || _game == null || !IsActiveAndEnabled) return;
        _contentStartedLoading = true;
        this.DelayActionByFrame(() => _ = LoadContentAsync(_game), Random.Shared.Next(1, LoadFrames + 1));
    }

    // An icon that leaves the view before its turn came tries again when it comes back.
    protected override void OnDisable()
    {
        base.OnDisable();
        _contentStartedLoading = _isLoading;
    }

    protected virtual Task LoadPicturesAsync(Game game) => remoteImage?.LoadUrl(IconUrl) ?? Task.CompletedTask;

    private async Task LoadContentAsync(Game game)
    {
        _isLoading = true;
        var pictures = LoadPicturesAsync(game);
        // Before the pictures, which may take long: a tap on a locked game must find its lock.
        await SpawnOverlaysAsync(game);
        await pictures;
        _isLoading = false;
        if (!this.IsAlive()) return;
        IsContentLoaded = true;
        if (remoteImage is { IsLoaded: false } && missingPicture != null)
        {
            missingPicture.SetActive(true);
            missingPicture.GetComponentInChildren<Text>()!.Value = game.Name;
            // It may come later.
            remoteImage.OnLoaded += isPicture => missingPicture.SetActive(!isPicture);
        }
        if (Visible) ShowContent();
        ContentLoaded();
    }

    private async Task SpawnOverlaysAsync(Game game)
    {
        var missing = GetOverlaysTemplateAddresses(game)?.Where(address => !_overlays.ContainsKey(address)).ToArray() ?? [];
        foreach (var address in missing) _overlays[address] = null;
        var overlays = await Task.WhenAll(missing.Select(SpawnOverlay));
        foreach (var (address, overlay) in missing.Zip(overlays)) _overlays[address] = overlay;
    }

    /// <summary>A feature marks other games than before: signs come and go while the icon is seen.</summary>
    private void RefreshOverlays()
    {
        if (!IsContentLoaded || _game == null) return;
        var wanted = GetOverlaysTemplateAddresses(_game) ?? [];
        foreach (var (address, overlay) in _overlays.ToArray())
        {
            if (overlay == null || wanted.Contains(address)) continue;
            overlay.SceneObject.Destroy();
            _overlays.Remove(address);
        }
        _ = SpawnOverlaysAsync(_game);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (App.Instance is { } app) app.Data.Games.SignsChanged += RefreshOverlays;
    }

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Data.Games.SignsChanged -= RefreshOverlays;
    }

    /// <summary>The picture appears on its placeholder, which then has done its work.</summary>
    private void ShowContent()
    {
        if (contentCanvasGroup != null) contentCanvasGroup.FadeTo(1, FadeTime).OnComplete(() => placeholder?.Destroy());
        else placeholder?.Destroy();
    }

    /// <summary>None when the template has no overlay on its root, or when the icon is gone by then.</summary>
    public async Task<GameIconOverlayBase?> SpawnOverlay(string overlayTemplateAddress)
    {
        if (await AssetManager.InstantiateSkinnedAssetAsync(overlayTemplateAddress, backLayer, this) is not { } instance) return null;
        if (instance.GetComponent<GameIconOverlayBase>() is not { } overlay)
        {
            Log.Error($"The template '{overlayTemplateAddress}' has no overlay component on its root and is skipped.");
            instance.Destroy();
            return null;
        }
        if (!this.IsAlive()) return null;
        instance.SetParent(GetOverlayParent(overlay.Order, overlay.Position), keepWorldPlace: false);
        overlay.InitializeInternal(this);
        return overlay;
    }

    /// <summary>The point of the icon on which an overlay of that layer and place stands.</summary>
    public SceneObject? GetOverlayParent(OverlayPosition order, TextAnchor position)
    {
        if (_anchors.TryGetValue((order, position), out var known)) return known;
        if ((order == OverlayPosition.Background ? backLayer : frontLayer) is not { } layer) return null;
        var anchor = new SceneObject(position.ToString(), layer);
        anchor.Box.AnchorMin = anchor.Box.AnchorMax = new Vector2((int)position % 3 / 2f, 1 - (int)position / 3 / 2f);
        anchor.Box.SizeDelta = Vector2.Zero;
        return _anchors[(order, position)] = anchor;
    }

    public SceneObject? GetForegroundParent(TextAnchor position) => GetOverlayParent(OverlayPosition.Foreground, position);
    public SceneObject? GetBackgroundParent(TextAnchor position) => GetOverlayParent(OverlayPosition.Background, position);

    // ---- taps

    protected override void ActualClick()
    {
        bool isBlocked = false;
        foreach (var overlay in _overlays.Values.OfType<GameIconOverlayBase>())
        {
            overlay.OnGameIconClicked();
            isBlocked |= overlay.BlocksDefaultClickBehaviour;
        }
        if (!isBlocked) DefaultClickBehaviour();
    }

    /// <summary>Whoever holds a game wants to keep it at hand.</summary>
    protected override void ActualPointerHoldDown()
    {
        if (_game != null) Features.Favorites.Feature.Instance.ShowFavoritePopup(_game);
    }

    /// <summary>Starts the game.</summary>
    public void DefaultClickBehaviour() => Game?.Play(Category);
}
