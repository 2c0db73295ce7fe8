using Source.AssetManagement.Assets;

namespace Source.Core.Teasers;

/// <summary>Where a teaser appears. The names are part of remote settings.</summary>
public enum TeaserType
{
    /// <summary>Beside the running game.</summary>
    Game,

    /// <summary>On the turning strip of the lobby.</summary>
    Rotation,

    /// <summary>In the feature bar's list.</summary>
    Feature,

    /// <summary>On the tabs beside the running game.</summary>
    Tab,

    /// <summary>In the lobby's row.</summary>
    Lobby,

    /// <summary>On a named place of the feature bar.</summary>
    Bar,

    /// <summary>Over the feature bar's large area.</summary>
    Big,

    /// <summary>A screen of its own.</summary>
    Fullscreen,
}

/// <summary>A small tile with which a feature advertises itself.</summary>
public sealed class Teaser
{
    private const string Tag = "teasersystem";
    private static readonly Func<bool> Always = static () => true;

    private bool _isRemoved, _follows;

    public Teaser(BaseTeaserable teaserable, TeaserType type, string address, int priority, Func<bool>? condition)
    {
        (AssociatedTeaserable, Type, AssetAddress, Condition) = (teaserable, type, address, condition ?? Always);
        Priority = priority >= 0 ? priority : App.Instance.Teasers.GetTeaserPriority(this);
    }

    public BaseTeaserable AssociatedTeaserable { get; }
    public TeaserType Type { get; }

    /// <summary>The template of the tile.</summary>
    public string AssetAddress { get; }
    public Func<bool> Condition { get; }

    /// <summary>Lower ones come first.</summary>
    public int Priority { get; set; }

    public event Action? Removed;

    /// <summary>
    /// Makes the tile and skins it. One of the callbacks runs: the first only when the tile can be shown, none after <see cref="Remove"/>.
    /// Who has none for a failure gets a tile whose pictures could not be fetched as soon as they come.
    /// </summary>
    public async void Load(Action<Engine.SceneObject> onComplete, Action? onFailed = null)
    {
        var tile = await MakeTileAsync();
        if (_isRemoved) tile?.Destroy();
        else if (tile != null) onComplete(tile);
        else if (onFailed != null) onFailed();
        else AssetManager.WhenComes<Engine.SceneObject>(AssetAddress, () => Load(onComplete));
    }

    private async Task<Engine.SceneObject?> MakeTileAsync()
    {
        if (_isRemoved) return null;
        // From here on only: lists ask for records all the time, and most are thrown away unused.
        if (!_follows) AssociatedTeaserable.TeaserableRemoved += Remove;
        _follows = true;
        var handle = AssetManager.InstantiateSkinnedAsset(AssetAddress, null, false, sendEvent: false);
        if (!handle.IsValid) return null;
        await handle.Task;
        if (handle.Result is not { } tile) return null;
        bool succeeded = false;
        await AssetPreloader.PreloadChildren(tile, includeInactive: false, sendEvent: false, success => succeeded = success);
        if (!succeeded) Log.Error($"{Type} Teaser loaded with errors. {AssetAddress}", Tag);
        if (!succeeded || _isRemoved)
        {
            tile.Destroy();
            return null;
        }
        try
        {
            tile.GetComponent<DefaultTeaser>()?.Initialize(this);
        }
        catch (Exception e)
        {
            Log.Error($"{Type} Teaser could not begin. {AssetAddress}: {e}", Tag);
        }
        return tile;
    }

    /// <summary>Takes the tile away, or stops it on its way in.</summary>
    public void Remove()
    {
        var told = Removed;
        LetGo();
        told?.Invoke();
    }

    /// <summary>For a closing screen: the feature lives on and must not keep what showed its tile.</summary>
    public void LetGo()
    {
        _isRemoved = true;
        AssociatedTeaserable.TeaserableRemoved -= Remove;
        Removed = null;
    }
}
