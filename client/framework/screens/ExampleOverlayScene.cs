namespace Source.Components.Scenes;

/// <summary>The smallest overlay: it shows a template and leaves without an exit. Begin a new screen with a copy.</summary>
public class ExampleOverlayScene : SceneController
{
    public SceneObject? loadPrefab;

    public override void Initialize(SceneParameter parameter) => loadPrefab?.Copy(Canvas?.SceneObject);

    protected override IEnumerator<Wait> CloseRoutine()
    {
        DestroyScene();
        yield return Wait.Frame;
    }
}
