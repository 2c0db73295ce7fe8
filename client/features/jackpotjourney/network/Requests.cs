/*
 * Describes the feature's calls to the backend, one class for each. A constructor passes its path
 * and whether errors are shown to the player up to JourneyRequest, then adds the fields to send.
 * Requests that answer with a StatusResponse hand it to the feature themselves, so the journey is
 * updated whoever sent them. The others leave their answer to the caller.
 */
using Source.Features.JackpotJourney.Network.Response;

namespace Source.Features.JackpotJourney.Network
{
    public static class ApiEndpoints
    {
        public const string JourneyGet = "journey3/journey/get-v2", JourneyMapSelectorGet = "journey3/map-selector/get", JourneyMapSelectorSelect = "journey3/map-selector/select",
            JourneyNodeTasksGet = "journey3/node/tasks/get", JourneyNodeTaskFinished = "journey3/node/task/finish", JourneyNodeTaskCollect = "journey3/node/task/collect",
            JourneyNodeRewardCollect = "journey3/node/reward/collect";
    }
}

namespace Source.Features.JackpotJourney.Network.Request
{
    /// <param name="tellsErrors">The player waits for the answer, so he also hears when there is none.</param>
    public abstract class JourneyRequest<T>(string path, bool tellsErrors) : GenericRequest<T>(path, showResponseErrorToUser: tellsErrors) where T : BaseResponse;

    public sealed class StatusRequest() : JourneyRequest<StatusResponse>(ApiEndpoints.JourneyGet, tellsErrors: false)
    {
        /// <summary>
        /// The feature gets the new status here, so a caller needn't pass it on.
        /// </summary>
        protected override void HandleResponse(StatusResponse finalResponse) => Feature.Instance.SetStatusData(finalResponse);
    }

    public sealed class GetMapsRequest() : JourneyRequest<GetMapsResponse>(ApiEndpoints.JourneyMapSelectorGet, tellsErrors: false);

    /// <summary>
    /// The answer has no journey data in it, so the new state must be asked for separately.
    /// </summary>
    public sealed class SelectMapRequest : JourneyRequest<BaseResponse>
    {
        public SelectMapRequest(string map, int price) : base(ApiEndpoints.JourneyMapSelectorSelect, tellsErrors: true)
        {
            AddField("map", map);
            AddField("price", price);
        }
    }

    /// <summary>Has the backend put a map into a cart.</summary>
    public sealed class GetPurchaseMapDataRequest : JourneyRequest<GetPurchaseMapDataResponse>
    {
        public GetPurchaseMapDataRequest(string map) : base("/journey3/map-selector/buy", tellsErrors: false) => AddField("map", map);
    }

    public sealed class GetNodeTasksRequest : JourneyRequest<GetNodeTasksResponse>
    {
        /// <summary>
        /// The field is called slug but carries the stop's index as a number. Errors stay silent
        /// unless asked for, as when a task card reloads by itself.
        /// </summary>
        public GetNodeTasksRequest(int node, bool tellsErrors = false) : base(ApiEndpoints.JourneyNodeTasksGet, tellsErrors) => AddField("slug", node);
    }

    /// <summary>Finishes a task for jokers. That it is done comes as a push.</summary>
    public sealed class NodeTaskFinishRequest : JourneyRequest<GetNodeTasksResponse>
    {
        /// <summary>
        /// The caller decides about errors: a card passes false when the player has too few jokers,
        /// as it then offers more instead.
        /// </summary>
        public NodeTaskFinishRequest(int node, int task, bool tellsErrors) : base(ApiEndpoints.JourneyNodeTaskFinished, tellsErrors)
        {
            AddField("slug", node);
            AddField("taskId", task);
        }
    }

    /// <summary>
    /// Collecting returns the status of the journey, which spares a StatusRequest afterwards.
    /// </summary>
    public sealed class TaskCollectRequest : JourneyRequest<StatusResponse>
    {
        public TaskCollectRequest(int node, int task) : base(ApiEndpoints.JourneyNodeTaskCollect, tellsErrors: true)
        {
            AddField("slug", node);
            AddField("taskId", task);
        }

        protected override void HandleResponse(StatusResponse finalResponse) => Feature.Instance.SetStatusData(finalResponse);
    }

    /// <summary>
    /// Collects the reward of the stop itself, not of a task, so the index is enough. Unlike
    /// TaskCollectRequest, it doesn't update the feature.
    /// </summary>
    public sealed class NodeCollectRequest : JourneyRequest<BaseResponse>
    {
        public NodeCollectRequest(int node) : base(ApiEndpoints.JourneyNodeRewardCollect, tellsErrors: true) => AddField("slug", node);
    }
}
