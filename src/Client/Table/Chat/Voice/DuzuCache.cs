namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>What the player has paid the last table with: the next one is offered for the same.</summary>
    public static PurchaseType LastVoiceGamePurchaseType
    {
        get => (PurchaseType)lastVoiceGamePurchaseType_.Value;
        set => lastVoiceGamePurchaseType_.Value = (int)value;
    }
    private static readonly CacheValue<int> lastVoiceGamePurchaseType_ = Number(PerPlayer("tw:t:lastVoiceGamePurchaseType"));

    /// <summary>When the player was last told of a friend to talk to, in seconds since 1970.</summary>
    public static long VCRNotifierLastShown { get => voiceTip_.Value; set => voiceTip_.Value = value; }
    private static readonly CacheValue<long> voiceTip_ = Long(PerPlayer("tw:vcrNotifierLastShown", wasShared: true));

    /// <summary>The number of logins since the player may talk at tables.</summary>
    public static int LoginSessionCountPostVC { get => loginSessionCountPostVC_.Value; set => loginSessionCountPostVC_.Value = value; }
    private static readonly CacheValue<int> loginSessionCountPostVC_ = Number(PerPlayer("tw:t:vc_loginSessionCount", wasShared: true));

    /// <summary>Whether the player has opened a table to talk at.</summary>
    public static bool FirstPrivateVoiceChatRoomCreated
    {
        get => firstPrivateVoiceChatRoomCreated_.Value;
        set => firstPrivateVoiceChatRoomCreated_.Value = value;
    }
    private static readonly CacheValue<bool> firstPrivateVoiceChatRoomCreated_ = Flag(PerPlayer("tw:t:vc_firstPrivateRoomCreated", wasShared: true));

    /// <summary>The day on which the player was last in the voice rooms.</summary>
    public static string VoiceTokkaraRedDotTime { get => voiceTokkaraRedDotTime_.Value; set => voiceTokkaraRedDotTime_.Value = value; }
    private static readonly CacheValue<string> voiceTokkaraRedDotTime_ = Text(PerPlayer("tw:t:voiceTokkaraRedDotTime", wasShared: true));
}
