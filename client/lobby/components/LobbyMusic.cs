using Source.AssetManagement.Assets;
using Source.Features.Lobby.Scenes;

namespace Source.Features.Lobby.Components;

/// <summary>The lobby's music, for who looks at it. It makes room for a game and for a screen that brings its own, and goes on where it was when that is gone.</summary>
[Requires(typeof(AudioSource))]
public sealed class LobbyMusic : Component
{
    /// <summary>As long as the lobby takes to make way for a game.</summary>
    private const float FadeTime = 1;

    [AssetAddress] public string address = "";

    /// <summary>Its loudness when nothing else plays.</summary>
    public float volume = 0.35f;

    private AudioSource? _music;
    private AssetHandle? _handle;
    private LobbyScene? _lobby;

    /// <summary>In seconds; a hidden lobby forgets it.</summary>
    private double _place;

    private AudioSource Music => _music ??= GetComponent<AudioSource>()!;

    protected override void OnEnable() => Music.Volume = 0;

    /// <summary>The lobby shows without waiting for it.</summary>
    protected override async void OnStart()
    {
        _lobby = SceneObject.GetComponentInParent<LobbyScene>();
        (var clip, _handle) = await AssetManager.LoadSkinnedAssetAsync<AudioClip>(address, true, null);
        if (this.IsAlive()) Music.Clip = clip;
        else OnDestroy();
    }

    protected override void OnFrame()
    {
        if (Music.Clip == null) return;
        bool isWanted = _lobby?.IsActive != false && !Music.HasCompany && Display.IsSeen;
        float wanted = isWanted ? volume : 0, step = volume * (float)Time.UnscaledDelta / FadeTime;
        Music.Volume += Math.Clamp(wanted - Music.Volume, -step, step);
        if (Music.IsPlaying) _place = Music.Time;
        if (Music.Volume <= 0) Music.Pause();
        else if (!Music.IsPlaying)
        {
            Music.Play();
            Music.Time = _place;
        }
    }

    protected override void OnDestroy()
    {
        if (_handle != null) AssetManager.Release(_handle);
        _handle = null;
    }
}
