namespace Engine;

/// <summary>Opacity and input of a whole subtree.</summary>
public sealed class CanvasGroup : Component
{
    private float _alpha = 1;

    /// <summary>Multiplies with the groups above.</summary>
    [Authored] public float Alpha { get => _alpha; set => Redraw.Set(ref _alpha, value); }

    /// <summary>Off: the pointer passes through everything below. Opacity alone never does that.</summary>
    [Authored]
    public bool BlocksInput { get; set; } = true;

    /// <summary>Off: controls below are seen and hit but do not react.</summary>
    [Authored]
    public bool Interactable { get; set; } = true;
}
