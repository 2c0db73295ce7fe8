/*
 * Marks on the map where other players dig. PlayerStorage copies a marker from the prefab at the
 * first request for a user and hands out the same one afterwards. The marker loads its avatar
 * once, and is then only shown and hidden.
 */
using System.Numerics;

namespace Source.Events.DinoDigger.Components;

/// <summary>Shows where somebody else digs.</summary>
public sealed class Player : Component
{
    public Avatar? avatar;

    private bool _isInitialized;

    public void Initialize(string userId)
    {
        // A marker belongs to one user for life, so later calls need not load the avatar again.
        if (_isInitialized) return;
        _isInitialized = true;
        Event.GetAvatar(userId, data =>
        {
            // The avatar may arrive after the marker was destroyed.
            if (data != null && this.IsAlive()) avatar!.SetFromAvatarData(data);
        });
    }

    public void Show(float x, float y)
    {
        Box!.AnchoredPosition = new Vector2(x, y);
        SceneObject.SetActive(true);
    }

    public void Hide() => SceneObject.SetActive(false);
}

/// <summary>Makes one marker for each player and keeps it.</summary>
public sealed class PlayerStorage(Player prefab, SceneObject holder)
{
    private readonly Dictionary<string, Player> _buffer = [];

    public Player GetPlayer(string userId)
    {
        if (!_buffer.TryGetValue(userId, out var player)) _buffer[userId] = player = prefab.Copy(holder);
        return player;
    }

    public void Destroy()
    {
        foreach (var player in _buffer.Values) player.SceneObject.Destroy();
        _buffer.Clear();
    }
}
