using System.Globalization;

namespace Duzu;

/// <summary>What a login tells the server about this device.</summary>
public sealed partial class UserController
{
    private const string ConversionData = "afData";

    // Documents that nobody here reads yet: the server expects to hear that this device has none. Features that do say more, by a ServerDocument.
    private static readonly string[] unread_ =
    [
        "tolviQuestConfigVersion", "storeItemConfigVersion", "leaderboardConfigVersion",
        "storeTagConfigVersion", "offerRoundingLogicConfigVersion",
    ];
    private static readonly string[] unreadExtended_ =
        ["popular_assets", "recoverCoinConfigVersion", "freePowerup_version", "GemsDropConfigVersion"];
    private static readonly string[] unreadEvents_ =
        ["cashTreasureTrailVersion", "ecpm_payer_version"];

    private static void AddUnreadExtended(Dictionary<string, string> form)
    {
        foreach (var field in unreadExtended_) form[field] = "";
        foreach (var field in unreadEvents_) form[field] = ConstantsDuzu.NO_CONFIG_VER;
    }

    /// <summary>The language in which the server writes, as the last login told it; null when that has failed, or when a new login is needed.</summary>
    public static Languages? LanguageTold { get; private set; }

    /// <summary>Adds what every way to sign in tells. What only phones have is empty here; the server expects the fields.</summary>
    internal static void AddDevice(Dictionary<string, string> form)
    {
        var device = DeviceInfoController.Instance;
        form["client_version"] = DuzuCache.ClientVersion.ToString(CultureInfo.InvariantCulture);
        form["device_token"] = DuzuCache.PushToken;
        form["device_type"] = Utils.GetDeviceType().ToString(CultureInfo.InvariantCulture);
        form["imeiNumber"] = DuzuCache.Imei;
        form["sessionId"] = TW.StatsController.GetInstance()?.GetSessoinId() ?? "";
        form["lc"] = device.GetUserCountry();
        form["locale"] = ((int)(LanguageTold = DuzuCache.Language)).ToString(CultureInfo.InvariantCulture);
        form["serialNumber"] = device.GetSerialNo();
        form["uuid"] = device.GetUuid();
        form["device"] = Environment.OSVersion.Platform.ToString();
    }

    private static Dictionary<string, string> UserGetForm()
    {
        var device = DeviceInfoController.Instance;
        var form = new Dictionary<string, string>
        {
            ["client_time"] = Utils.GetEpochTime(Clock.UtcNow.ToLocalTime()).ToString(CultureInfo.InvariantCulture),
            ["dau_source"] = device.GetDauSource(),
            ["deviceResolution"] = $"{(int)Application.ScreenPixels.X} x {(int)Application.ScreenPixels.Y} @ {Application.RefreshRate:0}Hz",
            ["device_stats"] = device.GetDeviceStats(),
            ["user_playstore_email"] = DuzuCache.PrimaryId,
            ["fb_facebook_email"] = DuzuCache.SnAccountId,
            ["fb_invitable_last_fetched_at"] = DuzuCache.LastInviteFriendFetch,
            ["flyid"] = "",
            ["androidAPILevel"] = DuzuCache.GetAndroidAPILevel().ToString(CultureInfo.InvariantCulture),
            ["installOS"] = Utils.GetInstallOs(),
            ["net"] = device.GetNetworkType(),
            ["payment_currency"] = device.GetPaymentCurrency(),
            ["access_token"] = DuzuCache.AccessToken,
            ["pid"] = DuzuCache.Pid,
            // Accounts elsewhere sign in by the browser.
            ["snat"] = "", ["snid"] = $"{SNUID.GUEST}", ["snuid"] = "",
            ["luckySpinConfigVersion"] = "0",
            ["idfv"] = "",
            ["att_status"] = device.GetAttStatus(),
            ["ram_sz"] = Application.MemorySize.ToString(CultureInfo.InvariantCulture),
            ["ad_revenue_values"] = DuzuCache.AdWatchRevenueCache.Get().ToString(),
        };
        AddDevice(form);
        foreach (var field in unread_) form[field] = "";
        LoginSteps.Params.Run(form);
        AddConversionData(form);
        return form;
    }

    /// <summary>Adds how the player came to the game, until a login has told the server.</summary>
    private static void AddConversionData(Dictionary<string, string> form)
    {
        var data = JSONNode.ParseOrNone(DuzuCache.AttributionConversionData);
        if (ApplicationController.Instance.isFirstLaunch)
        {
            var campaign = data.IsObject ? data["campaign"].Text : Utils.MillisecondsNow().ToString(CultureInfo.InvariantCulture);
            TW.StatsController.OpenV2("af_conversion__" + campaign, 0);
        }
        if (!data.IsObject) return;
        TW.StatsController.OpenV2("af_init_us_rq_fl", 0);
        form[ConversionData] = data.ToString();
    }
}
