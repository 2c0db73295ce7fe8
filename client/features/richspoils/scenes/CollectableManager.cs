using Source.Events.RichSpoils.Network;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews.Collect;

/// <summary>The board of suitcases: the first tap locks one, each later one opens another. One at a time.</summary>
public sealed class CollectableManager : Component
{
    /// <summary>Seconds: from one glowing suitcase to the next, and between two rounds of them.</summary>
    private const double GlowDelay = 0.07, GlowTime = 7;

    public SceneObject? board, trouble;
    public PickAnimationHandler? pickAnimation;
    public LockAnimationHandler? lockAnimation;

    /// <summary>Marks the place from which the player took his own.</summary>
    public Box? userChooseImage;

    private CollectableSuitcase? _userChoose;

    /// <summary>A tap was dealt with, and the state shall be looked at again.</summary>
    public event Action? ActionFinished;

    /// <summary>From a tap until its suitcase was looked at and the backend has answered.</summary>
    public bool IsBusy { get; private set; }
    public bool IsUserLockSuitcase => _userChoose != null;

    /// <summary>Which of them stands for which index is drawn anew for each screen.</summary>
    private List<CollectableSuitcase> Suitcases => field ??= Shuffle();

    private List<CollectableSuitcase> Shuffle()
    {
        var suitcases = board!.GetComponentsInChildren<CollectableSuitcase>(includeInactive: true);
        int[] indices = [.. Enumerable.Range(0, Math.Max(0, Event.Instance.Data!.Max))];
        if (indices.Length != suitcases.Count) Log.Error("Suitcases amount must match the Max value");
        Random.Shared.Shuffle(indices);
        foreach (var (i, suitcase) in suitcases.Index())
        {
            suitcase.TargetIndex = i < indices.Length ? indices[i] : -1;
            suitcase.OnTapToPick += OnTapSuitcase;
        }
        return suitcases;
    }

    public void UpdateView(DataResponse data)
    {
        if (IsBusy) return;
        FindUserChoose(data.Locked);
        userChooseImage!.SceneObject.SetActive(IsUserLockSuitcase);
        if (_userChoose != null) userChooseImage.AnchoredPosition = _userChoose.Middle;
        lockAnimation!.ShowLocked(IsUserLockSuitcase);
        if (!board!.ActiveSelf) return; // they fall in when the view is there
        foreach (var suitcase in Suitcases) suitcase.UpdateByStatus(data);
    }

    /// <summary>The backend draws what the player has locked. It stays where he tapped, and the two change their contents.</summary>
    private void FindUserChoose(int? locked)
    {
        var found = Suitcases.Find(suitcase => suitcase.TargetIndex == locked);
        if (found != null && _userChoose != null) (found.TargetIndex, _userChoose.TargetIndex) = (_userChoose.TargetIndex, found.TargetIndex);
        else _userChoose = found;
    }

    public void OnEnterView()
    {
        board!.SetActive(true);
        foreach (var suitcase in Suitcases)
        {
            suitcase.UpdateByStatus(Event.Instance.Data!);
            suitcase.Fall();
        }
        StartRoutine(Glow());
    }

    public void HideAllSuitcases()
    {
        board!.SetActive(false);
        StopAllRoutines();
    }

    private IEnumerator<Wait> Glow()
    {
        yield return Wait.Seconds(CollectableSuitcase.FallSpeed + 0.5);
        while (true)
        {
            foreach (var suitcase in Suitcases.OrderBy(suitcase => suitcase.Middle.X))
            {
                suitcase.Glow();
                yield return Wait.Seconds(GlowDelay);
            }
            yield return Wait.Seconds(GlowTime);
        }
    }

    private async void OnTapSuitcase(CollectableSuitcase suitcase)
    {
        if (IsBusy) return;
        IsBusy = true;
        trouble!.SetActive(false);
        suitcase.SceneObject.SetActive(false);
        bool isDone = await (IsUserLockSuitcase ? pickAnimation!.Open(suitcase) : Lock(suitcase));
        if (!this.IsAlive()) return;
        IsBusy = false;
        trouble.SetActive(!isDone);
        ActionFinished?.Invoke();
    }

    private Task<bool> Lock(CollectableSuitcase suitcase)
    {
        _userChoose = suitcase;
        lockAnimation!.Open(suitcase);
        return Event.Instance.SendSetLockedRequest($"{suitcase.TargetIndex}");
    }
}
