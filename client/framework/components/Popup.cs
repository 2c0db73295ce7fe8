using Engine;
using Source.Utils;

namespace Source.Components.Misc;

/// <summary>A short hint that fades away by itself.</summary>
[Requires(typeof(CanvasGroup))]
public class Popup : Component, IClickHandler
{
    /// <summary>Seconds before it begins to fade; at 0 it stays until it is closed.</summary>
    public float fadeTime = 5;
    public bool hideOnClick = true;
    [Authored] private bool _showAble = true;

    private CanvasGroup? _canvasGroup;

    public event Action? OnTap;

    /// <summary>While this is off nothing opens the hint.</summary>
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
        if (_showAble) SceneObject.SetActive(!SceneObject.ActiveSelf);
    }

    public void Fade() => (_canvasGroup ??= GetComponent<CanvasGroup>()!).FadeAndDeactivate(1, Math.Max(fadeTime, 0));

    protected override void OnEnable()
    {
        if (fadeTime > 0) Fade();
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        OnTap?.Invoke();
        if (hideOnClick) Close();
    }
}
