using System.Numerics;

namespace Source.Components.Scenes;

/// <summary>The curtain between lobby and game: the game's background and icon, and a way home.</summary>
public class BaseSceneTransition : Component
{
    public SceneObject? loadingIcon;
    public RemoteImage? backgroundImage;
    public SceneObject? homeButton;
    private Action? _next;

    /// <summary>A game is on its way.</summary>
    public bool IsWaiting { get; private set; }

    /// <summary>The background is there, or could not be had.</summary>
    public event Action? Loaded;

    private CanvasGroup? IconGroup => loadingIcon?.GetComponentInChildren<CanvasGroup>(includeInactive: true);

    /// <param name="next">Follows once <see cref="Loaded"/> was raised, unless a newer game has taken this one's place.</param>
    public void LoadRemoteAssets(string gameSlug, Action? next = null)
    {
        _next = next;
        var folder = $"games-live/{gameSlug}/";
        if (loadingIcon?.GetComponentInChildren<RemoteImage>(includeInactive: true) is { } icon) _ = icon.LoadUrl(folder + "thumbnail.png");
        if (backgroundImage == null)
        {
            OnLoaded(false);
            return;
        }
        // Once, also when the last game's background is still on its way.
        backgroundImage.OnLoaded -= OnLoaded;
        backgroundImage.OnLoaded += OnLoaded;
        _ = backgroundImage.LoadUrl(folder + "bg.png");
    }

    public void OnLoaded(bool success)
    {
        if (backgroundImage != null) backgroundImage.OnLoaded -= OnLoaded;
        Loaded?.Invoke();
        var next = _next;
        _next = null;
        next?.Invoke();
    }

    /// <summary>Hides what is behind it, once the game's pictures are there.</summary>
    public void Show()
    {
        SceneObject.SetActive(true);
        ShowBackground();
        ShowGameIcon();
    }

    public void ShowGameIcon()
    {
        _ = Jukebox.PlayOneShot("sounds/sfx/button_game", AudioManager.Channel.Master, 1, 1);
        IsWaiting = true;
        homeButton?.SetActive(true);
        if (loadingIcon == null) return;
        loadingIcon.SetActive(true);
        if (IconGroup is { } group)
        {
            Tween.KillAll(group);
            group.FadeTo(1, 0.5).From(0);
        }
        Tween.KillAll(loadingIcon.Transform);
        loadingIcon.Transform.ScaleTo(1, 0.5).From(Vector3.Zero).SetEase(Ease.OutBack);
    }

    public void HideGameIcon()
    {
        IsWaiting = false;
        homeButton?.SetActive(false);
        if (loadingIcon == null) return;
        if (IconGroup is { } group)
        {
            Tween.KillAll(group);
            group.FadeTo(0, 0.7);
        }
        Tween.KillAll(loadingIcon.Transform);
        loadingIcon.Transform.ScaleTo(0, 0.7).SetEase(Ease.InBack);
    }

    public void ShowBackground() => Fade(backgroundImage?.FinalColor.A ?? 0);
    public void HideBackground() => Fade(0);

    private void Fade(float alpha)
    {
        if (backgroundImage == null) return;
        Tween.KillAll(backgroundImage);
        var color = backgroundImage.FinalColor.WithAlpha(alpha);
        if (alpha > 0) backgroundImage.ColorTo(color, 1);
        else backgroundImage.FadeTo(0, 1);
    }

    public void OnHomeButtonTap() => App.Instance.Scenes.GoToLobbyScene();
}
