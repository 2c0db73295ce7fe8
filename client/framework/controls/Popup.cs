namespace Source.Components.Common;

/// <summary>A bubble with a hint: it fades away by itself, or goes with a tap.</summary>
[Requires(typeof(CanvasGroup))]
public class Popup : Component, IClickHandler
{
    /// <summary>Seconds before it fades; with 0 it stays until somebody closes it.</summary>
    public float fadeTime = 5;
    public bool hideOnClick = true;

    [Authored] private bool _showAble = true;

    public event Action? OnTap;

    /// <summary>A hint goes by itself; one that stays has to be sent away.</summary>
    public bool IsForKeyboard => fadeTime <= 0 && hideOnClick;

    /// <summary>Off: it disappears at once, and nothing shows it until this is on again.</summary>
    public bool SetShowAble
    {
        get => _showAble;
        set
        {
            _showAble = value;
            if (!value) Close();
        }
    }

    public void PopUp()
    {
        if (_showAble) SceneObject.SetActive(true);
    }

    public void Close() => SceneObject.SetActive(false);

    public void Toggle()
    {
        if (_showAble) SceneObject.ToggleActive();
    }

    public void Fade() => GetComponent<CanvasGroup>()!.FadeAndDeactivate(1, Math.Max(0, fadeTime));

    public void OnPointerClick(PointerEvent pointer)
    {
        OnTap?.Invoke();
        if (hideOnClick) Close();
    }

    protected override void OnEnable()
    {
        if (fadeTime > 0) Fade();
    }
}
