using System.Globalization;
using System.Numerics;
using System.Text;

namespace Source.Features.LobbyGameSearch;

/// <summary>A game of the catalogue: how it is found, where it lies, and its icon once it was seen.</summary>
public sealed class GameInfo
{
    private readonly string _name;
    private readonly HashSet<char> _prefixChar;
    private readonly SceneObject? _onScreen, _offScreen;

    public GameInfo(Game gameData, SceneObject? onScreenParent, SceneObject? offScreenParent)
    {
        (GameData, _onScreen, _offScreen) = (gameData, onScreenParent, offScreenParent);
        _name = WithoutAccents(gameData.Name.ToUpperInvariant());
        _prefixChar = [.. _name.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(word => word[0])];
    }

    public Game GameData { get; }

    /// <summary>Column and row in the list on show.</summary>
    public Vector2 Location { get; set; }
    public RectGameIcon? GameIcon { get; private set; }
    public Box? RTransform => GameIcon?.Box;

    /// <summary>A query finds the beginning of the name, or any part of it that begins like one of its words.</summary>
    /// <param name="gameName">In capitals.</param>
    public bool Contains(string gameName)
    {
        gameName = WithoutAccents(gameName);
        return _name.Length > 0 && gameName.Length > 0
            && (_name.StartsWith(gameName, StringComparison.Ordinal) || _prefixChar.Contains(gameName[0]) && _name.Contains(gameName, StringComparison.Ordinal));
    }

    /// <summary>The keyboard on the screen has none.</summary>
    private static string WithoutAccents(string text) =>
        string.Concat(text.Normalize(NormalizationForm.FormD).Where(letter => CharUnicodeInfo.GetUnicodeCategory(letter) != UnicodeCategory.NonSpacingMark));

    public void SetGameIcon(RectGameIcon icon)
    {
        GameIcon = icon;
        icon.Visible = true;
        icon.Info = this;
        icon.SceneObject.Name = $"[{Location}]- {GameData.Name}";
    }

    /// <param name="isFirstOpen">The icons of a fresh screen load by themselves.</param>
    public void Show(bool isFirstOpen)
    {
        if (GameIcon is not { } icon) return;
        icon.SceneObject.SetParent(_onScreen);
        icon.Transform.LocalScale = Vector3.One;
        icon.SceneObject.SetActive(true);
        if (!isFirstOpen && !icon.IsContentLoaded) icon.LoadContent();
    }

    public void Hide()
    {
        if (GameIcon is not { SceneObject.ActiveSelf: true } icon) return;
        icon.SceneObject.SetActive(false);
        icon.SceneObject.SetParent(_offScreen);
    }

    public void PlayAnimation(RectIconAnimations kind, int place) => GameIcon?.PlayAnimation(kind, place);
}
