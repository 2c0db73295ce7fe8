using Engine;
using Source.Components.Scenes;
using Source.Core.SceneManagement;
using Source.Core.Teasers;
using Source.Data;
using Source.Utils;
using TavoNative;

namespace Source.Features.Play.Scenes;

/// <summary>The screen around a running game.</summary>
public class PlayScene : SceneController, IPlayScene
{
    private const float ExitTime = 0.5f;

    public SceneObject? transitionContent;

    public Scene? Scene => SceneObject.Scene;
    public Game? Game { get; private set; }
    public bool IsActive { get; private set; }
    public BaseSceneTransition? Transition { get; private set; }

    public override void Initialize(SceneParameter parameter) { }

    public void ShowGameTeaser(BaseTeaserable teaserable) { }

    public void Activate(BaseSceneTransition? transition = null, SceneParameter? parameter = null)
    {
        Transition = transition;
        Game = parameter?.GetValueAs<Game>("game");
        Loader!.EnableChildren();
        IsActive = true;
        Log.Print("Activate Play Scene", "overlay");
        transition?.SceneObject.SetParent(transitionContent, keepWorldPlace: false);
    }

    public void Deactivate(Action? onComplete = null, Game? game = null)
    {
        IsActive = false;
        if (onComplete == null) Loader!.DisableChildren();
        else this.DelayAction(() =>
        {
            Log.Print("Deactivate Play Scene", "overlay");
            Loader!.DisableChildren();
            onComplete();
        }, ExitTime);
    }
}
