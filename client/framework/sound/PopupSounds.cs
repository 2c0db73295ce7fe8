namespace Source.Components.Common;

/// <summary>Lets a popup be heard when it comes and when it goes. It never waits for its sounds, for the popup may tell that nothing can be loaded.</summary>
public sealed class PopupSounds : Component
{
    private const float Volume = 0.6f;

    protected override void OnStart()
    {
        Play("sounds/sfx/popup_open");
        SceneObject.GetComponents<TweenAnimation>().FirstOrDefault(a => a.Id == "exit")?.Tween?.OnStart(() => Play("sounds/sfx/popup_close"));
    }

    private static void Play(string address) => _ = Jukebox.PlayOneShot(address, AudioManager.Channel.SFX, Volume, 1);
}
