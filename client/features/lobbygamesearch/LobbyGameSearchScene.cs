namespace Source.Features.LobbyGameSearch;

/// <summary>The library of games: the player types on the typewriter, the card catalogue answers.</summary>
public sealed class LobbyGameSearchScene : SceneController
{
    public SearchKeyboard? keyboard;
    public GameList2? gameList2;

    public override void Initialize(SceneParameter parameter)
    {
        keyboard!.Initialize();
        keyboard.OnPressKey += UpdateGameList;
        gameList2!.Initialize();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        keyboard?.OnPressKey -= UpdateGameList;
    }

    public void UpdateGameList(string gameName, GameOrder order) => gameList2!.FilterList(gameName.ToUpperInvariant(), order);
}
