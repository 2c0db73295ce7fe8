/*
 * Shows the size and progress of the collection, and flashes when it fills up or a caller asks for
 * it.
 */
using Source.Events.RichSpoils.Network;

namespace Source.Events.RichSpoils.Components;

/// <summary>How far the collection is; lights up when something comes in.</summary>
public sealed class GameProgression : Component
{
    public LocalizedText? titleTxt;
    public ProgressBar? progressBar;
    public ImageFX? imageFx;

    private bool _isFull;

    public void UpdateProgression(DataResponse data)
    {
        titleTxt!.SetReplacements("amount", $"{data.Max}", "", "");
        progressBar!.Progress = data.Progress;
        // Going from 0.9 to 1 flashes, a repeated 1 does not.
        if (data.Progress >= 1 && !_isFull) PlayFx();
        _isFull = data.Progress >= 1;
    }

    public void PlayFx() => imageFx!.Play();
}
