using System.Globalization;
using System.Text.RegularExpressions;
using Backend.Core;
using Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Utils;

namespace Desktop;

/// <summary>
/// Lets the backend say what a sample needs: a parameter that is named like a path ("/heartbeat") holds members of that path's answer.
/// {now+600} is the time in ten minutes.
/// </summary>
internal static partial class SampleAnswers
{
    private static readonly JsonMergeSettings Whole = new() { MergeArrayHandling = MergeArrayHandling.Replace };

    public static bool IsAnswer(string parameter) => parameter.StartsWith('/');

    public static IEnumerable<Fault> Read(string address, string sample) => SceneFiles.ReadParameters(address, sample)
        .Where(parameter => IsAnswer(parameter.Name))
        .Select(parameter => new Fault(parameter.Name) { Spoil = Change(Parse(parameter.Value, $"{address}, sample '{sample}', {parameter.Name}")) });

    private static JObject Parse(string members, string place)
    {
        try
        {
            return JObject.Parse(SetTimes(members));
        }
        catch (JsonException e)
        {
            throw new ContentException($"{place}: {e.Message}");
        }
    }

    public static string SetTimes(string text) =>
        Moment().Replace(text, moment => $"{UnixTime.CurrentTime + int.Parse(moment.Groups[1].Value, CultureInfo.InvariantCulture)}");

    [GeneratedRegex(@"\{now([+-]\d+)\}")]
    private static partial Regex Moment();

    private static Func<string, string> Change(JObject members) => text =>
    {
        var answer = JObject.Parse(text);
        var changes = (JObject)members.DeepClone();
        if (answer["events"] is JArray running && changes["events"] is JArray events)
        {
            foreach (var change in events) ChangeEvent(running, (JObject)change);
            changes.Remove("events");
        }
        answer.Merge(changes, Whole);
        return answer.ToString(Formatting.None);
    };

    /// <summary>An event is known by its type, and keeps what the sample does not mention.</summary>
    private static void ChangeEvent(JArray running, JObject change)
    {
        var type = (string?)change["event_type"];
        if (running.OfType<JObject>().FirstOrDefault(entry => (string?)entry["event_type"] == type) is { } known) known.Merge(change, Whole);
        else running.Add(change);
    }
}
