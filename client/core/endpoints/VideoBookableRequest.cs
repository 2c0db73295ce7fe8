namespace Source.Network.Endpoints.Video;

/// <summary>Asks whether the player may watch a video for a reward now.</summary>
public sealed class VideoBookableRequest() : GenericRequest<VideoBookableResponse>("video/bookable");

public sealed class VideoBookableResponse : BaseResponse
{
    public VideoStatus Video { get; set => field = value ?? new(); } = new();

    public sealed class VideoStatus
    {
        public bool Video { get; set; }

        /// <summary>Seconds until the next one may be watched.</summary>
        public int NextVideo { get; set; }
    }
}
