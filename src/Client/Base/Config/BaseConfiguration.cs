namespace Duzu;

/// <summary>Addresses, times and limits that the whole client goes by. A value that a newer file leaves out is the one that stands here.</summary>
public sealed class BaseConfiguration
{
    private const long DefaultMaxWssError = 5;

    // Unless a configuration says otherwise, one server does everything.
    public string StateServerAddress = ConstantsDuzu.serverAddress, StateServerAddressFallback = ConstantsDuzu.serverAddress,
        PaymentServerAddress = ConstantsDuzu.serverAddress,
        StatsServerAddress = ConstantsDuzu.serverAddress, SecureStatsServerAddress = ConstantsDuzu.serverAddress;
    public uint version;
    public string IosAppStoreLink = "", GoogleAppStoreLink = "";
    public string CloudfrontBaseAddress = ConstantsDuzu.RemoteBaseAddress, VoiceRoomCloudfrontBaseAddress = ConstantsDuzu.serverAddress,
        FacebookGamePageUrl = "";
    /// <summary>The key for links whose target is encrypted; the same in every copy of the game.</summary>
    public string LinkKey = "paper-lanterns-over-4-dice";
    public List<DailyBonusLocalNotification> DailyBonusLocalNotif = [];
    public PromotionConfig PromotionConfig = new();
    public uint MaxPaymentRetry;
    public bool DisableSocket443;
    /// <summary>Milliseconds for which port 443 isn't tried again.</summary>
    public long Socket443DisableDuration;
    /// <summary>Seconds in the background after which the session begins anew.</summary>
    public long AppReloadDuration = 1800;
    /// <summary>Seconds after which the list of friends is fetched again.</summary>
    public long FriendFetchExpiry = 86400;
    public long LobbyAdsMaxBoot, fbConnectedExtraChips, MaxWssError;

    public long GetMaxWssError() => MaxWssError < 1 ? DefaultMaxWssError : MaxWssError;
    public bool IsSocket443Disabled() => DisableSocket443 && DuzuCache.IsSocketOver443Disabled;
    public DateTime GetSocketDisabledTime() => DuzuCache.SocketOver443DisabledTime;
    /// <summary>Whether port 443 is disabled, and not for too long yet.</summary>
    public bool IsSocket443DisabledValid() =>
        IsSocket443Disabled() && (Clock.UtcNow.ToLocalTime() - GetSocketDisabledTime()).TotalMilliseconds < Socket443DisableDuration;
}

public sealed class DailyBonusLocalNotification
{
    public string Title = "", Action = "";
}

public sealed class PromoDataKeyValue
{
    public PromotionType Type;
    public long Value;
}

/// <summary>How often a player is rewarded for each promotion.</summary>
public sealed class PromotionConfig
{
    public List<PromoDataKeyValue> LimitsArr =
    [
        new() { Type = PromotionType.FB, Value = 1 }, new() { Type = PromotionType.RateMe, Value = 1 },
        new() { Type = PromotionType.WhatsApp, Value = 1 }, new() { Type = PromotionType.WhatsAppAsFriend, Value = 5 },
    ];
    public bool grantCoins;
}
