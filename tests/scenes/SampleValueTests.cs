/*
 * Collects the typed parameters from the content's XML files and checks that SampleValue can read
 * each value as its named type.
 */
using System.Text.RegularExpressions;
using Engine;
using Source.Components.Testing;
using Tests.Core;

namespace Tests.Scenes;

public class SampleValueTests
{
    [Fact]
    public void What_samples_give_to_screens_is_of_a_type_that_exists()
    {
        // Some screens are about a feature, which is there only while it runs.
        using var world = ClientWorld.WithFeatures(typeof(Source.Features.Orvanta.Feature), typeof(Source.Events.RichSpoils.Event));
        var typed = Directory.EnumerateFiles(Repository.Content, "*.xml", SearchOption.AllDirectories)
            .SelectMany(file => Regex.Matches(File.ReadAllText(file), """<parameter name="\w+" type="([^"]+)"(?: value="([^"]*)")?(?: />|>([^<]*)<)""")).ToList();
        Assert.NotEmpty(typed);
        // A value stands either in the attribute (group 2) or between the tags (group 3), and an
        // unmatched group adds nothing. A {now...} placeholder is read as 1.
        Assert.All(typed, match => Assert.NotNull(SampleValue.Read(Regex.Replace(match.Groups[2].Value + match.Groups[3].Value, @"\{now[^}]*\}", "1"), match.Groups[1].Value)));
        Assert.Throws<ContentException>(() => SampleValue.Read("{}", "BoxDate"));
    }
}
