/*
 * Carries a single backend request from its first transfer to its final callback. Send posts the
 * body, and TransferAsync reads the answer off the main thread and hands it back in order of
 * arrival. Send then passes it to HandleAnswer, or to HandleFailedTransfer when none came. Either
 * may start Send again, after a delay for a bad connection or at once for an outdated answer, so
 * the fields must hold across transfers. The other paths end in Tell, which runs the callback and
 * completes the request's Over task. Started and Ended must be set before the first Send.
 */
using Source.Core.Notifications;

namespace Source.Core.Network;

/// <summary>One request on its way: its transfers and resends, and at the end one of the caller's two callbacks, once.</summary>
internal sealed class ApiCall<T>(GenericRequest<T> request, Action<GenericRequest<T>> onSuccess, Action<GenericRequest<T>> onFailure)
    where T : BaseResponse
{
    private const string Tag = "mapi";
    private const string ContentType = "application/json; charset=UTF-8";

    /// <summary>
    /// The key is taken once, while the body is read from the request at each Send.
    /// </summary>
    private readonly string _address = App.Instance.Config.ApiServiceUrl + request.Path, _id = request.ID;
    /// <summary>
    /// The first guards against a second callback; the second speaks only of the latest transfer.
    /// </summary>
    private bool _told, _isAnswered;

    /// <summary>By this the backend knows a call that is sent again, and does nothing twice.</summary>
    private string? _number;

    /// <summary>How often what it reads had changed when it was first sent: the answer to a resend may be as old as that.</summary>
    private int _changesBefore;

    /// <summary>Runs when a transfer begins and when it is over; a resend is a new transfer.</summary>
    public Action? Started, Ended;

    /// <summary>
    /// Nobody can await this, so the catch below has to turn an exception into the failure
    /// callback.
    /// </summary>
    public async void Send()
    {
        var result = new HttpResult { Address = null!, State = HttpState.Failed };
        try
        {
            var address = new Uri(_address);
            var body = request.PostData.ToJsonDataSave();
            Log.Print($"Request: {_address} => \n {body}", Tag);
            Log.Breadcrumb("Mapi-request: " + _address, new() { ["post-data"] = body });
            Started?.Invoke();
            // Only a call without a number takes a new count, so resends are judged by the first
            // one. If the count was 3 at the first send and a push makes it 4 during the wait, the
            // resend's answer still counts as outdated.
            if (_number == null) _changesBefore = App.Instance.Api.CountChanges(request.Reads);
            // A resend keeps its number. A first send prefers one that an identical request left
            // unanswered, and makes a new one only if there is none.
            _number ??= App.Instance.Api.Unanswered.Take(_id) ?? Guid.NewGuid().ToString("N");
            var transfer = TransferAsync(new Uri($"{address}?call={_number}"), request.PostData.GetBytes());
            // An answer that is there at once must not overtake an older one that still waits for its turn.
            await Task.Yield();
            result = await transfer;
            // This comes before the answer is handled, so that a callback may send the same
            // request again without being turned away as a duplicate.
            Ended?.Invoke();
            // What a gateway says in the backend's place tells nothing of what was done.
            _isAnswered = result is { State: HttpState.Finished, IsSuccess: true } && request.ObjectResponse != null;
            if (_isAnswered) App.Instance.Api.Unanswered.Remove(_number);
            // Read before the flag is updated: the notification below is for the step from
            // connected to failed, not for each further failure. An aborted transfer leaves the
            // flag as it was.
            bool wasConnected = App.Instance.Api.IsConnected;
            if (result.State != HttpState.Aborted) App.Instance.Api.IsConnected = result.State == HttpState.Finished;
            if (wasConnected && result.State == HttpState.Failed && !request.ShowResponseErrorToUser && App.Instance.StartUp.IsStarted)
                App.Instance.Notifications.ShowNotification(new BadInternetNotification());
            if (result.State == HttpState.Finished) HandleAnswer(result);
            else HandleFailedTransfer(result);
        }
        catch (Exception e)
        {
            // Whatever an endpoint's hook does, the caller must not wait for ever.
            Log.Error($"{request.Path}: {Secrets.Describe(e)}", Tag);
            // An error that was already set stays, for instance when HandleError threw after Fail
            // had stored the backend's own code.
            request.Error ??= new RequestError(result.Status, "Error while handling response", "", result.Status);
            Tell(onFailure);
        }
    }

    /// <summary>The answer is read beside the game; only what it changes there is left for the main thread.</summary>
    private async Task<HttpResult> TransferAsync(Uri address, byte[] body)
    {
        var result = await Http.Shared.PostAsync(address, body, ContentType, ApiManager.TimeLimit).ConfigureAwait(false);
        // A short answer must not overtake a long one that came before it.
        var done = new TaskCompletionSource();
        // The exchange queues this transfer behind the one that came last, in one step, so two
        // that end together on different threads cannot both wait for the same predecessor.
        var before = Interlocked.Exchange(ref ApiManager.LastRead, done.Task);
        try
        {
            // Reading comes before the wait, so several answers can be read at once and only their
            // return is in line.
            if (result is { State: HttpState.Finished, IsSuccess: true }) request.SetRawJson(result.Text);
            await before.ConfigureAwait(false);
        }
        finally
        {
            // Must run even when a request's own parsing hook throws, or every later transfer
            // would wait for ever.
            done.SetResult();
        }
        return result;
    }

    // ---- no answer

    private void NoteAsUnanswered()
    {
        // Stored under the request's key, where the next identical request finds it in Send.
        if (_number != null && !request.NeedsFreshAnswer) App.Instance.Api.Unanswered.Add(_id, _number);
    }

    private void HandleFailedTransfer(HttpResult result)
    {
        switch (result.State)
        {
            // Stands first, so a dropped connection is retried even for a request that shows its
            // errors. Other failures are not resent.
            case HttpState.Failed when result.ServerClosed && request.HandleBadConnection:
                HandleBadConnection("Request Server closing the connection", result);
                break;
            case HttpState.Failed when request.ShowResponseErrorToUser:
                ShowError("connection.service_not_available", "Error", () => FailTransfer("Request Error", result, true, wasShown: true));
                break;
            case HttpState.Failed:
                FailTransfer("Request Error", result, true);
                break;
            case HttpState.Aborted:
                FailTransfer("Request Aborted", result, true);
                break;
            default:
                var text = result.State == HttpState.ConnectTimedOut ? "Request Connection TimedOut" : "Request TimedOut";
                if (request.HandleBadConnection) HandleBadConnection(text, result);
                else FailTransfer(text, result, false);
                break;
        }
    }

    private void HandleBadConnection(string errorText, HttpResult result)
    {
        // Counts 1 and 2 lead to resends after 2 and 5 seconds, and 3 gives up. Started is null
        // for forced calls, whose number is therefore not offered to an identical request during
        // the wait.
        request.RetryCount++;
        // Whoever insists while this call waits for its next try wants a second one.
        if (Started != null) NoteAsUnanswered();
        if (request.RetryCount > 2)
        {
            Report("Request network error. Aborting with error.");
            ShowError("connection.check_connection", errorText, () => FailTransfer(errorText, result, false, wasShown: true));
            return;
        }
        if (request.RetryCount == 1 && !request.IsUnasked && !App.Instance.Scenes.IsSceneOpen(Notification.Address))
            App.Instance.Notifications.ShowNotification(new BadInternetNotification());
        int wait = request.RetryCount == 1 ? 2 : 5;
        Report($"Request network error. Retrying in {wait}sec...");
        App.Instance.DelayAction(Send, wait);

        static void Report(string text)
        {
            Log.Warning(text, Tag);
            Log.Breadcrumb(text);
        }
    }

    private void FailTransfer(string errorText, HttpResult result, bool log, bool wasShown = false)
    {
        var details = new ApiError(errorText, request, _address).ToString();
        Log.Warning(details, Tag);
        if (log)
        {
            if (result.Exception?.ToString() is { } exception)
                Log.Breadcrumb("Request Error: " + _address, new() { ["apierror"] = details, ["url"] = _address, ["exception"] = exception });
            Log.Error($"{_address} {errorText}", Tag);
        }
        // The caller passes wasShown even where ShowError skipped the popup for an unasked
        // request, so that is corrected here.
        request.Error = new RequestError(-1, errorText, "", 0) { WasShown = wasShown && !request.IsUnasked };
        Tell(onFailure);
    }

    // ---- an answer

    private void HandleAnswer(HttpResult result)
    {
        var text = result.Text;
        if (!result.IsSuccess)
        {
            FailAnswer("Request failed", result, text);
            return;
        }
        Log.Print(new AnswerLine(request.Path, text), Tag);
        Log.Breadcrumb("Mapi-Response: " + request.Path, new() { ["response"] = Secrets.Mask(text.Truncate(ApiError.LoggedAnswerLength)) });
        if (request.ObjectResponse == null)
        {
            FailAnswer("(Mapi)Response is invalid", result, text);
            return;
        }
        var envelope = request.Envelope!;
        // Tested before the general failure, which could open a popup.
        if (envelope.StatusCode == RequestError.Maintenance)
        {
            // Never a popup: the callers know best what to tell the player.
            request.Error = new RequestError(result.Status, "Maintenance", text, RequestError.Maintenance);
            request.HandleError(request.Error);
            Tell(onFailure);
        }
        else if (!envelope.IsSuccess) FailByBackend(envelope, result, text);
        else if (App.Instance.Api.CountChanges(request.Reads) > _changesBefore)
        {
            Log.Print($"{request.Path} was overtaken by a change", Tag);
            // Without this, Send would keep the old count too, and the next answer would be found
            // outdated again, without end.
            _number = null;
            Send();
        }
        else if (TryApplyAnswer())
        {
            request.RetryCount = 0;
            Tell(onSuccess);
        }
        else
        {
            const string failure = "Error while finalizing response";
            Log.Error(new ApiError($"{failure} - Type: {request.GetType().Name}", request, _address, text), Tag);
            Log.Error($"{failure} {_address}");
            Fail(new RequestError(result.Status, failure, text, result.Status));
        }
    }

    private bool TryApplyAnswer()
    {
        // Noted even if the answer is then refused, and before the callbacks, so that requests
        // sent from them start with the new count. The request's own Reads were checked earlier,
        // so it cannot outdate itself.
        if (request.Changes is { } state) App.Instance.Api.NoteChange(state);
        if (request.GetFinalizedResponse() is not { } record) return false;
        try
        {
            request.SetResponse(record);
            return true;
        }
        catch (Exception e)
        {
            Log.Error($"{request.Path}: {Secrets.Describe(e)}", Tag);
            return false;
        }
    }

    private void FailByBackend(MapiResponse envelope, HttpResult result, string text)
    {
        // The first listed error wins, then the single one, then the envelope's status: status 500
        // with neither gives "Response status failed" and code 500.
        var error = envelope.Errors?.FirstOrDefault() ?? envelope.Error;
        var message = error == null ? "Response status failed" : error.Message ?? "";
        int code = error?.Code ?? envelope.StatusCode;
        var details = new ApiError($"{message} - Code: {code}", request, _address, text);
        if (request.NotTraceableInternalErrorCodes.Contains(code)) Log.Warning(details, Tag);
        else
        {
            Log.Error(details, Tag);
            Log.Error($"Response Error '{message}' <ErrorCode {code}> '{_address}'");
        }
        Fail(new RequestError(result.Status, message, text, code));
    }

    private void FailAnswer(string failure, HttpResult result, string text)
    {
        Log.Error(new ApiError($"{failure} - Code: {result.Status}", request, _address, text), Tag);
        Log.Error($"{failure} <Status {result.Status}> '{_address}'");
        Fail(new RequestError(result.Status, failure, text, result.Status));
    }

    private void Fail(RequestError error)
    {
        // Set before the hook and the popup, so that it survives if either throws.
        request.Error = error;
        request.HandleError(error);
        if (request.ShowResponseErrorToUser) ShowError("connection.service_not_available", error.Message, () => Tell(onFailure));
        else Tell(onFailure);
    }

    // ---- both

    private void ShowError(string slug, string code, Action onContinue)
    {
        // An unasked request goes on at once; otherwise the continuation, and with it the caller,
        // waits for the popup.
        if (request.IsUnasked) onContinue();
        else App.Instance.ShowError(App.Instance.Localization.GetTranslatedText(slug), onContinue, code);
    }

    private void Tell(Action<GenericRequest<T>> callback)
    {
        // Send's catch may come here after a callback was already told, and completing Over twice
        // would throw.
        if (_told) return;
        _told = true;
        if (!_isAnswered) NoteAsUnanswered();
        try
        {
            callback(request);
        }
        catch (Exception e)
        {
            Log.Error($"{request.Path}: {Secrets.Describe(e)}", Tag);
        }
        // Reached even when the callback threw, since ShareAsync may be waiting for it.
        request.Over.SetResult();
    }

    /// <summary>Answers are long: their text is made only when somebody reads the log.</summary>
    private sealed record AnswerLine(string Path, string Answer)
    {
        public override string ToString() => $"Result: {Path} => {Secrets.Mask(Answer)}";
    }
}
