using System.Globalization;

namespace Backend.Core;

/// <summary>An invented player. He owns nothing and wins nothing that a real one could have.</summary>
/// <param name="Picture">A path for <see cref="Call.Link"/>.</param>
/// <param name="Pace">How fast he gets on: 1 is the average.</param>
public sealed record Companion(string Id, string Name, string Picture, IReadOnlyList<Cosmetic> Cosmetics, int Level, double Pace);

/// <summary>Something worn on an avatar, as clients read it. Hats are of group 2, frames of 4, effects of 8.</summary>
public sealed record Cosmetic(string ItemSlug, int Group, string Status = "active");

/// <summary>Something that a companion did, for lists of winners and notices. Luck lies between 0 and 1.</summary>
public sealed record Deed(Companion Who, DateTimeOffset At, double Luck);

/// <summary>
/// Two hundred invented players, so that clubs, races and leagues are full from the first evening. What they do follows
/// from the clock and a seed: nothing is stored and nothing runs, and whoever asks again for the same moment hears the same.
/// </summary>
public sealed class Company
{
    /// <summary>No player's id begins like this.</summary>
    private const string Mark = "companion-";

    private static readonly string[] Faces = ["bear", "cat", "dragon", "fox", "frog", "lion", "owl", "panda", "penguin", "rabbit"];
    private static readonly string[] Grounds = ["amber", "amethyst", "emerald", "lagoon", "leaf", "rose", "ruby", "sapphire"];

    private static readonly string[][] Wardrobe =
    [
        ["boater", "bowler", "chef", "crown", "jester", "party-hat", "pirate", "top-hat", "wizard", "wreath"],
        ["chip", "clovers", "frost", "jewels", "laurel", "pearls", "roses", "sailor", "suits", "sun"],
        ["bubbles", "butterflies", "coins", "flames", "hearts", "lightning", "moonlight", "peacock", "rays", "stars"],
    ];

    private static readonly string[] Names =
    [
        .. """
           Ada Adrian Agnes Aiko Alba Aleks Alma Amara Amir Anika Anouk Anton Ari Arlo Astrid Aurel Aylin Bea Benno Berit Bianca Björn
           Bodo Bram Britt Bruna Caleb Carla Casper Celia Chiara Cleo Clive Cora Dagmar Dalia Dario Dawit Delia Dilan Dimitri Dora Dunja
           Ebba Edda Edgar Eike Elif Elio Elsa Emeka Emre Enzo Erik Esra Ewa Fabio Farid Fatma Femke Fenja Finn Flora Florin Frieda Gabor
           Gerda Gianna Gino Goran Greta Gwen Hanna Hannes Hauke Hedda Heidi Henri Hilde Holger Hugo Ida Ignaz Ilka Imke Ines Ingo Iris Isa
           Ivo Jakob Jalil Jana Jaro Jette Joris Josie Jule Juri Kaja Karim Kasia Keno Kiran Klara Knut Koa Lars Lea Leif Lene Leyla Lilo
           Linus Livia Lotte Luca Ludo Luna Maja Malik Malte Mara Marek Marlen Mateo Matti Mei Merle Mika Milan Mina Mirko Moritz Nadja Naim
           Nele Nika Niklas Nils Nora Odile Ole Olga Omar Onno Oskar Otis Ottilie Paola Pavel Per Petra Pia Quirin Rafa Ragna Rasmus Reza
           Rieke Romy Ronja Rosa Ruben Ruth Sami Sanne Selma Signe Silas Sina Stella Sven Tamar Tarek Thea Thilo Tilda Tomke Tove Ulf Ulla
           Umut Uta Vera Vito Volker Wanda Wenke Wim Xaver Xenia Yara Ylva Yuki Yusuf Zeno Zita Zoe Zora
           """.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries),
    ];

    private readonly Dictionary<string, Companion> _byId;

    public Company()
    {
        All = [.. Names.Select(Invent)];
        _byId = All.ToDictionary(who => who.Id);
    }

    /// <summary>Always the same ones in the same order.</summary>
    public IReadOnlyList<Companion> All { get; }

    public Companion? Find(string? id) => id != null && _byId.TryGetValue(id, out var who) ? who : null;

    /// <summary>Some of them, none twice; the same ones for the same seed, "league/7" for example.</summary>
    public List<Companion> Pick(string seed, int count) => [.. All.OrderBy(who => Luck($"{seed}/{who.Id}")).Take(count)];

    /// <summary>
    /// What he made of something between two points in time: it grows round by round, faster and slower by turns, and
    /// never shrinks. Each beginning finds him in another form, so it is not always the same one who leads.
    /// </summary>
    /// <param name="pace">What an average player makes in a minute.</param>
    public long Score(Companion who, DateTimeOffset from, DateTimeOffset now, double pace)
    {
        var seconds = (now - from).TotalSeconds;
        if (seconds <= 0) return 0;
        var seed = $"{who.Id}/{from.ToUnixTimeMilliseconds()}";
        var (form, mood) = (0.7 + 0.6 * Luck(seed + "/form"), Luck(seed + "/mood"));

        var round = 3 + 4 * mood;
        var played = Math.Floor(seconds / round + mood) * round;
        var (wave, start) = (60 + 240 * mood, Math.Tau * form);
        var busy = played + 0.6 * wave / Math.Tau * (Math.Sin(Math.Tau * played / wave + start) - Math.Sin(start));
        return (long)(busy / 60 * pace * who.Pace * form);
    }

    /// <summary>When he last played: now, or some minutes ago.</summary>
    public DateTimeOffset LastSeen(Companion who, DateTimeOffset now)
    {
        var habit = Luck(who.Id + "/habit");
        var cycle = 900 + 2700 * habit;
        var time = (now.ToUnixTimeSeconds() + cycle * habit) % cycle;
        return now.AddSeconds(-Math.Max(0, time - cycle * (0.4 + 0.5 * habit)));
    }

    /// <summary>The latest things of a kind that happened to them, the newest first: somebody wins a jackpot, on average once in a while.</summary>
    public List<Deed> Latest(string kind, TimeSpan every, DateTimeOffset now, int count)
    {
        var last = now.UtcTicks / every.Ticks;
        return [.. Enumerable.Range(0, count + 1).Select(back => Deed(last - back)).Where(deed => deed.At <= now).Take(count)];

        Deed Deed(long number)
        {
            var seed = $"{kind}/{number}";
            var at = new DateTimeOffset(number * every.Ticks + (long)(every.Ticks * Luck(seed + "/time")), TimeSpan.Zero);
            return new Deed(All[(int)(Luck(seed + "/who") * All.Count)], at, Luck(seed));
        }
    }

    /// <summary>A number from 0 up to, but not including, 1, which is always the same for the same seed.</summary>
    public static double Luck(string seed)
    {
        var hash = 14695981039346656037;
        foreach (var letter in seed) hash = (hash ^ letter) * 1099511628211;
        // Seeds that differ only in their last letter must not be neighbours.
        hash = (hash ^ (hash >> 30)) * 0xBF58476D1CE4E5B9;
        hash = (hash ^ (hash >> 27)) * 0x94D049BB133111EB;
        return ((hash ^ (hash >> 31)) >> 11) * (1.0 / (1L << 53));
    }

    private static Companion Invent(string name, int number)
    {
        var id = Mark + number.ToString("000", CultureInfo.InvariantCulture);
        T One<T>(string of, IReadOnlyList<T> choice) => choice[(int)(Luck($"{id}/{of}") * choice.Count)];
        var level = 2 + (int)(90 * Math.Pow(Luck(id + "/level"), 2));
        return new Companion(
            id,
            // Some write themselves as people do who found their name taken.
            Luck(id + "/digits") < 0.25 ? name + One("year", ["7", "11", "21", "77", "88", "99"]) : name,
            $"app_production/portraits/{One("face", Faces)}-{One("ground", Grounds)}.jpg",
            [.. Wardrobe.Select((items, kind) => (Items: items, Kind: kind))
                .Where(part => Luck($"{id}/wears/{part.Kind}") < 0.15 + level / 150.0)
                .Select(part => new Cosmetic(One("wardrobe/" + part.Kind, part.Items), 2 << part.Kind))],
            level,
            0.6 + 0.8 * Luck(id + "/pace"));
    }
}
