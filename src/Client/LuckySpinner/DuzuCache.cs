/*
 * Stores the spinner configuration's version for the login steps and the controller.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the lucky spinner configuration.</summary>
    public static string LuckySpinnerConfigVersion { get => luckySpinnerConfigVersion_.Value; set => luckySpinnerConfigVersion_.Value = value; }
    /// <summary>
    /// LuckySpinnerController takes "0" to mean no configuration and asks with an empty version.
    /// </summary>
    private static readonly CacheValue<string> luckySpinnerConfigVersion_ = Of("LuckySpinnerConfigVersion", Text("tw:t:LuckySpinnerConfigVersionStr", "0", When.Given));
}
