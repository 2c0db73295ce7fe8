using Source.Components.Scenes.Lobby;
using Source.Core.Data;
using Source.Core.Frameworks;

namespace Source.Features.Support;

/// <summary>Answers what players ask most, and leads to the chat with a human and to the deletion of the account.</summary>
public sealed class SupportScene : SceneController
{
    public SkinableText? deleteButtonText;

    /// <summary>The blocks of questions; each is as high as its answer needs.</summary>
    public DirtySizeFitter[] faqElements = [];

    /// <summary>Shown where there is somebody to talk to.</summary>
    public SceneObject? chatButton;

    public override void Initialize(SceneParameter parameter)
    {
        SetDeleteButtonText(App.Instance.Data.User);
        chatButton?.SetActive(FrameworkManager.Instance.FreshChat != null && !App.Instance.Data.User.SupportBlock);
        FitAnswers();
        App.Instance.Localization.OnLocaleChanged += OnLocaleChanged;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (App.Instance is { } app) app.Localization.OnLocaleChanged -= OnLocaleChanged;
    }

    protected override void OnEnable() => App.Instance.Data.User.Updated += SetDeleteButtonText;

    protected override void OnDisable()
    {
        if (App.Instance is { } app) app.Data.User.Updated -= SetDeleteButtonText;
    }

    private void OnLocaleChanged(string _) => FitAnswers();

    /// <summary>Texts know how many lines they need only when they have been laid out once.</summary>
    private void FitAnswers() => this.DelayActionByFrame(() =>
    {
        foreach (var block in faqElements) block.AddY = true;
    });

    public void SetDeleteButtonText(UserData userData) =>
        deleteButtonText?.SetSlug(userData.PurgeDate == null ? "delete_account.delete_btn" : "delete_account.delete_stats_btn");

    public void OpenDeleteAccountPopup() => App.Instance.Scenes.ShowPopupScene("support/scenes/DeleteAccount",
        new SceneParameter(App.Instance.Data.User.PurgeDate == null ? "delete" : "revoke", true));

    public void OpenChat() => FrameworkManager.Instance.FreshChat?.Show();
}
