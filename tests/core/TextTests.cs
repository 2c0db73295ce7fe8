/*
 * Checks the texts a client shows, from reading a file of translations to labels that change with
 * the language, and the defaults of RemoteConfig. Tests that need downloaded texts start the
 * client up to the lobby; the others only make a ClientWorld, which already provides App.Instance.
 * A change of language takes effect some frames later, so the tests run frames until the new text
 * appears.
 */
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Components.Common;
using Source.Core;
using Source.Core.Data;
using Source.Core.L10n;
using Source.Core.Localization;
using Source.Network.Endpoints.Init;

namespace Tests.Core;

public class TextTests
{
    private static LocalizationManager Texts => App.Instance.Localization;

    [Fact]
    public void Texts_follow_the_players_language_and_outlast_the_connection()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        // The result is kept because it is a live object: its Text turns German below without
        // being asked for again. Names of replacements match in any case, as "NAME" here and
        // "name" further down fill the same place.
        var greeting = Texts.GetTranslation("greeting", new TextReplacement("NAME", "Bo"));
        Assert.Equal("Hello Bo", greeting.Text);
        LocalizationManager.ChangeLanguage("de_DE");
        ClientWorld.RunUntil(() => greeting.Text == "Hallo Bo");

        // With both downloads failing, the next start has only what the first one stored, and that
        // includes the chosen language.
        world.Backend.Faults.Add(new Fault("localization/textmapping.ini") { Status = 500 });
        world.Backend.Faults.Add(new Fault("localization/de_DE/default.po") { Status = 500 });
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        Assert.Equal("Hallo Bo", Texts.GetTranslatedText("greeting", new TextReplacement("name", "Bo")));
        // A key without a text comes back between hash signs, which the test without downloads
        // uses to notice a gap.
        Assert.Equal("###unknown###", Texts.GetTranslatedText("unknown"));
    }

    [Fact]
    public void Labels_follow_the_language_also_while_they_are_hidden()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        var thing = new SceneObject("label");
        // Inactive while it is put together, so that the labels have their keys, prefix and suffix
        // before they first become active.
        thing.SetActive(false);
        var text = thing.AddComponent<Text>();
        // Two labels on one object share its Text and are joined by a line break in the order they
        // were added.
        LocalizedText first = thing.AddComponent<LocalizedText>(), second = thing.AddComponent<LocalizedText>();
        (first.translationSlug, first.prefix) = ("greeting", "1. ");
        (second.translationSlug, second.suffix) = ("connection.check_connection", "\\t!");
        thing.SetActive(true);
        first.AddReplacement("name", "Al");
        // A second replacement of the same name takes the place of the first, so "Bo" is shown and
        // not "Al".
        first.AddReplacement("name", "Bo");
        Assert.Equal("1. Hello Bo\nCheck\t!", text.Value);

        thing.SetActive(false);
        LocalizationManager.ChangeLanguage("de_DE");
        // The object is still inactive here, so the label must not depend on being active to hear
        // of the change.
        ClientWorld.RunUntil(() => text.Value == "1. Hallo Bo\nCheck\t!");
        thing.Destroy();
    }

    [Fact]
    public void Without_any_download_the_texts_of_the_program_serve()
    {
        using var world = new ClientWorld();
        Assert.DoesNotContain("###", Texts.GetTranslatedText("connection.check_connection"));
    }

    [Fact]
    public void A_first_start_without_a_network_speaks_the_devices_language()
    {
        using var world = new ClientWorld();
        world.Backend.Faults.Add(new Fault("*") { Status = 503 });
        var before = Device.LanguageCode;
        Device.LanguageCode = "de";
        try
        {
            // The loading goes on while frames run, so it is awaited by running them. IsCompleted
            // is also true after a failure, which the German text below would then reveal.
            var loading = Texts.LoadDeviceLocaleAsync();
            ClientWorld.RunUntil(() => loading.IsCompleted);
            Assert.Equal("Die Verbindung ist weg", Texts.GetTranslatedText("error.offline_title"));
        }
        finally
        {
            // The language code is static, and without this later tests would run on a German
            // device.
            Device.LanguageCode = before;
        }
    }

    [Fact]
    public void A_file_of_translations_is_read_in_pairs()
    {
        using var world = new ClientWorld();
        var texts = LocalizationManager.LoadLanguage("""
            msgid ""
            msgstr ""
            "Language: de\n"

            # a comment
            msgid "a \"b\""
            msgstr "c"

            msgid "a \"b\""
            msgstr "second"

            msgid "last"
            msgstr "pair"
            """);
        // Escaped quotation marks are resolved, the first of two equal keys wins ("c", not
        // "second"), and the last pair counts although no line break follows it.
        Assert.Equal([("", ""), ("a \"b\"", "c"), ("last", "pair")], texts.Select(text => (text.Key, text.Value)));
    }

    [Fact]
    public void Locales_have_a_short_and_a_long_form()
    {
        // Upper and lower case matter here: "pt_br" keeps its region as "pt-br", while "pt_BR" is
        // shortened to "pt". The two conversions do not undo each other, since "pt" becomes
        // "pt_PT" in the long form.
        Assert.Equal(["pt-br", "pt", "en", "tr"], new[] { "pt_br", "pt_BR", "", "tr_TR" }.Select(LocalizationManager.ConvertToIso2));
        Assert.Equal(["pt_BR", "pt_PT", "en_GB", "en_GB"], new[] { "pt-br", "pt", "", "en" }.Select(LocalizationManager.ConvertToIso4));
    }

    [Fact]
    public void Missing_and_unusable_settings_have_a_default()
    {
        using var world = new ClientWorld();
        var config = new RemoteConfig();
        Assert.Equal((TimeSpan.FromMinutes(8), 0), (config.NotificationCoolDown, config.SupportedLanguages.Count));
        config.SetRemoteConfig(new InitResponse.RemoteConfigResponseData
        {
            Revision = 3,
            RemoteSettings = JObject.Parse("""
                {"languages":["de_DE"],"features":{"notifications":{"cooldown-minutes":"soon"},"shop":{"allow-coupon-redeem":true}},
                "cluster_sorting":5,"user-delete-time":{"days":7},"clubs_help_video_ids":{"ranks":"abc"}}
                """).ToObject<Dictionary<string, JToken>>(),
        });
        Assert.Equal((3, "de_DE", true), (config.ConfigRevision, config.SupportedLanguages.Single(), config.ShopCanRedeemCoupon));
        // "soon" is no number of minutes and 5 is no sorting, so the cool-down stays at eight
        // minutes and the index is -1. The settings around them are still taken over, so one bad
        // value does not spoil the rest.
        Assert.Equal((TimeSpan.FromMinutes(8), -1), (config.NotificationCoolDown, config.GetClusterSortIndex("new")));
        Assert.Equal((TimeSpan.FromDays(7), "abc"), (config.UserDeleteTime, config.ClubsHelpVideoIDs["ranks"]));
    }
}
