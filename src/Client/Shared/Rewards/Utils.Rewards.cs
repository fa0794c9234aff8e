/*
 * Writes a points modifier as short text, 2 with "multiply" as 2x, and leaves it empty for unknown
 * operations.
 */
using System.Globalization;

namespace Duzu;

public static partial class Utils
{
    public static string GetRewardStringForPointsModifier(PointsModifierPerkMeta meta) => meta.operation switch
    {
        "add" => string.Create(CultureInfo.InvariantCulture, $"{meta.qty}+"),
        "multiply" => string.Create(CultureInfo.InvariantCulture, $"{meta.qty}x"),
        _ => "",
    };
}
