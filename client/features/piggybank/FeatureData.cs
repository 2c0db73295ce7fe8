using Source.Features.Piggybank.Network;

namespace Source.Features.Piggybank;

/// <summary>Why the pig's data changed.</summary>
public enum ModifiedBy { Init = 0, StageSelectionChanged = 1, PaymentSucceeded = 2, Collect = 3, FeatureTeaserProgress = 4 }

/// <summary>What the client knows of the pig.</summary>
public sealed class FeatureData
{
    private readonly List<ModifiedBy> _changes = [];
    private int _stage;
    private ModifiedBy _modifiedBy;

    public InitResponse.State State { get; private set; }
    public int SelectedStage { get; private set; }
    public int Level { get; private set; }
    public int Stamps { get; private set; }

    /// <summary>The last pig added a stamp to the card.</summary>
    public bool StampChanged { get; private set; }
    public bool IsFreeCollectAvailable { get; private set; }

    /// <summary>Of the stage that fills, in per cent.</summary>
    public float Progress { get; private set; }

    /// <summary>The same as it was heard last; screens keep to what they loaded.</summary>
    public float FeatureTeaserProgress { get; private set; }
    public int FeatureTeaserStage { get; private set; }

    /// <summary>Per cent that are shown while there is nothing to buy yet.</summary>
    public int Share { get; private set; }

    /// <summary>Of the purchase that runs.</summary>
    public string ShoppingCartId { get; internal set; } = "";
    public string Theme { get; private set; } = "";
    public InitResponse.StageInfo[] StageInfos { get; private set; } = [new(), new(), new(), new()];

    public ModifiedBy ModifiedBy
    {
        get => _modifiedBy;
        private set
        {
            _modifiedBy = value;
            _changes.Add(value);
        }
    }

    /// <summary>All changes that the present event tells of: a push must not hide that the pig was paid.</summary>
    public IReadOnlyList<ModifiedBy> Changes => _changes;

    /// <summary>The highest stage that can be bought; 0 for none.</summary>
    public int MaxAvailableStage => _stage < 2 ? 0 : _stage == InitResponse.Stages && Progress == 100 ? InitResponse.Stages : _stage - 1;

    /// <summary>A pig without a stage counts as the first.</summary>
    public InitResponse.StageInfo InfoOf(int stage) => StageInfos[Math.Clamp(stage, 1, StageInfos.Length) - 1];

    public void UpdateFromInitData(InitResponse answer)
    {
        var pig = answer.Data;
        (_stage, State, Level, Stamps, IsFreeCollectAvailable) = (pig.Stage, pig.State, pig.Level, pig.Stamps, pig.IsFreeCollectAvailable);
        (Progress, Share, Theme, StageInfos) = (pig.Progress, pig.Share, pig.Theme, pig.StageInfos);
        SelectedStage = MaxAvailableStage;
        (FeatureTeaserProgress, FeatureTeaserStage) = (Progress, _stage);
        ModifiedBy = ModifiedBy.Init;
    }

    public void UpdateFromFeatureTeaserProgress(float progress, int stage)
    {
        (FeatureTeaserProgress, FeatureTeaserStage) = (progress, stage);
        ModifiedBy = ModifiedBy.FeatureTeaserProgress;
    }

    public void UpdateFromStateSelectionChanged(int selectedStage)
    {
        SelectedStage = selectedStage;
        ModifiedBy = ModifiedBy.StageSelectionChanged;
    }

    /// <param name="stage">The player may have looked at another one meanwhile.</param>
    public void UpdateFromPaymentSuccess(int stage)
    {
        SelectedStage = stage;
        ModifiedBy = ModifiedBy.PaymentSucceeded;
    }

    public void UpdateFromCollectData(CollectResponse answer)
    {
        (StampChanged, Stamps) = (answer.Data.StampChanged, answer.Data.Stamps);
        ModifiedBy = ModifiedBy.Collect;
    }

    internal void ForgetChanges() => _changes.Clear();
}
