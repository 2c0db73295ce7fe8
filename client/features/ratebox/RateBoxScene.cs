using Source.Features.RateBox.Network;

namespace Source.Features.RateBox;

/// <summary>Asks the player how he likes the game, and takes what he writes about it.</summary>
public sealed class RateBoxScene : SceneController
{
    public LocalizedText? askRateLabel, titleLabel, feedbackTitleLabel;

    /// <summary>Stands in the empty field.</summary>
    public Text? placeHolder;
    public TextField? input;

    /// <summary>The stars, from one to five.</summary>
    public SceneObject[] stars = [];

    /// <summary>Leads to the store; shown where that takes ratings.</summary>
    public SceneObject? rateNowButton;

    private string _rating = "";

    public override void Initialize(SceneParameter parameter)
    {
        var texts = App.Instance.Localization;
        var name = texts.GetTranslatedText("appnames." + App.Instance.Config.AppBundleId.Replace('.', '_'));
        foreach (var label in new[] { askRateLabel, titleLabel, feedbackTitleLabel }) label?.AddReplacement("appname", name);
        placeHolder?.Value = texts.GetTranslatedText("feedback.text_input");
        rateNowButton?.SetActive(OutsideLinks.HasRatingPage);
    }

    public void SetRate(string rate)
    {
        _rating = rate;
        for (int i = 0; i < stars.Length; i++) stars[i].SetActive(int.TryParse(rate, out int count) && i < count);
    }

    public void OnRateNowButton()
    {
        OutsideLinks.OpenRatingPage();
        CloseScene();
    }

    public void OnSendFeedbackInput()
    {
        if (!string.IsNullOrEmpty(input?.Value)) new SendFeedbackRequest($"[{_rating}]: {input.Value}", "ratebox").Request();
        CloseScene();
    }
}
