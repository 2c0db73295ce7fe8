namespace Source.Core.Frameworks.Bugsnag;

/// <summary>The error-report client. It hears every trace and breadcrumb of the log, and gives each report the state of the game.</summary>
public sealed class Bugsnag
{
    private readonly IErrorReportService _service = OutsideServices.ErrorReports;

    public Bugsnag()
    {
        Log.BugsnagTraceImpl = (type, description) => _service.Notify(new Exception(description), type, type + description);
        Log.BreadcrumbTraceImpl = LeaveBreadcrumb;
        _service.Start(ReadStatus);
    }

    public void SetUser(string userId, string userName) => _service.SetUser(userId, "", userName);

    private void LeaveBreadcrumb(string message, Dictionary<string, object?>? metadata)
    {
        _service.LeaveBreadcrumb(message, metadata);
        // Only a ready crash log is worth the text.
        if (FrameworkManager.Instance.Firebase is { FinishedInitializing: true } firebase) firebase.LogLine($"{message} : {metadata.ToJson()}");
    }

    /// <summary>What was going on. Empty between two application objects.</summary>
    private static Dictionary<string, string> ReadStatus()
    {
        var status = new Dictionary<string, string>();
        if (App.Instance is not { } app) return status;
        if (app.Scenes?.CurrentOverlayScene is { } overlay) status["openOverlayScene"] = overlay.Name;
        if (app.Scenes?.CurrentPopupScenes is { Count: > 0 } popups) status["openPopupScenes"] = string.Join(", ", popups.Select(popup => popup?.Name));
        if (app.Session?.LastSession is { } last) status["loginType"] = last.LastLoginType.ToString();
        if (app.Config is { } config) status["casino"] = config.AppBundle.ToString();
        if (app.Data?.User is { } user)
        {
            status["level"] = user.Level.ToString();
            status["chips"] = user.WalletChips.ToChipString();
            status["joker"] = user.WalletJoker.ToChipString();
        }
        status["payment IsInitialized"] = (app.Payment?.IsInitialized == true).ToString();
        return status;
    }
}
