namespace Source.Components.Layout;

/// <summary>Hides its object on some platforms.</summary>
public sealed class PlatformDeactivator : Component
{
    /// <summary>The sum of their numbers: 1 editor, 2 iOS, 4 Android, 8 Windows and every desktop.</summary>
    public int mask;

    /// <summary>Hides it on all the others.</summary>
    public bool invert;

    protected override void OnCreate() => Check();
    protected override void OnEnable() => Check();

    private void Check()
    {
        bool isNamed = (mask & (int)Device.CurrentPlatform) != 0;
        if (isNamed != invert) SceneObject.SetActive(false);
    }
}
