namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the free power-up configuration.</summary>
    public static string FreePowerUpConfigVersion { get => freePowerUpConfigVersion_.Value; set => freePowerUpConfigVersion_.Value = value; }
    private static readonly CacheValue<string> freePowerUpConfigVersion_ = Of("FreePowerupConfiguration", Text("tw:t:FreePowerUpsConfigVersion", when: When.Filled));
}
