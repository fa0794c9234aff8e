/*
 * Holds the numeric limits, durations and volumes that features share, and a few wait objects for
 * routines. Units differ between neighbours: the float durations at the top are seconds, while the
 * constants ending in IN_MS are milliseconds.
 */
namespace Duzu;

public static partial class ConstantsDuzu
{
    // Seconds.
    public const float POWERUP_HELP_VISIBLE_TIME = 5;
    public const float GAME_SCENE_EVENT_POPUP_AUTO_CLOSE_DELAY = 10;
    public const float ToolTipDefaultDuration = 3;

    public const int MAX_VC_FLOATING_LOGIN_SESSION = 3;
    public const int MAX_PLAYER_COUNT = 3;
    public const int MAX_RENTAL_EXPIRY_PROMO_COUNT = 3;
    public const int MAX_TOKKARA_PASS_FRIEND_REWARD_CLAIM_ALLOWED = 10;
    public const int MAX_IN_APP_FRIEND_COUNT = 30;
    public const int CHEST_MIN_DICE_CONFIG_VERSION = 45;
    public const int CHEST_MIN_FRAME_CONFIG_VERSION = 37;
    public const int IO_EXCEPTION_STATUSCODE = 1;
    public const int FRAUD_RESPONSE_CODE = 420;
    /// <summary>
    /// 24 × 60 × 60 × 1000. As a long it keeps products in 64 bits: 30 days make 2592000000, which
    /// an int can't hold.
    /// </summary>
    public const long DAY_IN_MS = 86400000;
    public const long SEC_IN_MS = 1000;
    public const bool DEFAULT_REROLL_ENABLE_PREFERNCE = true;

    // Effects are turned down while players talk.
    public const float VC_ENABLED_SFX_VOLUME = .05f;
    public const float VC_DISABLED_SFX_VOLUME = -1;

    /// <summary>
    /// Made once and shared, so that routines needn't create a wait for each yield.
    /// </summary>
    public static readonly object kWaitForEndOfFrame = Wait.EndOfFrame;
    public static readonly object kWaitForOneSec = Wait.Seconds(1);
    public static readonly object kWaitForHalfSec = Wait.Seconds(.5f);
}
