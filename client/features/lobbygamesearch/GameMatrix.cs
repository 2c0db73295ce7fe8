using System.Numerics;

namespace Source.Features.LobbyGameSearch;

/// <summary>The list on show as rows of three. A row's key is the scroll position at which it is the upper one.</summary>
public sealed class GameMatrix
{
    public const int Columns = 3;

    private readonly List<(float Key, GameInfo[] Games)> _rows = [];
    private List<GameInfo>? _list;

    /// <summary>Columns and rows.</summary>
    public Vector2 Dimension { get; private set; }
    public int Count => _list?.Count ?? 0;
    public GameInfo this[int index] => _list![index];

    public void Update(List<GameInfo> gamesInfo)
    {
        if (_list == gamesInfo) return;
        _list = gamesInfo;
        _rows.Clear();
        int rows = Math.Max(1, (gamesInfo.Count + Columns - 1) / Columns);
        Dimension = new Vector2(Columns, rows);
        foreach (var (y, games) in gamesInfo.Chunk(Columns).Index())
        {
            foreach (var (x, game) in games.Index()) game.Location = new Vector2(x, y);
            _rows.Add((Math.Clamp(1 - (float)y / rows, 0, 1), games));
        }
    }

    /// <summary>The games near the window; all others are put away.</summary>
    /// <param name="screenSize">Half the window's height, in rows.</param>
    public List<GameInfo>? GetVisibleIconInfo(float contentPosition, float screenSize)
    {
        if (_rows.Count == 0) return null;
        if (_rows.Count <= Columns) return [.. _list!];
        float reach = screenSize / Dimension.Y;
        float low = Math.Clamp(contentPosition - reach, 0, 1), high = Math.Clamp(contentPosition + reach, 0, 1);
        var visible = new List<GameInfo>();
        foreach (var (key, games) in _rows)
            if (key >= low && key <= high) visible.AddRange(games);
            else
                foreach (var game in games) game.Hide();
        return visible;
    }
}
