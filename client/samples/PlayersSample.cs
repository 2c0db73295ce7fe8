namespace Source.Samples;

/// <summary>Fills a grid with players of whom only the ids are known.</summary>
public sealed class PlayersSample : Component
{
    public Avatar? template;
    public SceneObject? grid;
    public string idsBeginWith = "companion-";
    public int count = 30;

    protected override void OnStart()
    {
        for (int i = 0; i < count; i++) template!.Copy(grid).ShowPlayer($"{idsBeginWith}{i:000}");
    }
}
