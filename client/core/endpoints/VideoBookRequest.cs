namespace Source.Network.Endpoints.Video;

/// <summary>Books what a watched video is worth.</summary>
public sealed class VideoBookRequest() : GenericRequest<VideoBookResponse>("video/book");

public sealed class VideoBookResponse : BaseResponse;

/// <summary>The same; the answer tells what was won, and what was not.</summary>
public sealed class VideoBookRandomRequest : GenericRequest<VideoBookRandomResponse>
{
    public VideoBookRandomRequest() : base("video/bookRandom") =>
        AddField("provider", "rewarded-video");
}

public sealed class VideoBookRandomResponse : BaseResponse
{
    public VideoRewards Video { get; set => field = value ?? new(); } = new();

    public sealed class VideoRewards
    {
        public SerializedReward? Reward { get; set; }
        public SerializedReward[] OtherRewards { get; set; } = [];
    }
}
