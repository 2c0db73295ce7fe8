/*
 * Ties a chest task to a game: the slug finds the game, its picture and the name that goes into
 * the descriptions. Task.Make creates the subclasses and sets their values; each builds its text
 * anew whenever Description is read.
 */
using System.Globalization;

namespace Source.Features.RuvezezsChest;

/// <summary>A task in one of the games.</summary>
public abstract class GameTask : Task
{
    public string Slug { get; init; } = "";

    /// <summary>None when this client doesn't have it.</summary>
    public Game? Game => App.Instance.Data.Games.GetGame(Slug) is { IsValid: true } game ? game : null;
    /// <summary>
    /// Empty for a game that is unknown or not valid, so descriptions still work without it.
    /// </summary>
    public string GameName => Game?.Name ?? "";

    /// <summary>
    /// Hides the base property instead of overriding it, so the type of the variable decides:
    /// through a plain Task one gets the icon's address. Challenge therefore casts to GameTask
    /// first.
    /// </summary>
    public new string ImageAddress => $"games-live/{Slug}/thumbnail{(Game is { IsMultilingual: true } ? "_" + App.Instance.Localization.Locale : "")}.png";

    private protected string TranslateInGame(string slug, params ReadOnlySpan<(string Key, string Value)> values) => Translate(slug, [("slotname", GameName), .. values]);
}

public sealed class MakeSpins : GameTask
{
    public int MinBet { get; init; }

    public override string Description => MinBet == 0
        ? TranslateInGame("ruvezez.task_makespins1", ("spinAmount", Amount.ToChipString()))
        : TranslateInGame("ruvezez.task_makespins2", ("spinAmount", Amount.ToChipString()), ("minbetAmount", MinBet.ToChipString()));
}

public sealed class WinChips : GameTask
{
    /// <summary>All at once.</summary>
    public bool SingleWin { get; init; }

    public override string Description => TranslateInGame(SingleWin ? "ruvezez.task_winchips1" : "ruvezez.task_winchips2", ("chipAmount", Amount.ToChipString()));
}

public sealed class CollectSymbols(string symbolName) : GameTask
{
    /// <summary>
    /// "Red Hat" becomes "red-hat", to fit the sprite's name. The invariant culture matters, as a
    /// Turkish one would lower "I" to a dotless letter.
    /// </summary>
    public string SymbolName { get; } = symbolName.ToLower(CultureInfo.InvariantCulture).Replace(' ', '-');

    public override string Description => TranslateInGame("ruvezez.task_collectsymbols",
        ("symbolAmount", $"\n\n<size=150%>{Amount.ToCountText()} "), ("symbolType", $"<sprite=\"ruvezez_symbols\" name=\"{Slug}-{SymbolName}\">\n<size=100%>"));
}

public sealed class SpecialWin : GameTask
{
    public string Type { get; init; } = "";

    public override string Description => TranslateInGame("ruvezez.task_specialwin",
        ("specialWinTypeAmount", Amount.ToChipString()), ("specialWinType", Translate("ruvezez.task_specialwin_" + Type)));
}

public sealed class WinStreak : GameTask
{
    public override string Description => TranslateInGame("ruvezez.task_winstreak", ("winAmount", Amount.ToChipString()));
}

/// <summary>Newer than this client, which only needs a text for it.</summary>
public sealed class GenericGameTask : GameTask
{
    /// <summary>
    /// TaskType is set only after construction, so this slug must not be built any earlier.
    /// </summary>
    public override string Description => TranslateInGame("ruvezez.task_" + TaskType, ("amount", Amount.ToChipString()));
}
