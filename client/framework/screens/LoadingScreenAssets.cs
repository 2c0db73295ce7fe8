namespace Source.Components.Scenes.Loading;

/// <summary>The loading screen's pictures for some languages; what a language lacks is shown in English.</summary>
public class LoadingScreenAssets : SettingsAsset
{
    /// <summary>One bit for each language; -1 stands for all.</summary>
    public int languages = -1;
    public List<LocalizedSprite> backgroundImage = [], splashImage = [], logo = [], progressBarBackground = [], progressBarFiller = [], progressBarMask = [];

    public IEnumerable<DeviceLanguage> TargetLanguages => Enum.GetValues<DeviceLanguage>().Where(l => (languages & 1 << (int)l) != 0);

    public static Sprite? GetImage(List<LocalizedSprite> localizedSprites, DeviceLanguage language) =>
        (localizedSprites.Find(s => s.language == language) ?? localizedSprites.Find(s => s.language == DeviceLanguage.en_GB))?.sprite;
}

/// <summary>One picture for one language.</summary>
public class LocalizedSprite
{
    public DeviceLanguage language;
    public Sprite? sprite;
}

public enum DeviceLanguage { en_GB, de_DE, pl_PL, tr_TR, es_ES, ru_RU, fr_FR, it_IT, nl_NL, cs_CZ, ro_RO, hu_HU, da_DK, sv_SE, pt_PT, pt_BR }
