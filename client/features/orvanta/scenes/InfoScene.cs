using Source.Components.Touch;

namespace Source.Features.Orvanta.Scenes;

/// <summary>Explains the jackpot; a second page answers questions.</summary>
public sealed class InfoScene : SceneController
{
    public SceneObject? info, faq;

    public override void Initialize(SceneParameter parameter) { }

    public void ShowFaq() => Show(true);

    /// <summary>From the questions back to the first page, and from there out.</summary>
    public void Close()
    {
        if (faq is { ActiveSelf: true }) Show(false);
        else CloseScene();
    }

    private void Show(bool questions)
    {
        info?.SetActive(!questions);
        faq?.SetActive(questions);
    }
}

/// <summary>Goes back by one page; the Escape key taps it, too.</summary>
public sealed class InfoCloseButton : CloseButton
{
    protected override void ActualClick() => SceneObject.Scene!.GetSceneController<InfoScene>()?.Close();
}
