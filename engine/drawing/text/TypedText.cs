using System.Text;

namespace Engine;

/// <summary>Names and messages that players wrote, inside texts that read tags.</summary>
public static class TypedText
{
    /// <summary>Stand for letters that mean something; no keyboard and no file has them.</summary>
    private const char Opening = '\uFDD0', Backslash = '\uFDD1', Brace = '\uFDD2';

    /// <summary>The same text, which will be shown letter for letter: no tag in it works, no escape, no placeholder.</summary>
    public static string AsTyped(this string text) => text.Replace('<', Opening).Replace('\\', Backslash).Replace('{', Brace);

    internal static StringBuilder ShowTyped(this StringBuilder letters) =>
        letters.Replace(Opening, '<').Replace(Backslash, '\\').Replace(Brace, '{');
}
