using Engine;

namespace Tests.Web;

/// <summary>A test that needs a browser; without one it says so.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BrowserFactAttribute : FactAttribute
{
    public BrowserFactAttribute() => Skip = BrowserTheoryAttribute.WhyNot;
}

/// <summary>The same with a table of cases.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BrowserTheoryAttribute : TheoryAttribute
{
    public static readonly string? WhyNot = InstalledBrowser.Find() == null ? $"No browser is installed ({InstalledBrowser.Names})." : null;

    public BrowserTheoryAttribute() => Skip = WhyNot;
}
