/*
 * Passes counter events on to the subscribers of OnCountV2, synchronously and on the caller's
 * thread.
 */
namespace TW;

public sealed partial class StatsController
{
    public enum SEND_OPTION { ALLOW_ALL, BLOCK_ALL, BLOCK_OPEN, BLOCK_COUNT }
    public static SEND_OPTION option { get; set; }

    public static StatsController? GetInstance() => null;

    public static event Action<string, string, string, string, string, string>? OnCountV2;

    /// <summary>
    /// Subscribers get the counter and five text fields, but not count or the two flags. Without a
    /// subscriber the call does nothing.
    /// </summary>
    public static void CountV2(string counter, int count, string kingdom = "", string phylum = "", string classs = "", string family = "", string genus = "",
        bool dispatchImmediate = false, bool ignoreOptions = false) => OnCountV2?.Invoke(counter, kingdom, phylum, classs, family, genus);

    public static void OpenV2(string eevent, int duration, int shortDuration = 0, bool sample = false, bool ignoreOptions = false) { }
}
