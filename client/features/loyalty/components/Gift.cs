using System.Numerics;

namespace Source.Features.Loyalty.Components;

/// <summary>A box that falls to the floor. The player pulls its lid off.</summary>
[Requires(typeof(Body))]
public sealed class Gift : Component
{
    private const string Bump = "bump";
    private const double BumpEvery = 5, BumpTime = 0.2, BackTime = 0.25;
    private const double FlyTime = 0.8;
    private const float BumpHeight = 10, PulledOff = 100, Aside = 600, FarAway = 900;

    /// <summary>So many steps without a jump, and it lies.</summary>
    private const int StepsToRest = 10;

    /// <summary>Degrees by which it may lean when it comes.</summary>
    public int maxRandomRotation = 15;
    public Box? lid;

    /// <summary>What looks out once it is open.</summary>
    public SceneObject? rewardTeaser1, rewardTeaser2;
    public Jukebox? jukebox;
    public SceneObject? glow;
    public Listeners opened = new();

    private Vector3 _lidPlace;
    private int _groundContacts;
    private bool _teaserEnabled = true;
    private Routine? _opening;

    public Body Rigidbody => field ??= GetComponent<Body>()!;
    public bool IsGrounded => _groundContacts > StepsToRest;

    private Grabbable LidHandle => field ??= lid!.SceneObject.GetComponent<Grabbable>()!;

    protected override void OnStart()
    {
        List<RewardHelper.Reward> rewards = Feature.Instance.Gift?.Rewards ?? [];
        ShowTeaser(rewardTeaser1, rewards.ElementAtOrDefault(0));
        ShowTeaser(rewardTeaser2, rewards.ElementAtOrDefault(1));
        _lidPlace = lid!.LocalPosition;
        Transform.LocalRotation = new Vector3(0, 0, Random.Shared.Next(-maxRandomRotation, Math.Max(1, maxRandomRotation)));
        Rigidbody.Touched.Add(_ =>
        {
            if (_opening == null) jukebox?.PlayTrack("Impact");
        });
        Rigidbody.Left.Add(_ => _groundContacts = 0);
        LidHandle.onGrabbed.Add(StopLid);
        LidHandle.onReleased.Add(LetLidGo);
        this.DelayActionWithId(Bump, TeaserOpen, BumpEvery, loops: -1);
    }

    private static void ShowTeaser(SceneObject? teaser, RewardHelper.Reward? reward)
    {
        if (reward != null) teaser?.GetComponentInChildren<SkinableImage>(includeInactive: true)?.Address = reward.ImageAddress;
    }

    protected override void OnFixedStep()
    {
        if (Rigidbody.Touching.Count > 0) _groundContacts++;
    }

    protected override void OnFrame()
    {
        if (_opening != null || Math.Max((lid!.LocalPosition - _lidPlace).Length(), LidHandle.Way) <= PulledOff) return;
        this.ClearDelayedActionWithId(Bump);
        _opening = StartRoutine(Open());
    }

    /// <summary>The lid moves a little, to say what it is for.</summary>
    public void TeaserOpen()
    {
        if (!_teaserEnabled || LidHandle.Grabbed) return;
        _teaserEnabled = false;
        lid!.MoveLocalTo(_lidPlace + new Vector3(0, BumpHeight, 0), BumpTime).SetLoops(4, LoopKind.Yoyo).OnComplete(() => _teaserEnabled = true);
    }

    /// <summary>The hand alone moves it now.</summary>
    private void StopLid()
    {
        Tween.KillAll(lid!.SceneObject);
        _teaserEnabled = true;
    }

    /// <summary>Once it is off it falls beside the box. Whoever only tapped sees by the bump that it wants to be pulled.</summary>
    private void LetLidGo()
    {
        if (_opening == null)
        {
            lid!.MoveLocalTo(_lidPlace, BackTime).SetEase(Ease.OutBack).OnComplete(TeaserOpen);
            return;
        }
        if (lid!.SceneObject.GetComponent<Body>() is not { } body) return;
        body.Velocity += new Vector2(body.Velocity.X < 0 ? -Aside : Aside, Aside / 2);
        // It falls alone: the box will tumble.
        lid.SceneObject.SetParent(SceneObject.Parent);
        lid.SceneObject.SiblingIndex = SceneObject.SiblingIndex + 1;
    }

    /// <summary>For the keyboard, which has no hand to pull with.</summary>
    public void LetLidFly()
    {
        if (_opening != null) return;
        StopLid();
        lid!.MoveLocalTo(_lidPlace + new Vector3(0, FarAway, 0), FlyTime).SetEase(Ease.InQuad);
    }

    private IEnumerator<Wait> Open()
    {
        // From now on the lid falls when it is let go.
        LidHandle.keepRigidbodyOnRelease = true;
        opened.Invoke();
        glow?.SetActive(true);
        rewardTeaser1?.SetActive(true);
        yield return Wait.Seconds(0.8);
        rewardTeaser2?.SetActive(true);
        yield return Wait.Seconds(0.5);
    }
}
