/*
 * Shows the progress of several downloads as a single one. A routine adds up their bytes anew in
 * each frame, writes text, percentage and bar, and closes the scene once all are done. Without a
 * list of downloads the scene closes immediately.
 */
using System.Globalization;

namespace Source.Features.FeatureLoader.Scenes;

/// <summary>Shows how far a large download is, and goes when everything is there.</summary>
public sealed class FeatureLoaderScene : SceneController
{
    private const float Megabyte = 1_000_000;

    public SkinableText? progressPercent, progressText, bundlesText;
    public ProgressFiller? filler;

    /// <summary>Several downloads as one.</summary>
    public readonly record struct DownloadStatus(long TotalBytes, long DownloadedBytes, bool IsDone)
    {
        /// <summary>
        /// A fraction, not a number up to 100: 250 of 1000 bytes give 0.25. With no known total it
        /// avoids dividing by zero and goes by IsDone.
        /// </summary>
        public float Percent => TotalBytes > 0 ? (float)((double)DownloadedBytes / TotalBytes) : IsDone ? 1 : 0;
    }

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.TryGetValueAs("bundleNames", out List<string>? names)) bundlesText?.Value = FormatBundlesToString(names);
        if (parameter.TryGetValueAs("downloadingPackages", out List<AssetDownload>? downloads)) StartRoutine(DownloadDisplayRoutine(downloads));
        else CloseScene();
    }

    private IEnumerator<Wait> DownloadDisplayRoutine(List<AssetDownload> downloads)
    {
        // An empty list counts as done, because TrueForAll holds for it, so the scene closes
        // without showing any progress.
        while (MergeDownloadStates(downloads) is { IsDone: false } status)
        {
            progressText?.Value = $"{DownloadSizeFormatted(status.DownloadedBytes)} / {DownloadSizeFormatted(status.TotalBytes)} MB";
            progressPercent?.Value = status.Percent.ToPercentRound().ToPercentText();
            filler?.Progress = Math.Clamp(status.Percent, 0, 1);
            yield return Wait.Frame;
        }
        CloseScene();
    }

    public static DownloadStatus MergeDownloadStates(List<AssetDownload> downloads) =>
        new(downloads.Sum(download => download.TotalBytes), downloads.Sum(download => download.DownloadedBytes), downloads.TrueForAll(download => download.IsDone));

    public static string FormatBundlesToString(List<string> names) => string.Concat(names.Select(name => name + " "));

    public static string DownloadSizeFormatted(long bytes) => ToMegabyte(bytes).ToDecimalText("0.00");

    /// <summary>
    /// A megabyte is a million bytes here, so 2,500,000 bytes give 2.5.
    /// </summary>
    public static float ToMegabyte(long bytes) => bytes / Megabyte;
}
