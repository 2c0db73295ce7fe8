/*
 * Turns what the backend tells of a task into an object of the class that fits its kind. The Make
 * that takes the whole data lets the private one choose the class by type and options, then fills
 * in what all kinds share, with the progress divided by 100. The kinds differ mainly in
 * Description, which goes through Translate on each read, so it follows the present language.
 */
using Source.Core.L10n;
using Source.Features.RuvezezsChest.Network.Response;

namespace Source.Features.RuvezezsChest;

/// <summary>What the player has to do for one of the chest's keys.</summary>
public abstract class Task
{
    public int Id { get; private set; }

    /// <summary>As the backend calls it.</summary>
    public string TaskType { get; private set; } = "";

    /// <summary>From 0 to 1.</summary>
    public float Progress { get; private set; }
    /// <summary>
    /// True for any state but 0. It is told apart from Progress: a Challenge looks for the next
    /// task by this flag, but marks its card as done by a progress of 1.
    /// </summary>
    public bool Finished { get; private set; }
    /// <summary>
    /// Set by the private Make; kinds whose text needs no number, such as LevelUp, keep 0.
    /// </summary>
    public long Amount { get; init; }

    /// <summary>What is played in a golden game counts, too.</summary>
    public bool IsGoldenSlotUsable { get; private set; }

    public abstract string Description { get; }

    public string ImageAddress => "ruvezezchest/icons/icon_" + TaskType;
    public bool IsSwitchable => !Finished && Feature.Instance.TutorialFinished;

    /// <summary>None for a kind that this client can't even describe.</summary>
    internal static Task? Make(ChestResponse.Task data)
    {
        // A missing type becomes an empty one, which matches no named kind and is left to the
        // fallbacks.
        var type = data.Type ?? "";
        if (Make(type, data.Options) is not { } task)
        {
            // RuvezezsChest.Fill drops the null without a word, so this is the trace that a task
            // was left out.
            Log.Breadcrumb("Invalid ruvezez chest task: " + type);
            return null;
        }
        (task.Id, task.TaskType, task.Progress, task.Finished, task.IsGoldenSlotUsable) = (data.Id, type, data.Progress / 100, data.State != 0, data.IsGoldenSlotUsable);
        return task;
    }

    private static Task? Make(string type, ChestResponse.Options? given)
    {
        // Lets the named kinds read options that weren't sent; given itself stays null, for the
        // first fallback asks for it.
        var options = given ?? new();
        var (slug, amount) = (options.GameSlug ?? "", options.Amount);
        // The order of the last three arms matters. Named kinds are made even without options; an
        // unknown kind without them gives null, one with a game's slug a GenericGameTask, and the
        // rest a GenericTask. So an unknown "plant-trees" with options but no slug gets its text
        // from "ruvezez.task_plant-trees".
        return type switch
        {
            "make-spins" => new MakeSpins { Slug = slug, Amount = amount, MinBet = options.MinBet },
            "win-chips" => new WinChips { Slug = slug, Amount = amount, SingleWin = options.SingleWin },
            "collect-symbols" => new CollectSymbols(options.SymbolName ?? "") { Slug = slug, Amount = amount },
            "special-win" => new SpecialWin { Slug = slug, Amount = amount, Type = options.Type ?? "" },
            "win-streak" => new WinStreak { Slug = slug, Amount = amount },
            "level-up" => new LevelUp(),
            "verify-email" => new VerifyMail(),
            "magic-bonus-wheel" => new MagicBonusWheel { Amount = amount },
            "watch-video" => new WatchVideos { Amount = 1 },
            "watch-videos" => new WatchVideos { Amount = amount },
            "collect-treasure-cards" => new CollectCards { Amount = amount },
            "collect-stars" => new CollectStars { Amount = amount },
            "collect-daily-league-bonus" => new LeagueBonusCollect { Amount = amount },
            _ when given == null => null,
            _ when slug != "" => new GenericGameTask { Slug = slug, Amount = amount },
            _ => new GenericTask { Amount = amount },
        };
    }

    private protected static string Translate(string slug, params ReadOnlySpan<(string Key, string Value)> values)
    {
        var replacements = new TextReplacement();
        // A key given twice keeps its last value, so a game task's own values would win over the
        // "slotname" put before them.
        foreach (var (key, value) in values) replacements.AddOrReplace(key, value);
        return App.Instance.Localization.GetTranslatedText(slug, replacements);
    }
}

public sealed class LevelUp : Task
{
    public override string Description => Translate("ruvezez.task_levelup");
}

public sealed class VerifyMail : Task
{
    public override string Description => Translate("ruvezez.task_email");
}

public sealed class MagicBonusWheel : Task
{
    public override string Description => Translate("ruvezez.task_collectbonus", ("collectAmount", $"{Amount}"));
}

public sealed class WatchVideos : Task
{
    /// <summary>
    /// The text for one video takes no number; an Amount of 0 gets it, too.
    /// </summary>
    public override string Description => Amount < 2 ? Translate("ruvezez.task_watchvideo") : Translate("ruvezez.task_watchvideos", ("watchAmount", $"{Amount}"));
}

public sealed class CollectCards : Task
{
    public override string Description => Translate("ruvezez.task_collecttc", ("cardAmount", $"{Amount}"));
}

public sealed class CollectStars : Task
{
    public override string Description => Amount < 2 ? Translate("ruvezez.task_collectstars1") : Translate("ruvezez.task_collectstars2", ("starAmount", Amount.ToChipString()));
}

public sealed class LeagueBonusCollect : Task
{
    public override string Description => Amount < 2 ? Translate("ruvezez.task_collectleague1") : Translate("ruvezez.task_collectleague2", ("starAmount", Amount.ToChipString()));
}

/// <summary>Newer than this client, which only needs a text for it.</summary>
public sealed class GenericTask : Task
{
    /// <summary>
    /// Read late on purpose: Make sets TaskType only after the object exists.
    /// </summary>
    public override string Description => Translate("ruvezez.task_" + TaskType, ("amount", Amount.ToChipString()));
}
