using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Core.Network.Request;

/// <summary>One call to the backend. Endpoints derive from it, fix the path, add their fields and override the hooks.</summary>
/// <typeparam name="T">The record of a successful answer.</typeparam>
public class GenericRequest<T> : BaseRequest where T : BaseResponse
{
    public GenericRequest(string path, bool addSession = true, bool handleBadConnection = true, bool showResponseErrorToUser = false) : base(path)
    {
        HandleBadConnection = handleBadConnection;
        ShowResponseErrorToUser = showResponseErrorToUser;
        AddField("deviceId", App.Instance.Data.User.DeviceId);
        if (addSession) AddSession();
    }

    /// <summary>Sent again after time-outs and dropped connections.</summary>
    public bool HandleBadConnection { get; }

    /// <summary>Failures open the error popup; the failure callback runs when the player continues.</summary>
    public bool ShowResponseErrorToUser { get; }

    public int RetryCount { get; set; }

    /// <summary>Backend error codes that the caller expects; they fail the request but are not logged as errors.</summary>
    public List<int> NotTraceableInternalErrorCodes { get; } = [];

    public string JsonResponse { get; private set; } = "";
    public JObject? ObjectResponse { get; private set; }
    public T? Response { get; private set; }
    public bool HasResponse => Error == null && Response != null;

    public void AddField(string key, object? value) => PostData.Add(key, value);

    public void AddSession()
    {
        if (App.Instance.Session.SessionId is { Length: > 0 } session) AddField("sessionId", session);
    }

    /// <summary>Sends the request, unless an identical one is on its way: then neither callback runs.</summary>
    public void Request(Action<T>? onSuccessCallback = null, Action<RequestError>? onErrorCallback = null) =>
        App.Instance.Api.Request(this, _ => onSuccessCallback?.Invoke(Response!), _ => onErrorCallback?.Invoke(Error!), false);

    /// <summary>Sends the request even when an identical one is on its way.</summary>
    public void ForceRequest(Action<T>? onSuccessCallback = null, Action<RequestError>? onErrorCallback = null) =>
        App.Instance.Api.Request(this, _ => onSuccessCallback?.Invoke(Response!), _ => onErrorCallback?.Invoke(Error!), true);

    /// <summary>
    /// The answer, or none when the request failed (see <see cref="BaseRequest.Error"/>) or an identical one is on its way.
    /// </summary>
    public async Task<T?> RequestAsync()
    {
        await App.Instance.Api.RequestAsync(this);
        return HasResponse ? Response : null;
    }

    /// <summary>The answer, or none when the request failed. Who asks for the same at the same time gets the same answer.</summary>
    public async Task<T?> ShareAsync()
    {
        if (App.Instance.Api.FindIdentical(this) is not { } other) return await RequestAsync();
        await other.Over.Task;
        return other.HasResponse ? other.Response : null;
    }

    /// <summary>The answer, or none when the request failed, even when an identical one is on its way: two wanted purchases are two.</summary>
    public Task<T?> ForceRequestAsync()
    {
        var answer = new TaskCompletionSource<T?>();
        ForceRequest(answer.SetResult, _ => answer.SetResult(null));
        return answer.Task;
    }

    /// <summary>
    /// Names the state that the answer brings whole. When a request that <see cref="Changes"/> it was answered meanwhile, this answer may
    /// still offer what was just collected: it is not applied, and asked for again.
    /// </summary>
    protected internal virtual string? Reads => null;

    /// <summary>Names the state that is another one after this request.</summary>
    protected internal virtual string? Changes => null;

    /// <summary>Who asks for the same again must not get the answer that was lost before: it tells how things were then.</summary>
    protected internal virtual bool NeedsFreshAnswer => Reads != null;

    /// <summary>Last chance to mend the raw answer before it is read.</summary>
    protected virtual string PreParseRawJson(string json) => json;

    /// <summary>Completes the record from the answer's tree; none refuses the answer.</summary>
    protected virtual T? FinalizeResponse(T response, JObject objectResponse, string jsonResponse) => response;

    /// <summary>Applies a successful answer to the client's state.</summary>
    protected virtual void HandleResponse(T finalResponse) { }

    /// <summary>Reacts to a failure before the player or the caller hears of it.</summary>
    protected internal virtual void HandleError(RequestError requestError) { }

    internal MapiResponse? Envelope { get; private set; }

    private T? _record;
    private Exception? _failure;

    /// <summary>Reads the answer's text, on any thread. False when it is no JSON object; then there is no <see cref="ObjectResponse"/>.</summary>
    internal bool SetRawJson(string json)
    {
        (ObjectResponse, _record, _failure) = (null, null, null);
        JsonResponse = PreParseRawJson(json);
        try
        {
            // Texts that look like dates stay texts.
            using var reader = new JsonTextReader(new StringReader(JsonResponse)) { DateParseHandling = DateParseHandling.None };
            var answer = JObject.Load(reader);
            reader.Read(); // fails when anything follows the object
            Envelope = MapiResponse.Read(answer);
            ObjectResponse = answer;
        }
        catch (JsonException)
        {
            return false;
        }
        if (!Envelope.IsSuccess) return true;
        try
        {
            _record = ObjectResponse.ToObject<T>(JsonSerializer.Create(ApiManager.GetJsonSerializerSettings(Path)));
        }
        catch (Exception e)
        {
            _failure = e;
        }
        return true;
    }

    internal T? GetFinalizedResponse()
    {
        try
        {
            if (_failure != null) throw _failure;
            return _record is { } record ? FinalizeResponse(record, ObjectResponse!, JsonResponse) : null;
        }
        catch (Exception e)
        {
            Log.Error($"{Path}: {Secrets.Describe(e)}");
            return null;
        }
    }

    internal void SetResponse(T finalResponse)
    {
        Response = finalResponse;
        HandleResponse(finalResponse);
    }
}
