/*
 * Serves the folder "legal" beside the program under /legal, and adds links into it whenever
 * settings are written.
 */
using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>Terms, privacy and imprint, which players read in their browser.</summary>
public sealed class LegalPages : IFeature
{
    public void Register(FeatureHost host)
    {
        host.Serve("/legal", Path.Combine(AppContext.BaseDirectory, "legal"));
        // These paths must keep to the prefix served above; "security" is the key that leads to
        // the privacy page.
        host.WritingSettings += settings => settings["external-sidebar-links"] = new JsonObject
        {
            ["tos"] = "legal/terms", ["security"] = "legal/privacy", ["imprint"] = "legal/imprint",
        };
    }
}
