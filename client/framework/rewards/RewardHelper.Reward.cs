/*
 * Holds what one reward shows: key, amount, texts, and the addresses of its picture or template.
 * The constructor keeps the raw values, and Update derives the shown ones from them. Key, Amount
 * and the texts go through Fresh, which runs Update at each read, so they match the current
 * language and record. RewardPrefab asks AssetType whether to show a picture or load a template.
 */
using System.Globalization;
using Source.AssetManagement.Assets;
using Source.Core.L10n;

namespace Source.Data;

public static partial class RewardHelper
{
    public enum AssetTypes { Image, Prefab }

    /// <summary>A reward as the player sees it. Its texts follow his language.</summary>
    public sealed class Reward
    {
        private readonly string _type;
        private readonly long _amount;
        private readonly string? _data;
        private readonly SerializedReward.RewardMetaData? _meta;
        private readonly int _duration;
        /// <summary>
        /// Written only by Update, from the readonly fields above. Read them through Fresh, or
        /// after something that has just used it.
        /// </summary>
        private string key = "", amountText = "", amountShort = "";
        private long amount;
        private bool _isFreeSpinReward;

        /// <param name="duration">Seconds that it lasts; 0 for one that does not end.</param>
        public Reward(string type, long amount, string? data, SerializedReward.RewardMetaData? meta, int duration, SerializedReward? original)
        {
            (_type, _amount, _data, _meta, _duration) = (type, amount, data, meta, duration);
            // Set before Update, which reads Extra and Multiplier from it. An empty record spares
            // the readers a null check.
            SerializedReward = original ?? new SerializedReward();
            Update();
        }

        /// <summary>
        /// The same object that was passed in: a later change to its Extra or Multiplier shows at
        /// the next read, while type, amount and duration were taken at construction.
        /// </summary>
        public SerializedReward SerializedReward { get; }
        public string Key => Fresh.key;
        public long Amount => Fresh.amount;
        public bool IsFreeSpins => Fresh._isFreeSpinReward;

        /// <summary>Opens something for the player. He has it or has not: a number would say nothing.</summary>
        public bool IsPass => Key is "season-pass" or "season-pass-double" or "calendar-pass" or "calendar-pass-double";

        public string AmountText => Fresh.amountText;
        public string AmountTextShort => Fresh.amountShort;
        public string? Data => _data;
        public string? Value => SerializedReward.Value;
        public string Name
        {
            get
            {
                // Free spins are named by their bet. For others, a slug without a text falls back
                // to the gift's name.
                if (Fresh._isFreeSpinReward) return Translate("div.betsize");
                var texts = App.Instance.Localization;
                texts.InitializeFallbackTextMapping();
                return Translate(texts.KeyExists(TranslationSlug) ? TranslationSlug : "rewards.gift");
            }
        }

        public string TranslationSlug => Variant("rewards.", App.Instance.Localization.KeyExists);
        /// <summary>
        /// May name a picture that does not exist, since Variant checks only the address with a
        /// factor; RewardPrefab then takes the gift.
        /// </summary>
        public string ImageAddress => Variant("rewards/", AssetManager.DoesAddressableExist);

        /// <summary>The template that shows it; empty when a picture does.</summary>
        public string PrefabAddress => Key == Cosmetic
            ? "rewards/Cosmetic Reward Icon Extension"
            : App.Instance.Features.Where(feature => feature.IsEnabled)
                .Select(feature => feature.GetRewardExtension(key, SerializedReward.OriginType ?? "")).FirstOrDefault(address => !string.IsNullOrEmpty(address)) ?? "";

        public AssetTypes AssetType => PrefabAddress == "" ? AssetTypes.Image : AssetTypes.Prefab;

        private Reward Fresh
        {
            get
            {
                Update();
                return this;
            }
        }

        public void Update()
        {
            key = _type;
            // The "or" belongs to the pattern, so both names count only without a duration. Timed
            // free spins are shown by their time.
            _isFreeSpinReward = _duration <= 0 && key is "freespins" or "special-spins";
            if (_duration > 0)
            {
                // For a timed reward Amount means seconds: with a duration of 3600 it is 3600,
                // whatever _amount says.
                amount = _duration;
                var time = TimeSpan.FromSeconds(_duration);
                (amountText, amountShort) = (time.Readable(false, true, true, 4), time.Formatted(false, true));
            }
            else
            {
                // The short text keeps the plain count even where the long one changes. Ten free
                // spins with an Extra of "500" have a short text made from 10 and a long one made
                // from 500.
                amount = _amount;
                (amountText, amountShort) = (amount.ToChipString(), amount.ToNarrowChipString(decimals: 1));
                // What counts in free spins is the bet that they are played with.
                if (_isFreeSpinReward) amountText = SerializedReward.Extra.ToInt().ToChipString();
                else if (!string.IsNullOrEmpty(SerializedReward.Multiplier) && key != PaymentBonus)
                    amountText = Translate("rewards.booster_spins", new TextReplacement("amount", amountText));
            }
            // Comes last so that a text from the backend wins over all that was worked out above,
            // times included.
            IncludeMetaData(ref amountShort, ref amountText, ref key, _meta);
        }

        /// <summary>Rewards that multiply something have pictures and names for some of their factors.</summary>
        private string Variant(string start, Func<string, bool> exists)
        {
            var plain = start + Key;
            // An inventory key such as "booster_x2" carries its factor already; adding it again
            // would give "booster_x2_x2".
            if (_meta is not { Multiplier: > 1 } || key.Contains("_x")) return plain;
            // "xp-booster" with factor 2 asks for "rewards/xp-booster_x2". The invariant culture
            // keeps the point in "_x1.5" where the player's language writes a comma.
            var variant = string.Create(CultureInfo.InvariantCulture, $"{plain}_x{_meta.Multiplier}");
            return exists(variant) ? variant : plain;
        }

        private static string Translate(string slug, TextReplacement? replacements = null) => App.Instance.Localization.GetTranslatedText(slug, replacements);
    }
}
