/*
 * Keeps one position from 0 to 1, moves it on each frame and writes it to the shine material of
 * every listed image, so that all of them gleam in step.
 */
namespace Source.Events.RamsesBug.Components;

/// <summary>A light that runs over the signs in the columns again and again.</summary>
public sealed class HieroglyphScanner : Component
{
    /// <summary>Sweeps a second.</summary>
    public float scanSpeed = 0.5f;
    public List<Image> imagesToScan = [];

    private float _currentPosition;

    protected override void OnCreate()
    {
        foreach (var image in imagesToScan)
        {
            image.Material = ImgFX.ShineMaterial;
            image.Material.SetFloat(ImgFX.ShineIntensity, 1);
            image.Material.SetFloat(ImgFX.ShineDirection, 270);
        }
        Show();
    }

    protected override void OnFrame()
    {
        _currentPosition += (float)Time.Delta * scanSpeed;
        // What goes beyond 1 is dropped: 1.01 becomes 0, not 0.01. At a speed of 0.5 a sweep takes
        // about two seconds.
        if (_currentPosition > 1) _currentPosition = 0;
        Show();
    }

    private void Show()
    {
        foreach (var image in imagesToScan) image.Material?.SetFloat(ImgFX.ShinePosition, _currentPosition);
    }
}
