/*
 * Loads one sound through SkinLoad and puts it on the AudioSource beside it. A load starts from
 * OnStart, from a new Address or from an outside call to SetSkinAsync, and SkinLoad holds the
 * clip's handle until the next load ends or the component is destroyed.
 */
namespace Source.AssetManagement.Assets.Skinable;

/// <summary>Loads a sound of the active skin into the audio source of its object.</summary>
[Requires(typeof(AudioSource))]
public class SkinableAudioInjector : Component, ISkinable
{
    [AssetAddress] public string address = "";

    private readonly SkinLoad _load;
    private AudioSource? _audioSource;

    public SkinableAudioInjector() => _load = new SkinLoad(this);

    public AudioSource AudioSource => _audioSource ??= GetComponent<AudioSource>()!;
    public bool IsLoading => _load.IsLoading;
    public bool HasFinishedLoading => _load.HasFinishedLoading;
    public bool HasErrorLoading => _load.HasErrorLoading;
    public bool IsSkinned => AudioSource.Clip != null;
    public string[] SerializedAddresses => [address];

    public string Address
    {
        get => address;
        set
        {
            address = value;
            _ = SetSkinAsync(true);
        }
    }

    protected override void OnStart()
    {
        // SetSkinAsync may have been called before the first frame, so a load that runs or has
        // ended is not repeated here.
        if (!IsLoading && !HasFinishedLoading) _ = SetSkinAsync(true);
    }

    protected override void OnDestroy() => Release();

    public void Release() => _load.Release();

    public Task SetSkinAsync(bool sendDownloadEvent) => _load.RunAsync(async () =>
    {
        var clip = await _load.GetAsync<AudioClip>(address, sendDownloadEvent);
        if (clip == null) _load.HasErrorLoading = true;
        // The component may have been destroyed during the await. A null clip is assigned too,
        // since RunAsync gives the previous clip's handle back afterwards.
        if (this.IsAlive()) AudioSource.Clip = clip;
    });
}
