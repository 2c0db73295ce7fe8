using System.Globalization;

namespace Backend.Core;

/// <summary>Amounts as texts, for answers that bring them ready to show. Clients group digits the same way.</summary>
public static class Amounts
{
    private static readonly NumberFormatInfo Groups = new() { NumberGroupSeparator = " " };

    public static string ToText(this long amount) => amount > 9999 ? amount.ToString("#,0", Groups) : amount.ToString(CultureInfo.InvariantCulture);

    /// <summary>Two digits and then zeros: nobody promises 51 374 chips.</summary>
    public static long ToRound(this double amount)
    {
        if (amount < 100) return (long)amount;
        var unit = Math.Pow(10, Math.Floor(Math.Log10(amount)) - 1);
        return (long)(Math.Round(amount / unit) * unit);
    }
}
