namespace Source.Components.TopBar;

/// <summary>Opens the shop on one of its tabs. Where there is no shop it only shows what it shows.</summary>
public abstract class PurseButton : DefaultButton
{
    /// <summary>The sign that one can buy here.</summary>
    public SceneObject? plus;

    protected abstract string Tab { get; }

    protected override void OnCreate()
    {
        base.OnCreate();
        interactable = App.Instance.Scenes.Helper.HasShop;
        plus?.SetActive(interactable);
    }

    protected override void ActualClick() => App.Instance.Scenes.Helper.ShowShop(Tab);
}
