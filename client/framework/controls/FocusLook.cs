namespace Source.Components.Common;

/// <summary>Shows something while the keyboard writes into this object.</summary>
public sealed class FocusLook : Component
{
    public SceneObject? ring;

    protected override void OnEnable()
    {
        Focus.Changed += Show;
        Show();
    }

    protected override void OnDisable() => Focus.Changed -= Show;

    private void Show() => ring?.SetActive(Focus.Current == SceneObject);
}
