namespace Duzu;

public static partial class DuzuCache
{
    private const int MostFeePopups = 3;

    /// <summary>Whether the player has still to see that the pig is full.</summary>
    public static bool EnableLobbyPiggyRedDot { get => enableLobbyPiggyRedDot_.Value; set => enableLobbyPiggyRedDot_.Value = value; }
    private static readonly CacheValue<bool> enableLobbyPiggyRedDot_ = Flag(PerPlayer("tw:t:piggy_reddot", wasShared: true), true, When.Changed);
    /// <summary>Whether prizes feed the pig.</summary>
    public static bool PiggyEnabled { get => piggyEnabled_.Value; set => piggyEnabled_.Value = value; }
    private static readonly CacheValue<bool> piggyEnabled_ = Flag("tw:t:user_configuration_piggy", true, When.Changed);
    /// <summary>
    /// Whether the offer on the pig's last day has shown itself. For a full pig there is <see cref="PiggyResetPopupShownWithin24HrOfMaxingOut"/>.
    /// </summary>
    public static bool PiggyResetPopupShown { get => piggyResetPopupShown_.Value; set => piggyResetPopupShown_.Value = value; }
    private static readonly CacheValue<bool> piggyResetPopupShown_ = Flag(PerPlayer("tw:t:piggyResetPopupShown", wasShared: true), false, When.Changed);
    public static bool PiggyResetPopupShownWithin24HrOfMaxingOut
    {
        get => piggyResetPopupShownWithin24HrOfMaxingOut_.Value;
        set => piggyResetPopupShownWithin24HrOfMaxingOut_.Value = value;
    }
    private static readonly CacheValue<bool> piggyResetPopupShownWithin24HrOfMaxingOut_ = Flag(
        PerPlayer("tw:t:piggyResetPopupShownWithin24HrOfMaxingOut", wasShared: true), false, When.Changed);
    /// <summary>
    /// Whether the player may be told now that high bets put more into the pig: at most three times, a day apart. Setting any value counts a showing.
    /// </summary>
    public static bool CanShowMandatoryRakePopUp
    {
        get
        {
            var count = feePopupCount_.Value;
            return count == 0 || count < MostFeePopups && Utils.SecondsNow() - feePopupTime_.Value >= TIME_IN_SECONDS.DAY;
        }
        set
        {
            feePopupTime_.Value = Utils.SecondsNow();
            feePopupCount_.Value++;
        }
    }
    private static readonly CacheValue<long> feePopupTime_ = Long(PerPlayer("tw:t:lastMandatoryRakeShownTime", wasShared: true));
    private static readonly CacheValue<int> feePopupCount_ = Number(PerPlayer("tw:t:lastMandatoryRakeShownCount", wasShared: true));
}
