using System.Globalization;

namespace Duzu;

/// <summary>
/// Everything the game remembers on this device, by name: one file a subject. Each value says under which key it lies,
/// what it is when missing, and when a set is stored.
/// </summary>
public static partial class DuzuCache
{
    private const string FallbackDeviceId = "369dcc224f4f85f4";

    private static DuzuCacheReaderWriter Store => DuzuCacheReaderWriter.Instance;

    /// <summary>The client's version number; servers rely on it.</summary>
    public const long ClientVersion = 55273;
    public static bool Inited { get; private set; }

    /// <summary>Opens the store, once in a process, before anything else is read.</summary>
    public static void Init()
    {
        if (Inited) return;
        TWLogger.Log("DuzuCache Init enter");
        SettleDeviceId();
        Inited = true;
        UpdateMigratedPid();
        TWLogger.Log("DuzuCache Init exit");
    }

    public static bool HasKey(string prefKey) => Store.HasKeyInCache(prefKey);
    public static string getPidBasedKey(string key) => key + Pid;
    public static string getPidBasedKey(string baseKey, string pid) => $"{baseKey}_{pid}";

    private static void SettleDeviceId()
    {
        var id = duid_.Value;
        var legacy = Store.GetStringFromCache("tw:t:unique_device_id");
        if (string.IsNullOrWhiteSpace(id)) Duid = Guid.NewGuid().ToString();
        else if (!string.IsNullOrWhiteSpace(legacy) && legacy != id) ApplicationController.UniqueDeviceIdForStats = legacy;
    }

    /// <summary>The id of this installation; never blank.</summary>
    public static string Duid
    {
        get
        {
            if (duid_.Value is { } id && !string.IsNullOrWhiteSpace(id)) return id;
            TWLogger.Log($"Duid: get is Null or empty. setting default to {FallbackDeviceId}");
            return FallbackDeviceId;
        }
        set => duid_.Value = value;
    }
    private static readonly CacheValue<string> duid_ = Text("tw:t:secure_unique_device_id");

    // Kinds of value.

    /// <param name="key">The beginning of the key, which ends in the player's id.</param>
    /// <param name="wasShared">Whether earlier versions kept one value for the device.</param>
    private static CacheKey PerPlayer(string key, bool wasShared = false) => new(key, static () => Pid, wasShared ? () => key : null);

    private static CacheValue<string> Text(CacheKey key, string otherwise = "", When when = When.Always) =>
        new(key, otherwise, when, Store.GetStringFromCache, Store.SaveStringToCache);

    private static CacheValue<string> Secret(CacheKey key, When when = When.Always) => new(key, "", when,
        static (key, otherwise) => Secrets.Decrypt(Store.GetStringFromCache(key, otherwise)) ?? otherwise,
        static (key, value) =>
        {
            // The key that decrypts the old text may come back, from a backup.
            if (Store.GetStringFromCache(key) is var stored && Secrets.Decrypt(stored) == null) Store.SaveStringToCache($"{key}.locked.{Pid}", stored);
            Store.SaveStringToCache(key, Secrets.Encrypt(value ?? ""));
        });

    private static CacheValue<bool> Flag(CacheKey key, bool otherwise = false, When when = When.Always) =>
        new(key, otherwise, when, Store.GetBoolFromCache, Store.SaveBoolToCache);

    private static CacheValue<int> Number(CacheKey key, int otherwise = 0, When when = When.Always) =>
        new(key, otherwise, when, Store.GetIntFromCache, Store.SaveIntToCache);

    /// <summary>A number that earlier versions have stored as text.</summary>
    private static CacheValue<int> NumberOnceText(CacheKey key) => new(key, 0, When.Always,
        static (key, otherwise) => Store.GetIntFromCache(key, (int)Store.GetLong(key, otherwise)), Store.SaveIntToCache);

    private static CacheValue<T> Choice<T>(CacheKey key, T otherwise = default, When when = When.Always) where T : struct, Enum => new(key, otherwise, when,
        static (key, otherwise) => (T)Enum.ToObject(typeof(T), Store.GetIntFromCache(key, Convert.ToInt32(otherwise, CultureInfo.InvariantCulture))),
        static (key, value) => Store.SaveIntToCache(key, Convert.ToInt32(value, CultureInfo.InvariantCulture)));

    private static CacheValue<float> Decimal(CacheKey key, float otherwise = 0, When when = When.Always) =>
        new(key, otherwise, when, Store.GetFloatFromCache, Store.SaveFloatToCache);

    private static CacheValue<long> Long(CacheKey key, long otherwise = 0, When when = When.Always) =>
        new(key, otherwise, when, Store.GetLong, Store.SaveLong);

    private const string ToTheSecond = "MM/dd/yyyy HH:mm:ss";

    private static CacheValue<DateTime> Moment(CacheKey key, DateTime otherwise = default, When when = When.Always) => new(key, otherwise, when,
        (key, otherwise) => Store.GetDate(key, otherwise, ToTheSecond),
        (key, value) => Store.SaveDate(key, value, ToTheSecond));

    /// <summary>A moment as the older values have it, without seconds.</summary>
    private static CacheValue<DateTime> Minute(CacheKey key) => new(key, default, When.Always, Store.GetDateTimeFromCache, Store.SaveDateTime);

    private static CacheValue<DateTime> BinaryDate(CacheKey key, DateTime otherwise = default) => new(key, otherwise, When.Always,
        static (key, otherwise) => long.TryParse(Store.GetStringFromCache(key), CultureInfo.InvariantCulture, out var binary)
            ? DateTime.FromBinary(binary).ToUniversalTime()
            : otherwise,
        static (key, value) => Store.SaveStringToCache(key, value.ToBinary().ToString(CultureInfo.InvariantCulture)));

    private static CacheValue<T?> Record<T>(CacheKey key) where T : class, new() => new(key, null, When.Always,
        static (key, otherwise) => Store.GetRecord<T>(key) ?? otherwise, static (key, value) => Store.SaveRecord(key, value));

    private static JSONNode Node(string key) => JSONNode.ParseOrNone(Store.GetStringFromCache(key));

    // Made by the first of them, whichever file it stands in.
    private static Dictionary<string, Action>? versions_;

    /// <summary>The version of a document that the server sends: forgotten when the document is lost, so that it comes again.</summary>
    private static CacheValue<T> Of<T>(string document, CacheValue<T> version)
    {
        WhenDocumentIsLost(document, version.Clear);
        return version;
    }

    internal static void WhenDocumentIsLost(string document, Action forgetVersion) => (versions_ ??= [])[document] = forgetVersion;

    internal static void ForgetConfigurationVersion(string document) => versions_?.GetValueOrDefault(document)?.Invoke();

    private static DateTime LocalNow => Clock.UtcNow.ToLocalTime();

    /// <summary>Forgets everything, as if the process had just started; for tests.</summary>
    internal static void Forget()
    {
        Inited = false;
        Store.Forget();
        Secrets.Forget();
        AdWatchRevenueCache.Forget();
    }
}
