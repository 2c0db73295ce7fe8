/*
 * Fetches a sprite sheet of the skin, sorts its frames and hands them to the inherited Spritesheet
 * property, which shows a frame and starts an animation that was waiting for frames. SetSkinAsync
 * runs LoadAsync through SkinLoad, which lets one load run at a time and holds the handles. The
 * image's colour is set aside during the load and restored after it.
 */
namespace Source.AssetManagement.Assets.Skinable;

/// <summary>Plays a sheet of sprites from the active skin, in the order of the numbers that end their names.</summary>
public class SkinableSpriteSheetAnimator : SpriteSheetAnimator, ISkinable
{
    [AssetAddress] public string address = "";
    [AssetAddress] public string colorAddress = "";

    private readonly SkinLoad _load;

    public SkinableSpriteSheetAnimator() => _load = new SkinLoad(this);

    public bool IsLoading => _load.IsLoading;
    public bool HasFinishedLoading => _load.HasFinishedLoading;
    public bool HasErrorLoading => _load.HasErrorLoading;
    public bool IsSkinned => Spritesheet is { Length: > 0 } || Img.Sprite != null;
    public string[] SerializedAddresses => [address, colorAddress];

    public string Address
    {
        get => address;
        set
        {
            address = value;
            _ = SetSkinAsync(true);
        }
    }

    public string ColorAddress
    {
        get => colorAddress;
        set
        {
            colorAddress = value;
            _ = SetSkinAsync(true);
        }
    }

    protected override void OnStart()
    {
        if (!IsLoading && !HasFinishedLoading) _ = SetSkinAsync(true);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Release();
    }

    public void Release() => _load.Release();

    public async Task SetSkinAsync(bool sendDownloadEvent)
    {
        // Remembered to notice a change during the load: if Address goes from A to B meanwhile,
        // RunAsync refuses the setter's own call, and this one loads B once A is done.
        string wanted = address;
        // Another sheet may be asked for while this one is on its way.
        if (await _load.RunAsync(() => LoadAsync(sendDownloadEvent)) && this.IsAlive() && address != wanted) await SetSkinAsync(true);
    }

    private async Task LoadAsync(bool sendDownloadEvent)
    {
        if (address == "") Img.Sprite = null;
        else
        {
            // Must be read before the next line clears the colour, or the image's own colour would
            // be lost.
            var backupColor = _load.ColorToRestore(Img.Color);
            if (Img.Sprite == null) Img.Color = Color.Clear;
            var frames = await _load.GetSheetAsync(address, sendDownloadEvent);
            if (!this.IsAlive()) return;
            if (frames == null) _load.HasErrorLoading = true;
            Spritesheet = frames == null ? null : InOrder(frames);
            // Without frames the image stays clear, and SkinLoad keeps the backup colour for a
            // later load that succeeds.
            Img.Color = _load.ColorAfter(frames != null, backupColor);
        }
        // Comes after the colour is restored because the tint keeps the opacity it finds; an image
        // without frames thus stays invisible.
        await _load.TintAsync(Img, colorAddress);
    }

    internal static Sprite[] InOrder(IEnumerable<Sprite> frames) => [.. frames.OrderBy(FrameNumber)];

    /// <summary>
    /// "walk_10" gives 10 and so sorts after "walk_2", which plain text order would reverse. A name
    /// without an underscore is parsed whole, and one without a number counts as 0; equal numbers
    /// keep their given order.
    /// </summary>
    private static int FrameNumber(Sprite frame) =>
        int.TryParse(frame.Name[(frame.Name.LastIndexOf('_') + 1)..], out int number) ? number : 0;
}
