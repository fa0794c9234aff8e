namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The names of visited pages as earlier versions stored them: all in one text, with spaces between them.</summary>
    public static string CommunitiesVisited => communitiesVisited_.Value;
    private static readonly CacheValue<string> communitiesVisited_ = Text(PerPlayer("tw:t:c:"));

    /// <summary>When the player was first asked how they like the game; the other days are counted from it.</summary>
    public static DateTime RateUsFirstLaunch { get => rateUsFirstLaunch_.Value; set => rateUsFirstLaunch_.Value = value; }
    private static readonly CacheValue<DateTime> rateUsFirstLaunch_ = BinaryDate(PerPlayer("tw:t:user_rateus_firstTime", wasShared: true));

    /// <summary>Whether the player has just had a happy moment, after which they are invited to the pages where players meet.</summary>
    public static bool ShowCommunityPopup { get => showCommunityPopup_.Value; set => showCommunityPopup_.Value = value; }
    private static readonly CacheValue<bool> showCommunityPopup_ = Flag(PerPlayer("tw:t:communityPopupShow", wasShared: true), when: When.Changed);

    /// <summary>The day, since the first time, on which the player was last asked.</summary>
    public static int RateUsLastDay { get => rateUsLastDay_.Value; set => rateUsLastDay_.Value = value; }
    private static readonly CacheValue<int> rateUsLastDay_ = Number(PerPlayer("tw:t:user_rateus_lastDay", wasShared: true), -1);

    /// <summary>Whether the player has rated the game: from then on they can only write.</summary>
    public static bool RateUsClicked { get => rateUsClicked_.Value; set => rateUsClicked_.Value = value; }
    private static readonly CacheValue<bool> rateUsClicked_ = Flag(PerPlayer("tw:t:store_rate_clicked", wasShared: true));

    /// <summary>How many stars the player has chosen last.</summary>
    public static int UserRating { get => userRating_.Value; set => userRating_.Value = value; }
    private static readonly CacheValue<int> userRating_ = Number(PerPlayer("tw:t:UserRating", wasShared: true));

    /// <summary>
    /// How often the player was asked to tell others of the game. <see cref="InAppRateUsShownTime"/> is when they last were, in milliseconds.
    /// </summary>
    public static int InAppRateUsCount { get => inAppRateUsCount_.Value; set => inAppRateUsCount_.Value = value; }
    private static readonly CacheValue<int> inAppRateUsCount_ = Number(PerPlayer("tw:t:inAppRateUsCount", wasShared: true));
    public static string InAppRateUsShownTime { get => inAppRateUsShownTime_.Value; set => inAppRateUsShownTime_.Value = value; }
    private static readonly CacheValue<string> inAppRateUsShownTime_ = Text(PerPlayer("tw:t:InAppRateUsShownTime", wasShared: true), "0");

    /// <summary>When the invitation to the pages where players meet last showed by itself, in seconds.</summary>
    public static long CommunityPopupShownTime { get => communityPopupShownTime_.Value; set => communityPopupShownTime_.Value = (int)value; }
    private static readonly CacheValue<int> communityPopupShownTime_ =
        NumberOnceText(PerPlayer("tw:t:communityPopupShownTime", wasShared: true));

    /// <summary>Whether the player has opened the page where they can say that they like the game.</summary>
    public static bool LobbyFBLikePressed { get => lobbyFBLikePressed_.Value; set => lobbyFBLikePressed_.Value = value; }
    private static readonly CacheValue<bool> lobbyFBLikePressed_ = Flag(PerPlayer("tw:t:fblike_pressed", wasShared: true));

    /// <summary>Whether the player plays on the board that is chosen by lot among those of all players at a table, and is offered it afterwards.</summary>
    public static bool BoardShowOffFeatureToggleOn { get => boardShowOffFeatureToggleOn_.Value; set => boardShowOffFeatureToggleOn_.Value = value; }
    private static readonly CacheValue<bool> boardShowOffFeatureToggleOn_ = Flag(PerPlayer(CacheKeys.BOARD_SHOW_OFF_FEATURE_TOGGLE_ON), true);

    /// <summary>Whether the player reads and writes at tables. Ready-made lines and emojis are always there. Earlier versions had another key for it.</summary>
    public static bool ChatEnabled { get => chatEnabled_.Value; set => chatEnabled_.Value = value; }
    private static readonly CacheValue<bool> chatEnabled_ = Flag(PerPlayer("tw:t:user_configuration_chat", wasShared: true),
        Store.GetBoolFromCache("tw:t:user_chat", true), When.Changed);

    /// <summary>Whether the player gives gifts at tables.</summary>
    public static bool GiftEnabled { get => giftEnabled_.Value; set => giftEnabled_.Value = value; }
    private static readonly CacheValue<bool> giftEnabled_ = Flag(PerPlayer("tw:t:user_configuration_gift", wasShared: true), true, When.Changed);
}
