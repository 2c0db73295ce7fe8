/*
 * Switches between lobby and lounge and shows the way back. A click picks the view that is not
 * active, SwitchView announces it and activates it, and the view's own Activated event then turns
 * the arrow and changes the text. So the button also follows when something else activates a view.
 */
using System.Numerics;
using Source.Components.SwitchView;
using Source.Features.Highroller.Scenes;

namespace Source.Features.Highroller.Components;

/// <summary>The lift between lobby and lounge: its arrow points where it goes.</summary>
public sealed class HighrollerLoungeButton : DefaultButton
{
    private const double AnimationTime = 0.5;
    private const float TextRise = 1.5f;

    public SwitchViewController? lobbyView, highrollerView;
    public SkinableImage? buttonImage;
    public LocalizedText? buttonText;

    private float _initTextPosY;

    /// <summary>The player is on his way to this view.</summary>
    public event Action<LobbyView>? Changed;

    protected override void OnCreate()
    {
        base.OnCreate();
        lobbyView!.Activated += (_, _) => LobbyActive();
        highrollerView!.Activated += (_, _) => LoungeActive();
        // Read once, before any tween moves the text: both positions are reckoned from it, so they
        // don't drift however often the player switches.
        _initTextPosY = buttonText!.Box.AnchoredPosition.Y;
    }

    protected override void ActualClick() => SwitchView(lobbyView!.IsActive ? LobbyView.Highroller : LobbyView.Lobby);

    public void SwitchView(LobbyView target)
    {
        // Listeners hear of the target before the view is activated.
        Changed.InvokeEach(target);
        (target == LobbyView.Lobby ? lobbyView : highrollerView)!.Activate(false);
    }

    private void LoungeActive() => Turn(-1, "highroller.highroller_normal", _initTextPosY);

    private void LobbyActive() => Turn(1, "highroller.highroller_lobby", _initTextPosY + TextRise);

    private void Turn(float height, string slug, float textY)
    {
        var text = buttonText!.TextField!;
        // After a quick second tap the old tweens would otherwise pull against the new ones.
        foreach (var part in (object[])[buttonImage!.Transform, text, text.Box]) Tween.KillAll(part);
        // A height of -1 turns the picture upside down, 1 sets it upright.
        buttonImage.Transform.ScaleTo(new Vector3(1, height, 1), AnimationTime).SetEase(Ease.OutBack);
        text.Color = text.Color.WithAlpha(0);
        // Fades in from 0.25 to 0.75 seconds, while the move below is done after 0.5.
        text.FadeTo(1, AnimationTime).SetDelay(AnimationTime / 2);
        buttonText.TranslationSlug = slug;
        text.Box.MoveYTo(textY, AnimationTime);
    }
}
