namespace Duzu;

/// <summary>Small things that the lobby remembers.</summary>
public static partial class DuzuCache
{
    /// <summary>Time text of the voice-room red dot.</summary>
    public static string VoiceTokkaraRedDotTime { get => voiceTokkaraRedDotTime_.Value; set => voiceTokkaraRedDotTime_.Value = value; }
    private static readonly CacheValue<string> voiceTokkaraRedDotTime_ = Text("tw:t:voiceTokkaraRedDotTime");

    /// <summary>Time the voice-room notifier was last shown (-1 never).</summary>
    public static long VCRNotifierLastShown { get => vCRNotifierLastShown_.Value; set => vCRNotifierLastShown_.Value = value; }
    private static readonly CacheValue<long> vCRNotifierLastShown_ = Long("tw:vcrNotifierLastShown", -1);

    /// <summary>Login sessions counted since voice chat was introduced.</summary>
    public static int LoginSessionCountPostVC { get => loginSessionCountPostVC_.Value; set => loginSessionCountPostVC_.Value = value; }
    private static readonly CacheValue<int> loginSessionCountPostVC_ = Number("tw:t:vc_loginSessionCount");

    /// <summary>The first private voice-chat room was created.</summary>
    public static bool FirstPrivateVoiceChatRoomCreated { get => firstPrivateVoiceChatRoomCreated_.Value; set => firstPrivateVoiceChatRoomCreated_.Value = value; }
    private static readonly CacheValue<bool> firstPrivateVoiceChatRoomCreated_ = Flag("tw:t:vc_firstPrivateRoomCreated");

    /// <summary>Time the early-life-payer packs popup was last shown (-1 never).</summary>
    public static long ELPPopUpLastShown { get => eLPPopUpLastShown_.Value; set => eLPPopUpLastShown_.Value = value; }
    private static readonly CacheValue<long> eLPPopUpLastShown_ = Long("tw:elPPopUpLastShown", -1);

    /// <summary>Time of the early-life-payer packs notification (-1 none).</summary>
    public static long ELPNotifTime { get => eLPNotifTime_.Value; set => eLPNotifTime_.Value = value; }
    private static readonly CacheValue<long> eLPNotifTime_ = Long("tw:elPNotifTime", -1);

    /// <summary>Last bet chosen in the dice jackpot ("500" default).</summary>
    public static string DiceJackpotCacheBet { get => diceJackpotCacheBet_.Value; set => diceJackpotCacheBet_.Value = value; }
    private static readonly CacheValue<string> diceJackpotCacheBet_ = Text("tw:t:dicejackpotcachebet", "500", When.Changed);

    /// <summary>The dice jackpot's first cash win happened.</summary>
    public static bool IsJackpotFirstTimeCash { get => isJackpotFirstTimeCash_.Value; set => isJackpotFirstTimeCash_.Value = value; }
    private static readonly CacheValue<bool> isJackpotFirstTimeCash_ = Flag("tw:t:jackpot_first_time_cash", when: When.Changed);

    /// <summary>Number of times the lucky card was seen.</summary>
    public static int LuckyCardSeenCount { get => luckyCardSeenCount_.Value; set => luckyCardSeenCount_.Value = value; }
    private static readonly CacheValue<int> luckyCardSeenCount_ = Number("tw:t:lucky_card_seen_count", when: When.Changed);

    /// <summary>Date text of the last power-play day ("false" none).</summary>
    public static string GamePowerplayDate { get => gamePowerplayDate_.Value; set => gamePowerplayDate_.Value = value; }
    private static readonly CacheValue<string> gamePowerplayDate_ = Text(PerPlayer("tw:t:powerplay_date_"), "false");

    /// <summary>Details of rented items about to expire.</summary>
    public static string RentItemExpiryDetails { get => rentItemExpiryDetails_.Value; set => rentItemExpiryDetails_.Value = value; }
    private static readonly CacheValue<string> rentItemExpiryDetails_ = Text("duzu:rent_item_expiry_details", when: When.Changed);

    /// <summary>Times the rental expiry promotion was shown.</summary>
    public static int RentalExpiryPromoCount { get => rentalExpiryPromoCount_.Value; set => rentalExpiryPromoCount_.Value = value; }
    private static readonly CacheValue<int> rentalExpiryPromoCount_ = Number(PerPlayer("tw:t:rentalExpiryPromoCount"), when: When.Changed);

    /// <summary>Time of the last chest-waiting notification.</summary>
    public static DateTime LastChestWaitingNotification { get => lastChestWaitingNotification_.Value; set => lastChestWaitingNotification_.Value = value; }
    private static readonly CacheValue<DateTime> lastChestWaitingNotification_ = Minute("tw:t:last_chest_waiting_notification_time", when: When.Changed);

    /// <summary>Last lapser push notification the player opened.</summary>
    public static string LastLapserPnInteracted { get => lastLapserPnInteracted_.Value; set => lastLapserPnInteracted_.Value = value; }
    private static readonly CacheValue<string> lastLapserPnInteracted_ = Text("tw:t:lapserPnInteracted");

    /// <summary>Times the gems-drop popup was shown.</summary>
    public static int GemsDropPopupLifeTimeShowCount { get => gemsDropPopupLifeTimeShowCount_.Value; set => gemsDropPopupLifeTimeShowCount_.Value = value; }
    private static readonly CacheValue<int> gemsDropPopupLifeTimeShowCount_ = Number("tw:t:GemsDropPopupLifeTimeShowCount");

    /// <summary>Type of the sale button last shown in the lobby.</summary>
    public static string LobbySaleButtonType { get => lobbySaleButtonType_.Value; set => lobbySaleButtonType_.Value = value; }
    private static readonly CacheValue<string> lobbySaleButtonType_ = Text(PerPlayer(CacheKeys.LAST_LOBBY_SALE_TYPE));

    /// <summary>Popular assets list.</summary>
    public static string PopularAssets { get => popularAssets_.Value; set => popularAssets_.Value = value; }
    private static readonly CacheValue<string> popularAssets_ = Text("tw:t:popularAssets");
}
