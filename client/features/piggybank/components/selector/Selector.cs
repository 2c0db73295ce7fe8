namespace Source.Features.Piggybank.Components.Selector;

/// <summary>The four stages on their gauge. The player chooses one of those that are full.</summary>
public sealed class Selector : Component
{
    /// <summary>Lies under the chosen stage.</summary>
    public Transform? marker;
    public Transform[] markerPositions = [];
    public Amount[] amounts = [];
    public ProgressBar? fill;

    /// <summary>Says that there is something to choose.</summary>
    public SceneObject? hint;
    public Jukebox? jukebox;

    private int _maxAvailableStage, _currentlySelectedStage;

    public event Action<int>? SelectionChanged;

    public bool SelectionAllowed => _maxAvailableStage > 0;

    /// <param name="relativeFillPercentageOfCurrentStage">Of the stage after the last full one.</param>
    public void Init(int maxAvailableStage, float relativeFillPercentageOfCurrentStage, long[] rewards)
    {
        _maxAvailableStage = maxAvailableStage;
        foreach (var (amount, reward) in amounts.Zip(rewards)) amount.SetAmount(reward);
        hint?.SetActive(SelectionAllowed);
        marker?.SceneObject.SetActive(SelectionAllowed);
        Select(SelectionAllowed ? maxAvailableStage : 0);
        fill?.Progress = Math.Min(1, GetActualFillAmount(relativeFillPercentageOfCurrentStage));
    }

    public void SetMarkerToPosition(int stage)
    {
        if (!SelectionAllowed || stage > _maxAvailableStage || stage == _currentlySelectedStage) return;
        Select(stage);
        jukebox?.PlayTrack("piggybank/Audio/main_slide");
        this.DelayAction(() => jukebox?.PlayTrack("piggybank/Audio/slide-" + stage), 0.2);
        SelectionChanged?.Invoke(stage);
    }

    /// <summary>Each stage is a quarter of the bar.</summary>
    public float GetActualFillAmount(float percentage) => percentage / 100 * 0.25f + Math.Max(0, _maxAvailableStage) * 0.25f;

    private void Select(int stage)
    {
        _currentlySelectedStage = stage;
        foreach (var (i, amount) in amounts.Index())
            if (i + 1 == stage) amount.Select();
            else amount.Deselect();
        if (stage > 0) marker?.Position = markerPositions[stage - 1].Position;
    }
}

/// <summary>What a stage brings: larger and lit when it is chosen.</summary>
public sealed class Amount : Component
{
    public SkinableText? unselected, selected;

    public void Select() => Show(true);
    public void Deselect() => Show(false);

    public void SetAmount(long amount) => unselected!.Value = selected!.Value = amount.ToNarrowChipString(decimals: 0);

    private void Show(bool isSelected)
    {
        // With the picture of the stage beside them.
        selected!.SceneObject.Parent!.SetActive(isSelected);
        unselected!.SceneObject.Parent!.SetActive(!isSelected);
    }
}
