namespace Source.Features.LevelRoadmap.Network.Model
{
    /// <summary>A level at which something waits.</summary>
    public sealed class Milestone
    {
        public int Level { get; set; }

        /// <summary>The road shows the first.</summary>
        public List<Item>? Items { get; set; }
    }

    /// <summary>A feature on the road.</summary>
    public sealed class Item
    {
        public string? Name { get; set; }
        public string? Slug { get; set; }
        public string? Description { get; set; }

        /// <summary>The road gives the first.</summary>
        public List<SerializedReward>? Rewards { get; set; }
        public bool Collected { get; set; }
    }
}

namespace Source.Features.LevelRoadmap.Network.Response
{
    public sealed class GetResponse : BaseResponse
    {
        public DataResponse? Data { get; set; }

        public sealed class DataResponse
        {
            public List<Model.Milestone>? Milestones { get; set; }

            /// <summary>0 when there is no road.</summary>
            public int CountMilestones { get; set; }
            public bool OpenRewards { get; set; }
            public int UserLevel { get; set; }
        }
    }

    public sealed class CollectResponse : BaseResponse
    {
        public DataResponse? Data { get; set; }

        public sealed class DataResponse
        {
            /// <summary>The collected one comes first.</summary>
            public List<Model.Milestone>? Milestones { get; set; }
        }
    }
}
