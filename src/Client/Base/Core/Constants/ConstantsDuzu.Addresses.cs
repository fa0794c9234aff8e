namespace Duzu;

/// <summary>Values that many features share, one file a subject.</summary>
public static partial class ConstantsDuzu
{
    /// <summary>"dev" switches on debug panels and test services.</summary>
    public static readonly string DEVELOPMENT_MODE = Environment.GetEnvironmentVariable("DUZU_MODE") is { Length: > 0 } mode ? mode : "prod";
    public const string PlatformPath = "Android";
    /// <summary>The version of a configuration that was never loaded.</summary>
    public const string NO_CONFIG_VER = "-99999";

    /// <summary>The back end's address. DUZU_SERVER names another than this machine's own.</summary>
    public static readonly string serverAddress = Environment.GetEnvironmentVariable("DUZU_SERVER") is { Length: > 0 } server
        ? server.TrimEnd('/')
        : "http://127.0.0.1:5190";
    /// <summary>The domain of servers that developers call by their names.</summary>
    public static readonly string DevelopmentDomain = Environment.GetEnvironmentVariable("DUZU_DEV_DOMAIN") is { Length: > 0 } domain
        ? domain
        : "tokkara.example";
    /// <summary>The key with which purchases are signed, for servers that want that. It comes from DUZU_PURCHASE_KEY, and isn't built in.</summary>
    public static readonly string purchaseKey = Environment.GetEnvironmentVariable("DUZU_PURCHASE_KEY") ?? "";
    public static readonly string RemoteBaseAddress = serverAddress + "/content";
    public static readonly string DevCdnBaseAddress = RemoteBaseAddress;
    public static readonly string AlternateRemoteBaseAddress = RemoteBaseAddress;
    public static string AssetBundleBaseUrl { get; internal set; } = RemoteBaseAddress + "/assets/bundles/";
    public static readonly string AlternateAssetBundleBaseUrl = AlternateRemoteBaseAddress + "/assets/bundles/";

    public const string TOKKARA_LINK = "https://tokkara.example/";
    public const string TermsURL = TOKKARA_LINK + "terms";
    public const string PrivacyPolicyURL = TOKKARA_LINK + "privacy";
    /// <summary>The page that newer versions come from.</summary>
    public const string StorePageURL = TOKKARA_LINK + "download";
    public const string SupportEmailAddress = "support@tokkara.example";
    /// <summary>The address to which players write who were barred for breaking the rules.</summary>
    public const string EnforcementEmailAddress = "fairplay@tokkara.example";
}
