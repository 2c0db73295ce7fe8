using System.Numerics;
using static Source.Features.JackpotJourney.Feature.Enums;

namespace Source.Features.JackpotJourney.Components;

/// <summary>The stops of a map as its layout places them, and the ship beside the one where the player is.</summary>
public sealed class Map : Component
{
    /// <summary>Seconds from one stop to the next.</summary>
    public const double SailTime = 0.9;

    public Box? ship;

    /// <summary>Where the ship lies, seen from its stop.</summary>
    public Vector2 berth = new(-92, -40);

    private Node[]? _nodes;
    private List<Feature.NodeData> _nodeDatas = [];
    private Node? _berthed;

    /// <summary>Tells the stop's index.</summary>
    public event Action<int>? OnNodeSelected;

    /// <summary>The map that it was made from.</summary>
    public string MapName { get; set; } = "";
    public Node[] Nodes => _nodes ??= [.. SceneObject.GetComponentsInChildren<Node>(includeInactive: true)];

    /// <summary>The stop where the player is.</summary>
    public Node? CurrentNode => _berthed;

    public List<Feature.NodeData> NodeDatas
    {
        set
        {
            _nodeDatas = value;
            SetupNodes();
        }
    }

    protected override void OnCreate()
    {
        foreach (var node in Nodes) node.OnNodeSelected += index => OnNodeSelected?.Invoke(index);
    }

    protected override void OnEnable() => PlaceShip();

    private void SetupNodes()
    {
        if (_nodeDatas.Count != Nodes.Length)
            Log.Error($"Node count mismatch in Jackpot Journey Map!\nNodes in map: {Nodes.Length}. Nodes from Server: {_nodeDatas.Count}.\nThe nodes of the map template are used.");
        foreach (var node in Nodes)
        {
            var data = _nodeDatas.Find(data => data.index == node.nodeIndex);
            // A stop that the journey doesn't have is only a piece of land.
            node.SceneObject.SetActive(data != null);
            if (data != null) node.Data = data;
        }
        PlaceShip();
    }

    private void PlaceShip()
    {
        var open = Array.FindAll(Nodes, node => node.Data is { status: NodeStatus.Running });
        // Nobody sails past a present.
        var stop = Array.Find(open, node => node.Data!.Type == NodeType.RewardMilestone)
            ?? open.Where(node => !node.Data!.TasksFinished).MaxBy(node => node.nodeIndex) ?? open.MaxBy(node => node.nodeIndex);
        ship?.SceneObject.SetActive(stop != null);
        bool sails = _berthed != null;
        // Nobody should miss the ship leaving: it waits until somebody looks.
        if (ship == null || stop == null || stop == _berthed || sails && !IsActiveAndEnabled) return;
        _berthed = stop;
        var place = stop.Box.AnchoredPosition + berth * stop.Transform.LocalScale.X; // the last stop is larger
        if (!sails) ship.AnchoredPosition = place;
        else
        {
            ship.MoveTo(place, SailTime).SetEase(Ease.InOutQuad);
            _ = Jukebox.PlayOneShot("jackpotjourney/sounds/sail");
        }
    }
}
