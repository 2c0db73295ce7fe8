using System.Reflection;
using Newtonsoft.Json;
using ErrorEventArgs = Newtonsoft.Json.Serialization.ErrorEventArgs;

namespace Source.Core.Network;

/// <summary>Sends every backend request, identical ones only once at a time, and reads answers tolerantly.</summary>
public sealed class ApiManager
{
    private const string Tag = "mapi";

    /// <summary>How long a request may take.</summary>
    internal static TimeSpan TimeLimit { get; set; } = TimeSpan.FromSeconds(7);

    /// <summary>Done when the answer that came last, and all before it, are read.</summary>
    internal static Task LastRead = Task.CompletedTask;

    private readonly Dictionary<string, BaseRequest> _activeRequests = [];
    private readonly Dictionary<string, int> _changes = [];

    internal UnansweredCalls Unanswered { get; } = new();

    public ApiManager() => JsonConvert.DefaultSettings = () => GetJsonSerializerSettings("<no-context>");

    /// <summary>False from the first request that gets no answer to the next one that does.</summary>
    public bool IsConnected { get; internal set; } = true;

    /// <summary>Whether the backend can be reached now, whatever it thinks of the question.</summary>
    public static async Task<bool> AnswersAsync() =>
        await Http.Shared.GetAsync(new Uri(App.Instance.Config.ApiServiceUrl)) is { State: HttpState.Finished, Status: < 500 };

    /// <summary>Answers are on their way.</summary>
    public bool IsBusy => _activeRequests.Count > 0;

    /// <summary>A state is another one now, by a push or a request: those on their way that read it may know nothing of that yet.</summary>
    public void NoteChange(string state) => _changes[state] = CountChanges(state) + 1;

    internal int CountChanges(string? state) => state == null ? 0 : _changes.GetValueOrDefault(state);

    /// <summary>Exactly one callback runs, unless an identical request is on its way and counts: then none does.</summary>
    public void Request<T>(GenericRequest<T> request, Action<GenericRequest<T>> onRequestSuccess, Action<GenericRequest<T>> onRequestFailed,
        bool ignoreActiveRequests) where T : BaseResponse
    {
        var call = new ApiCall<T>(request, onRequestSuccess, onRequestFailed);
        if (!ignoreActiveRequests)
        {
            var id = request.ID;
            if (_activeRequests.ContainsKey(id))
            {
                Log.Warning($"Request already started: {App.Instance.Config.ApiServiceUrl}{request.Path}", Tag);
                return;
            }
            // A resend may find an identical request on its way. Then both run, and the later one counts.
            call.Started = () => _activeRequests[id] = request;
            call.Ended = () =>
            {
                if (_activeRequests.GetValueOrDefault(id) == request) _activeRequests.Remove(id);
            };
        }
        call.Send();
    }

    /// <summary>Completes with the answered request, or at once with the identical one that is on its way.</summary>
    public Task<BaseRequest> RequestAsync<T>(GenericRequest<T> request) where T : BaseResponse
    {
        if (_activeRequests.TryGetValue(request.ID, out var active))
        {
            var text = "Async Request already started: " + request.Path;
            Log.Warning(text, Tag);
            Log.Breadcrumb(text);
            return Task.FromResult(active);
        }
        // The awaiting code goes on later, not in the middle of the answer's handling.
        var answered = new TaskCompletionSource<BaseRequest>(TaskCreationOptions.RunContinuationsAsynchronously);
        Request(request, answered.SetResult, answered.SetResult, false);
        return answered.Task;
    }

    /// <summary>The one on its way that asks for the same.</summary>
    internal GenericRequest<T>? FindIdentical<T>(GenericRequest<T> request) where T : BaseResponse => _activeRequests.GetValueOrDefault(request.ID) as GenericRequest<T>;

    /// <summary>Settings that skip a member with an unexpected value, report it, and read on.</summary>
    /// <param name="context">Names the reader in the report.</param>
    public static JsonSerializerSettings GetJsonSerializerSettings(string context) => new()
    {
        ContractResolver = SparingContracts.Instance,
        Error = (_, e) => SkipMember(e, context),
    };

    private static void SkipMember(ErrorEventArgs e, string context)
    {
        if (e.CurrentObject == null) return;
        e.ErrorContext.Handled = true;
        var member = e.ErrorContext.Member?.ToString() ?? "";
        const BindingFlags publicMembers = BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase;
        if (e.CurrentObject.GetType().GetProperty(member, publicMembers)?.IsDefined(typeof(SuppressErrorLoggingAttribute)) == true) return;
        Log.Error($"Unexpected JSON value at '{e.ErrorContext.Path}'");
        Log.Trace("Error deserializing property", $"Property '{member}' in '{context}'", Tag);
    }
}
