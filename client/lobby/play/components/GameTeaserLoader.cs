using Source.AssetManagement.Assets;
using Source.Features.FeatureLoader.Scenes;

namespace Source.Features.Play.Components;

/// <summary>Holds the place of a panel that loads, and tells how much has come when it must be fetched first.</summary>
public sealed class GameTeaserLoader : Component
{
    public SkinableText? progressPercent, progressText;

    /// <summary>What is left to the game meanwhile.</summary>
    public Box? loadingTransform;

    private bool _isDownloading;

    public event Action? Closed;

    public CanvasGroup LoaderCanvasGroup => GetComponent<CanvasGroup>()!;
    public Box WebViewViewport => loadingTransform!;

    protected override void OnCreate() => progressText?.SceneObject.SetActive(false);

    protected override void OnFrame()
    {
        var status = FeatureLoaderScene.MergeDownloadStates(AssetManager.ActiveDownloadHandles);
        if (status.IsDone && !_isDownloading) return;
        _isDownloading = !status.IsDone;
        if (status.IsDone) return;
        progressText?.SceneObject.SetActive(true);
        progressText?.Value = $"{FeatureLoaderScene.DownloadSizeFormatted(status.DownloadedBytes)} / {FeatureLoaderScene.DownloadSizeFormatted(status.TotalBytes)} MB";
        progressPercent?.Value = status.Percent.ToPercentRound().ToPercentText();
    }

    /// <summary>The player swiped it away.</summary>
    public void OnClose()
    {
        Closed?.Invoke();
        if (this.IsAlive()) SceneObject.Destroy();
    }
}
