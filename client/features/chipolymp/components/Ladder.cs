using Source.Events.ChipOlymp.Network;

namespace Source.Events.ChipOlymp.Components;

/// <summary>The stairs, the highest step first, and the player on the one that he plays for.</summary>
public sealed class Ladder : Component
{
    private const double ClimbTime = 1.3;

    public Rung[] rungs = [];
    public Box? avatar;
    public Jukebox? jukebox;

    /// <param name="from">Where the player comes from, counted from his step: 1 is the one below, -1 the one above.</param>
    public void Show(List<Step> steps, int from)
    {
        int shown = Math.Min(steps.Count, rungs.Length);
        for (int i = 0; i < rungs.Length; i++)
        {
            rungs[i].SceneObject.SetActive(i < shown);
            if (i < shown) rungs[i].Fill(steps[i]);
        }
        if (shown == 0) return;
        int current = Math.Clamp(steps.FindIndex(step => step.State == State.Current), 0, shown - 1), previous = Math.Clamp(current + from, 0, shown - 1);
        Tween.KillAll(avatar!);
        avatar!.AnchoredPosition = rungs[previous].Box.AnchoredPosition;
        Mark(previous);
        jukebox?.PlayTrack("chipolymp/audio/clash");
        if (current == previous) return;
        jukebox?.PlayTrack(from > 0 ? "chipolymp/audio/step" : "chipolymp/audio/fall");
        avatar.MoveTo(rungs[current].Box.AnchoredPosition, ClimbTime).SetEase(Ease.InOutQuad).OnComplete(() => Mark(current));
    }

    private void Mark(int current)
    {
        for (int i = 0; i < rungs.Length; i++) rungs[i].Show(i < current ? State.Next : i == current ? State.Current : State.Previous);
    }
}
