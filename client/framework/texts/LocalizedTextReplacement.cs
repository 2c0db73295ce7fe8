namespace Source.Components.Common;

/// <summary>Fixed values for the placeholders of the localised text on the same object.</summary>
public class LocalizedTextReplacement : Component
{
    /// <summary>A placeholder and what stands in its place.</summary>
    public class KV
    {
        public string key = "", value = "";
    }

    public KV[] replacements = [];

    protected override void OnStart()
    {
        if (GetComponent<LocalizedText>() is not { } text) return;
        foreach (var entry in replacements) text.AddReplacement(entry.key, entry.value);
    }
}
