/*
 * Turns a two-sided tile by squeezing its X scale to zero, changing sides and widening it again.
 * FlipFace and FlipBack check _isFace and go through Flip and PlayFlipAnimation to ScaleOut and
 * ScaleIn, which share the tween in _scale. Subclasses override SetFaceView and SetBackView to
 * fill a side before calling the base. Initialize or UpdateData must have set Index by then,
 * because picture addresses are built from it.
 */
using System.Numerics;

namespace Source.Features.DailyLoginBonus.Components.Items;

/// <summary>Something with a front and a back. To turn over it becomes narrow, changes, and grows wide again.</summary>
[Requires(typeof(DefaultButton))]
public abstract class DoubleFaceState : Component
{
    public const string TodayChipsAddress = "dailyloginbonus/sprites/reward_day";

    /// <summary>Seconds for a whole turn.</summary>
    public float flipSpeed = 0.4f;
    public Curve flipEase = Ease.InOutQuad;
    public SceneObject? todayHeader, faceState, backState;

    /// <summary>Which day it is: written once for all states, it turns with the one that is seen.</summary>
    public Transform? title;
    public SkinableImage? chipsIcon;

    private int _currentDay;
    private bool _isVisible, _isFace = true;
    private Tween? _scale;

    public int Index { get; private set; }
    public DefaultButton Button => field ??= GetComponent<DefaultButton>()!;
    public Box RTransform => Box!;
    public ImageFX? ChipsImageFx => field ??= chipsIcon?.GetComponent<ImageFX>();

    protected SkinableImage FaceImage => field ??= faceState!.GetComponent<SkinableImage>()!;
    protected SkinableImage BackImage => field ??= backState!.GetComponent<SkinableImage>()!;

    /// <summary>The last day has a tile of its own.</summary>
    protected string ForDay(string address) => Index >= 7 ? address + "_day7" : address;

    public bool Visibility
    {
        get => _isVisible;
        set
        {
            _isVisible = value;
            // Becoming visible means starting from the face; who wants the back calls SetBackView
            // afterwards.
            if (value) SetFaceView();
            SceneObject.SetActive(value);
        }
    }

    public virtual void Initialize(int itemIndex, int currentDay, Action onTapItem)
    {
        Button.Clicked += onTapItem;
        UpdateData(itemIndex, currentDay);
        SetFaceView();
    }

    /// <summary>
    /// Leaves the state hidden and marked as face up, so the caller has to set Visibility again for
    /// the one state that should be seen.
    /// </summary>
    public void UpdateData(int itemIndex, int currentDay)
    {
        (Index, _currentDay, _isFace) = (itemIndex, currentDay, true);
        todayHeader!.SetActive(itemIndex == currentDay);
        Visibility = false;
    }

    public virtual void SetFaceView() => SetView(isFace: true);
    public virtual void SetBackView() => SetView(isFace: false);

    private void SetView(bool isFace)
    {
        _isFace = isFace;
        faceState!.SetActive(isFace);
        backState!.SetActive(!isFace);
        // The tile as a whole can be tapped on its face alone; the back relies on buttons of its
        // own.
        Button.Interactable = isFace;
    }

    public void FlipFace(Action? onScaleOut, Action? onComplete)
    {
        // When the wanted side is already up nothing happens at all, and neither callback is
        // called.
        if (!_isFace) Flip(SetFaceView, onScaleOut, onComplete);
    }

    public void FlipBack(Action? onScaleOut, Action? onComplete)
    {
        if (_isFace) Flip(SetBackView, onScaleOut, onComplete);
    }

    private void Flip(Action turn, Action? onScaleOut, Action? onComplete)
    {
        Button.Interactable = false;
        _ = Jukebox.PlayOneShot("dailyloginbonus/sounds/flip");
        // Joined delegates run in order: first the side is changed, then the caller's onScaleOut
        // sees the new side. A null onScaleOut simply leaves the turn.
        PlayFlipAnimation(turn + onScaleOut, onComplete);
    }

    public void PlayFlipAnimation(Action? onScaleOut, Action? onComplete) => ScaleOut(() =>
    {
        onScaleOut?.Invoke();
        ScaleIn(onComplete);
    });

    public void ScaleOut(Action? callback) => Scale(1, 0, callback);
    public void ScaleIn(Action? callback) => Scale(0, 1, callback);

    private void Scale(float from, float to, Action? callback)
    {
        // Drops a half turn still under way, so that two tweens do not write the same scale. The
        // new one starts at the given width, not at the current one.
        _scale?.Kill();
        Transform.LocalScale = new Vector3(from, 1, 1);
        // Each half takes half of flipSpeed, 0.2 s by default. The title copies the scale on every
        // step to turn along with the tile.
        _scale = Transform.ScaleTo(new Vector3(to, 1, 1), flipSpeed / 2).SetEase(flipEase)
            .OnStep(() => title?.LocalScale = Transform.LocalScale).OnComplete(() => callback?.Invoke());
    }
}
