/*
 * Gives int ids to the popups under Popups/Lobby. Those lying directly in that folder come first,
 * then groups that share a subfolder, such as Album or Leagues. Most calls give Add only the path;
 * where a second text follows, it is a name that differs from the last segment of the path. The
 * ids are worked out at run time, so they can be compared or used as keys, but C# doesn't accept
 * them as case labels, attribute arguments or default parameter values.
 */
namespace Duzu;

public partial class PopupController
{
    public static partial class POPUPS
    {
        /// <summary>
        /// The path says LoginBonus where the field says daily bonus, so a search for one won't
        /// find the other. Such an id is what IsBlocked takes: with a server entry of min 0 and max
        /// 4 whose listed name hashes to this id, a user with 4 games is blocked and one with 5 is
        /// not, as both ends count.
        /// </summary>
        public static readonly int DAILY_BONUS_POPUP = Add("Popups/Lobby/LoginBonus");
        public static readonly int DAILY_BONUS_INFO_POPUP = Add("Popups/Lobby/progressiveInfoPopup");
        /// <summary>
        /// The last segment starts with a small letter, as do a few others in this list, for
        /// example progressiveInfoPopup and onlineGameStartPopUpV4. Copy the case from the path and
        /// don't derive it from the field's name.
        /// </summary>
        public static readonly int DAILY_BONUS_PROGRESSIVE_POPUP = Add("Popups/Lobby/dailyProgressiveBonusNew");
        public static readonly int DAILY_BONUS_PROGRESSIVE_REWARD_POPUP = Add("Popups/Lobby/dailyProgressiveReward");
        public static readonly int LUCKY_CHEST_POPUP = Add("Popups/Lobby/LuckyChestPopup");
        public static readonly int LUCKY_CHEST_HELP = Add("Popups/Lobby/LuckyChestRulesPopup");
        public static readonly int LUCKY_CHEST_FRIEND = Add("Popups/Lobby/SendKeysPopup");
        public static readonly int LUCKY_CHEST_FBLOGIN = Add("Popups/Lobby/LuckyChestGuestPopup");
        /// <summary>
        /// The second text differs from the end of the path in one letter's case, Up against up.
        /// FRIENDS_POPUP_NEW below passes a path alone, so the extra name belongs to this entry and
        /// not to the friends popups as a group.
        /// </summary>
        public static readonly int FRIENDS_POPUP = Add("Popups/Lobby/FriendsPopUp", "FriendsPopup");
        public static readonly int FRIENDS_POPUP_NEW = Add("Popups/Lobby/FriendsPopUpNewVariant");
        public static readonly int PRIVATE_CODE_ENTRY = Add("Popups/Lobby/privateTableEnterCodePopup");
        public static readonly int ONLINE_GAME_POPUPV4 = Add("Popups/Lobby/onlineGameStartPopUpV4");
        /// <summary>
        /// This is a separate id from ONLINE_GAME_POPUPV4 above, and the paths differ in more than
        /// the number: onlineGameStartPopUpV4 against OnlineGameStartNewPopUp. Code that handles
        /// the online start popup in general has to test for both.
        /// </summary>
        public static readonly int ONLINE_GAME_NEW_POPUP = Add("Popups/Lobby/OnlineGameStartNewPopUp");
        public static readonly int SETTING_POPUP = Add("Popups/Lobby/SettingsPopup");
        /// <summary>
        /// The last segment is just Exit, without Popup. No rule builds a path from a field's name,
        /// so a new entry needs its path written out in full.
        /// </summary>
        public static readonly int EXIT_CONFIRMATION = Add("Popups/Lobby/Exit");
        public static readonly int REROLL_LOBBY_POPUP = Add("Popups/Lobby/ReRollPopup");
        public static readonly int QUEST_POPUP = Add("Popups/Lobby/QuestPopup");
        public static readonly int QUEST_PASS_CONGRATS_POPUP = Add("Popups/Lobby/QuestPassCongratsPopup");
        public static readonly int QUEST_NOTIF_TOASTER = Add("Popups/Lobby/QuestProgressNotification");
        public static readonly int QUEST_SKIP_POPUP = Add("Popups/Lobby/QuestSkipTask");
        public static readonly int QUEST_RULES_POPUP = Add("Popups/Lobby/QuestRulesPopUp");
        public static readonly int RULES_INFO_POPUP = Add("Popups/Lobby/RulesInfoPopup");
        /// <summary>
        /// The ids with and without V2 exist side by side. A check against RULES_INFO_POPUP says
        /// nothing about this one, so code meant for either has to compare with both.
        /// </summary>
        public static readonly int RULES_INFO_POPUPV2 = Add("Popups/Lobby/RulesInfoPopupV2");
        public static readonly int LOCAL_GAME_STARTV2 = Add("Popups/Lobby/localGameStartPopUpV2");
        public static readonly int PLAYER_PROFILE_POPUP = Add("Popups/Lobby/PlayerProfilePopup");
        public static readonly int GET_CONNECTED_POPUP = Add("Popups/Lobby/GetConnectedPopup");
        /// <summary>
        /// Referal has a single r in the field and in the path. REFERRAL_CLAIM_POPUP further down
        /// has two in the field but one in its path, and REFERRAL_SEARCH_POPUP has two in both, so
        /// a text search needs both spellings.
        /// </summary>
        public static readonly int REFERAL_POPUP = Add("Popups/Lobby/ReferalPopup");
        public static readonly int ADS_SUMMARY_POPUP = Add("Popups/Lobby/AdsSummaryPopup");
        public static readonly int EDIT_POPUP = Add("Popups/Lobby/EditProfilePopup");
        public static readonly int COUNTRY_SELECT_POPUP = Add("Popups/Lobby/CountryPopup");
        public static readonly int LANGUAGE_SELECT_MENU = Add("Popups/Lobby/LanguageSelectPopup");
        public static readonly int INVENTORY_POPUP_V2 = Add("Popups/Lobby/InventoryPopupV2");
        /// <summary>
        /// Here the path ends in Popup and the added name in PopUp, the reverse of FRIENDS_POPUP.
        /// The second text therefore can't be worked out from the path by always changing the case
        /// the same way.
        /// </summary>
        public static readonly int ASSET_PREVIEW_POPUP = Add("Popups/Lobby/AssetPreviewPopup", "AssetPreviewPopUp");
        public static readonly int RATE_US_POPUP = Add("Popups/Lobby/RateUsPopup");
        /// <summary>
        /// The older wording is in the path too, RateUsOld, which lacks the Popup that
        /// RATE_US_POPUP has at its end. The two ids stay independent of each other.
        /// </summary>
        public static readonly int RATE_US_POPUP_OLD = Add("Popups/Lobby/RateUsOld");
        public static readonly int FEEDBACK_POPUP = Add("Popups/Lobby/FeedbackPopup");
        public static readonly int CONGRATULATION_POPUP = Add("Popups/Lobby/CongratulationsPopUp");
        /// <summary>
        /// The path reads BuyPopup_New, so the store is found under Buy and not under Store. The
        /// reward and preview entries below do use Store in their paths.
        /// </summary>
        public static readonly int STORE_POPUP_NEW = Add("Popups/Lobby/BuyPopup_New");
        public static readonly int NEW_STORE_REWARD_POPUP = Add("Popups/Lobby/StoreRewardPopup");
        public static readonly int STORE_ASSET_PREVIEW_POPUP = Add("Popups/Lobby/StoreAssetPreviewPopup");
        /// <summary>
        /// A C# identifier can't begin with a digit, though a path segment can, so 2v2 opens the
        /// path here but stands at the end of the field's name. In the next field the added V2 is
        /// the version, giving 2V2V2.
        /// </summary>
        public static readonly int RULES_POPUP_2V2 = Add("Popups/Lobby/2v2RulesPopup");
        public static readonly int RULES_POPUP_2V2V2 = Add("Popups/Lobby/2v2RulesPopupV2");
        public static readonly int FRAGMENT_STORE_RULES_POPUP = Add("Popups/Lobby/FragmentOnStoreRules");
        public static readonly int NO_ADS_INFO_POPUP = Add("Popups/Lobby/NoAdsInfoPopup");
        /// <summary>
        /// The path is the one of EVENT_PASS_RULES_POPUP further down with Store added. That field
        /// says rules where its path says info, so compare the paths when choosing between the two.
        /// </summary>
        public static readonly int EVENT_PASS_INFO_POPUP_STORE = Add("Popups/Lobby/EventPassInfoPopupStore");
        public static readonly int PLAYER_PROFILE_POPUP_NEW = Add("Popups/Lobby/PlayerProfilePopupNew");
        public static readonly int ACHIEVEMENT_NOTIF_TOASTER = Add("Popups/Lobby/achievementProgressNotification");
        public static readonly int IOS_ATT_CONSENT_POPUP = Add("Popups/Lobby/iOSATTConsentPopup");
        public static readonly int LEVELUP_POPUP = Add("Popups/Lobby/LevelUpPopup");
        /// <summary>
        /// The path lies directly under Lobby and says NewPiggyBankPopup. PIGGY_BANK_POPUP and its
        /// V2 lie in the PiggyBank folder and have ids of their own, so code that treats the piggy
        /// bank as one popup must list them all, along with the Middle East entry below.
        /// </summary>
        public static readonly int PIGGY_RESET_BREAK_POPUP = Add("Popups/Lobby/NewPiggyBankPopup");
        public static readonly int PIGGY_RESET_BREAK_POPUP_MIDDLE_EAST = Add("Popups/Lobby/NewPiggyBankPopupMiddleEast");
        /// <summary>
        /// The name given to Add starts with a capital V, the path with a small one. The path has
        /// to keep its small letter even if the name is used elsewhere.
        /// </summary>
        public static readonly int VOICE_STORE_POPUP = Add("Popups/Lobby/voicePackStorePopup", "VoicePackStorePopup");
        public static readonly int BOARD_REWARD_POPUP = Add("Popups/Lobby/BoardRewardPopup");
        public static readonly int BOARD_PREVIEW_POPUP = Add("Popups/Lobby/BoardPreviewPopup");
        public static readonly int LUCKY_SPINNER_POPUP = Add("Popups/Lobby/LuckySpinnerPopup");
        public static readonly int MINI_GAME_POPUP = Add("Popups/Lobby/MiniGamesPopup");
        public static readonly int WATCH_ADS_POPUP = Add("Popups/Lobby/WatchAdsPopup");
        public static readonly int COMMUNITY_POPUP = Add("Popups/Lobby/CommunityPopup");
        public static readonly int CROSS_PROMO_POPUP = Add("Popups/Lobby/CrossPromoPopupNew");
        public static readonly int CROSS_PROMO_REWARD_POPUP = Add("Popups/Lobby/CrossPromoRewardPopup");
        public static readonly int WATCH_ADS_POPUP_NEW = Add("Popups/Lobby/WatchAdsPopupNew");
        /// <summary>
        /// The path ends in _v2 but the field's name doesn't show it. BOOSTER_CONGRATS_POPUP below
        /// does the same, while BOOSTER_QUICK_ACCESS_POPUP between them has a path without a
        /// version, so the suffix can't be assumed for the boosters as a group.
        /// </summary>
        public static readonly int BOOSTER_PREVIEW_POPUP = Add("Popups/Lobby/BoosterPreviewPopUp_v2");
        public static readonly int BOOSTER_QUICK_ACCESS_POPUP = Add("Popups/Lobby/BoosterQuickAccessPopUp");
        public static readonly int BOOSTER_CONGRATS_POPUP = Add("Popups/Lobby/BoosterCongratsPopup_v2");
        public static readonly int QUEST_EARLY_UNLOCK_SKIP_POPUP = Add("Popups/Lobby/QuestEarlyUnlockSkip");
        public static readonly int USER_REWARD_POPUP = Add("Popups/Lobby/UserRewardPopUp");
        public static readonly int RENT_ITEM_CONGO_POPUP = Add("Popups/Lobby/RentItemCongoPopup");
        public static readonly int RENT_ITEM_PROMO_POPUP = Add("Popups/Lobby/RentItemPromoPopup");
        public static readonly int RENT_INFO_POPUP = Add("Popups/Lobby/RentInfoPopup");
        public static readonly int CHEST_QUEUE_CONGRATS_POPUP = Add("Popups/Lobby/ChestQueueCongratsPopUp");
        public static readonly int REFRESH_FRIENDLIST_POPUP = Add("Popups/Lobby/RefreshFriendListPopup");
        public static readonly int ELP_SURFACING_POPUP = Add("Popups/Lobby/ELPSurfacingPopup");
        public static readonly int BRIGHT_SDK_INFO_POPUP = Add("Popups/Lobby/BrightSDKInfo");
        public static readonly int BUNDLE_POPUP = Add("Popups/Lobby/BundlePopup");
        public static readonly int OFFER_POPUP = Add("Popups/Lobby/OfferPopup");
        public static readonly int OFFER_POPUP_ANIMATED = Add("Popups/Lobby/OfferPopupAnimated");
        public static readonly int GOLDPASS_VALUE_POPUP = Add("Popups/Lobby/GoldPassValuePopup");
        public static readonly int DIAMONDPASS_VALUE_POPUP = Add("Popups/Lobby/DiamondPassValuePopup");
        public static readonly int GOLDPASS_FRIEND_REWARD_POPUP = Add("Popups/Lobby/GoldPassFriendRewardPopup");
        public static readonly int DIAMONDPASS_FRIEND_REWARD_POPUP = Add("Popups/Lobby/DiamondPassFriendRewardPopup");
        public static readonly int GOLDPASS_NEW_SEASON_POPUP = Add("Popups/Lobby/GoldPassNewSeasonPopup");
        public static readonly int DIAMONDPASS_NEW_SEASON_POPUP = Add("Popups/Lobby/DiamondPassNewSeasonPopup");
        public static readonly int REWARD_HUB_POPUP = Add("Popups/Lobby/RewardHubPopup");
        public static readonly int VOICE_ROOM_GUEST_POPUP = Add("Popups/Lobby/VoiceRoomGuestPopup");
        /// <summary>
        /// The last segment matches the class ProgressNotification, whose Initialize sets the texts
        /// and runs the bar. The quest and achievement toasters above have longer paths and
        /// separate ids, so a test for this id doesn't cover them.
        /// </summary>
        public static readonly int PROGRESS_NOTIF_TOASTER = Add("Popups/Lobby/ProgressNotification");
        public static readonly int SINGLE_REWARD_POPUP = Add("Popups/Lobby/SingleRewardPopup");
        public static readonly int BUNDLE_DOVOREDOZ_POPUP = Add("Popups/Lobby/BundleDovoredozPopup");
        public static readonly int LEGENDARY_PROMO_POPUP = Add("Popups/Lobby/LegendaryPromoPopup");
        /// <summary>
        /// Differs from BUNDLE_DOVOREDOZ_POPUP by the _v2 at the end of the path, with a small v,
        /// while the field writes V2. Path and field follow different habits of case throughout the
        /// list.
        /// </summary>
        public static readonly int BUNDLE_DOVOREDOZ_POPUP_V2 = Add("Popups/Lobby/BundleDovoredozPopup_v2");
        public static readonly int LADDER_SALES_POPUP = Add("Popups/Lobby/LadderSalesPopup");
        public static readonly int QUEST_PASS_PROMO = Add("Popups/Lobby/QuestEventPassPromoPopup");
        public static readonly int EVENT_PASS_RULES_POPUP = Add("Popups/Lobby/EventPassInfoPopup");
        public static readonly int ADS_MILESTONE_POPUP = Add("Popups/Lobby/AdsMilestonePopup");
        public static readonly int CE_LEADERBOARD_INFO_POPUP = Add("Popups/Lobby/CollectibleLeaderboardInfoPopUp");
        public static readonly int EVENT_HUB_POPUP = Add("Popups/Lobby/EventHubPopup");
        public static readonly int EVENT_HUB_FTUE = Add("Popups/Lobby/EventHubFtue");
        /// <summary>
        /// As with the friends popup, the second text changes only PopUp to Popup. The two texts
        /// look alike at a glance, so the argument is easily taken for a needless repeat, but
        /// dropping it changes what Add is given.
        /// </summary>
        public static readonly int GUEST_NAME_CHANGE_POPUP = Add("Popups/Lobby/GuestNameChangePopUp", "GuestNameChangePopup");
        public static readonly int GET_MORE_FRIENDS_POPUP = Add("Popups/Lobby/GetMoreFriendsPopup");
        public static readonly int VANTOR_END_RESULT_POPUP = Add("Popups/Lobby/VantorEndResultPopup");
        public static readonly int POWER_PLAY_PROMO_POPUP = Add("Popups/Lobby/PowerPlayPromoPopup");
        public static readonly int INBOX_POPUP = Add("Popups/Lobby/InboxPopup");
        public static readonly int INBOX_INFO = Add("Popups/Lobby/InboxInfoPopup");
        public static readonly int CASH_TREASURE_TRAIL_INFO_POPUP = Add("Popups/Lobby/CashTreasureTrailInfoPopup");
        public static readonly int OFFER_PACK_BUNDLE_POPUP = Add("Popups/Lobby/OfferPackBundlePopup");
        public static readonly int CUSTOM_BUNDLES_POPUP = Add("Popups/Lobby/CustomBundles");
        public static readonly int FREE_COIN_GRANT_POPUP = Add("Popups/Lobby/NewPlayerFreeCoinGrant");
        /// <summary>
        /// This path stays directly under Lobby, although most league popups are grouped in the
        /// Leagues folder further down. Anyone working through the league popups by folder has to
        /// add this one by hand.
        /// </summary>
        public static readonly int LEAGUES_RANKING_FTUE_POPUP = Add("Popups/Lobby/LeaguesFTUE");
        public static readonly int NEWPLAYER_IAP_POPUP = Add("Popups/Lobby/NewPlayerIapPopup");
        public static readonly int MULTIROLL_PROMO_POPUP = Add("Popups/Lobby/MultiRollPromo");
        public static readonly int FREE_POWERUP_POPUP = Add("Popups/Lobby/FreePowerupPopup");
        public static readonly int POWERUP_INTRO_POPUP = Add("Popups/Lobby/PowerupIntroPopup");
        public static readonly int JOINING_TABLE_POPUP = Add("Popups/Lobby/JoiningTablePopup");
        public static readonly int META_OFFERS_POPUP = Add("Popups/Lobby/MetaOfferBundlePopup");

        public static readonly int ALBUM_POPUP = Add("Popups/Lobby/Album/AlbumPopup");
        public static readonly int ALBUM_SET_POPUP = Add("Popups/Lobby/Album/AlbumSetPopup");
        public static readonly int ALBUM_COMPLETION_POPUP = Add("Popups/Lobby/Album/AlbumCompletionPopup");
        public static readonly int ALBUM_INFO_POPUP = Add("Popups/Lobby/Album/AlbumInfoPopup");
        public static readonly int ALBUM_PROMO_POPUP = Add("Popups/Lobby/Album/AlbumPromoPopup");
        /// <summary>
        /// The last segment is StickerPreview, without the Album or Popup that the neighbours
        /// carry. Only the folder ties it to the album.
        /// </summary>
        public static readonly int ALBUM_STICKER_PREVIEW_POPUP = Add("Popups/Lobby/Album/StickerPreview");
        public static readonly int ALBUM_COOLDOWN_POPUP = Add("Popups/Lobby/Album/AlbumCooldownPopup");
        public static readonly int ALBUM_PACK_REWARDS_POPUP = Add("Popups/Lobby/Album/AlbumPackRewardsPopup");

        public static readonly int CHEST_POPUP = Add("Popups/Lobby/ChestAndCollections/ChestPopup");
        public static readonly int CHEST_REWARD_POPUP = Add("Popups/Lobby/ChestAndCollections/ChestAndCollectionRewardsPopup");
        public static readonly int CHEST_RULES_POPUP = Add("Popups/Lobby/ChestAndCollections/ChestRulesPopup");
        /// <summary>
        /// The added name drops the final Popup of the path: ChestAlbumDropInfoPopup becomes
        /// ChestAlbumDropInfo. So the second text may differ by a whole word and not just by case.
        /// </summary>
        public static readonly int CHEST_ALBUM_DROP_INFO_POPUP = Add("Popups/Lobby/ChestAndCollections/ChestAlbumDropInfoPopup", "ChestAlbumDropInfo");

        public static readonly int CHEST_STORE_RULES_POPUP = Add("Popups/Lobby/ChestOnStore/ChestStoreRules");
        /// <summary>
        /// The field is named as generic, yet its path lies in the ChestOnStore folder. Moving or
        /// renaming that folder therefore touches this popup as well as the chest rules.
        /// </summary>
        public static readonly int GENERIC_FEATURE_RELEASE_POPUP = Add("Popups/Lobby/ChestOnStore/FeatureReleasePopup");

        public static readonly int CO_OP_EVENT_POPUP = Add("Popups/Lobby/CoOpEvents/CoOpEventPopup");
        public static readonly int CO_OP_INVITE_TEAMMATES_POPUP = Add("Popups/Lobby/CoOpEvents/InviteTeammatePopup");
        public static readonly int CO_OP_INFO_POPUP = Add("Popups/Lobby/CoOpEvents/CoOpInfoPopup");
        public static readonly int CO_OP_INTRO_POPUP = Add("Popups/Lobby/CoOpEvents/CoOpEventIntroPopup");
        public static readonly int CO_OP_EVENT_INSUFFICIENT_CURRENCY_POPUP = Add("Popups/Lobby/CoOpEvents/CoOpEventInsufficientCurrencyPopup");

        public static readonly int COLLECTION_EVENT_POPUP = Add("Popups/Lobby/CollectionEvents/TKCollectionEventPopup");

        public static readonly int DAILY_CHALLENGE_POPUP = Add("Popups/Lobby/Dailychallenges/DailyChallengePopup");
        public static readonly int DAILY_CHALLENGE_POPUP_MINI = Add("Popups/Lobby/Dailychallenges/DailyChallengePopupMini");
        public static readonly int DAILY_CHALLENGE_RULES_POPUP = Add("Popups/Lobby/Dailychallenges/DCRulesPopup");
        public static readonly int DAILY_CHALLENGE_GENERIC_POPUP = Add("Popups/Lobby/Dailychallenges/DCGenericPopUp");

        public static readonly int DICE_JACKPOT_POPUP = Add("Popups/Lobby/DiceJackpot/DiceJackpotPopup");
        public static readonly int DICE_JACKPOT_RULES_POPUP = Add("Popups/Lobby/DiceJackpot/DiceJackpotRulesInfoPopup");

        /// <summary>
        /// The numbers disagree on purpose of the call: the path ends in Variant3, but the name
        /// handed to Add is FriendsPopupV2, which the field follows. Look for this popup under both
        /// texts.
        /// </summary>
        public static readonly int FRIENDS_POPUP_V2 = Add("Popups/Lobby/FbFriendsMigration/FriendsPopupVariant3", "FriendsPopupV2");
        public static readonly int MANAGE_FRIENDS_POPUP = Add("Popups/Lobby/FbFriendsMigration/ManageFriendPopup", "ManageFriendsPopup");
        public static readonly int FRIENDS_ACTIONS_POPUP = Add("Popups/Lobby/FbFriendsMigration/FriendsActionsPopup");
        /// <summary>
        /// Path and name share only Sync and Popup: FBSyncRewardPopup against FriendsSyncPopup.
        /// MANAGE_FRIENDS_POPUP above differs by a single s, so read both arguments closely before
        /// copying either line.
        /// </summary>
        public static readonly int FRIENDS_SYNC_POPUP = Add("Popups/Lobby/FbFriendsMigration/FBSyncRewardPopup", "FriendsSyncPopup");
        public static readonly int REFERRAL_CLAIM_POPUP = Add("Popups/Lobby/FbFriendsMigration/ReferalClaimPopup");
        public static readonly int FRIENDS_LIMIT_REACH_POPUP = Add("Popups/Lobby/FbFriendsMigration/FriendsLimitReachPopup");
        public static readonly int REFERRAL_SEARCH_POPUP = Add("Popups/Lobby/FbFriendsMigration/ReferralSearchPopup");
        public static readonly int SEND_FRIEND_REQUEST_POPUP = Add("Popups/Lobby/FbFriendsMigration/SendFriendRequestPopup");

        public static readonly int GEMS_DROP_SUBSCRIPTION_POPUP = Add("Popups/Lobby/GemsDropSubscription/GemsDropSubscriptionPopup");
        public static readonly int GEMS_DROP_SUBSCRIPTION_INFO_POPUP = Add("Popups/Lobby/GemsDropSubscription/GemsDropSubscriptionInfoPopup");
        public static readonly int GEMS_DROP_FTUE_POPUP = Add("Popups/Lobby/GemsDropSubscription/GemsDropFtuePopup");
        public static readonly int GEMS_DROP_SUBSCRIPTION_POPUP_V2 = Add("Popups/Lobby/GemsDropSubscription/GemsDropSubscriptionPopupV2");

        /// <summary>
        /// The field says pot bank and Middle East, the path Zuzared and Arabic. This is the only
        /// entry of its folder here, and the piggy bank's own Middle East popups have other paths
        /// and ids.
        /// </summary>
        public static readonly int POT_BANK_POPUP_MIDDLE_EAST = Add("Popups/Lobby/Zuzared/PotBankPopupArabic");

        public static readonly int LEAGUES_RULES_POPUP = Add("Popups/Lobby/Leagues/LeaguesInfoPopup");
        public static readonly int LEAGUES_RANKING_LOCKED_POPUP = Add("Popups/Lobby/Leagues/LeaguesLockedPopup");
        public static readonly int LEAGUES_UNLOCKED_POPUP = Add("Popups/Lobby/Leagues/LeaguesUnlockedPopup");
        public static readonly int LEAGUES_RESULT_POPUP = Add("Popups/Lobby/Leagues/LeaguesResultsPopup");
        public static readonly int LEAGUES_COUNTRY_RESULT_POPUP = Add("Popups/Lobby/Leagues/LeaguesCountryPopup");
        public static readonly int LEAGUES_FRIENDS_RESULT_POPUP = Add("Popups/Lobby/Leagues/LeaguesFriendsPopup");
        public static readonly int LEAGUES_POPUP = Add("Popups/Lobby/Leagues/LeaguesMainPopup");
        /// <summary>
        /// LeaguesNewMainPopup is an id next to LEAGUES_POPUP, not a replacement for it, so code
        /// that asks whether the main league popup is meant has to consider both.
        /// </summary>
        public static readonly int LEAGUES_NEW_POPUP = Add("Popups/Lobby/Leagues/LeaguesNewMainPopup");
        /// <summary>
        /// Apart from the first letter, the last segment is all in small letters, unlike
        /// LeaderboardRankChange on the next line. Tidying its case would change the text that goes
        /// to Add.
        /// </summary>
        public static readonly int LEADERBOARD_RULES_POPUP = Add("Popups/Lobby/Leagues/Leaderboardinfopopup");
        public static readonly int LEADERBOARD_RANK_CHANGE = Add("Popups/Lobby/Leagues/LeaderboardRankChange");
        public static readonly int LEAGUES_RANKING_POINTS_RULES_POPUP = Add("Popups/Lobby/Leagues/LeaguesRPInfoPopup");
        public static readonly int LEAGUE_NEW_TIERS_POPUP = Add("Popups/Lobby/Leagues/LeagueNewTiersPromo");

        public static readonly int LOGIN_ACCOUNT_LINK_POPUP = Add("Popups/Lobby/LoginAccount/ALLinkProgressPopup");
        public static readonly int LOGIN_ACCOUNT_LINK_PROMO_POPUP = Add("Popups/Lobby/LoginAccount/ALLinkProgressPromoPopup");
        public static readonly int LOGIN_ACCOUNT_CONFLICT_POPUP = Add("Popups/Lobby/LoginAccount/ALLinkProgressConflictPopup");
        public static readonly int FACEBOOK_RECONNECT_POPUP = Add("Popups/Lobby/LoginAccount/FacebookReconnectPopup");

        public static readonly int LUCKY_CHARM_PROMO_POPUP = Add("Popups/Lobby/LuckyCharm/LuckyCharmPromoPopup");

        public static readonly int MINI_EVENT_PROMO_POPUP = Add("Popups/Lobby/MiniEvents/MiniEventPromoPopup");
        /// <summary>
        /// The file segment has Minievent with a small e, while the folder and the promo entry
        /// above write MiniEvent.
        /// </summary>
        public static readonly int MINI_EVENT_TASK_POPUP = Add("Popups/Lobby/MiniEvents/MinieventPopup");

        public static readonly int PIGGY_BANK_POPUP = Add("Popups/Lobby/PiggyBank/PiggyBankPopup");
        public static readonly int PIGGY_BANK_POPUP_V2 = Add("Popups/Lobby/PiggyBank/PiggyBankPopupV2");
        public static readonly int PIGGY_BANK_RULES_POPUP = Add("Popups/Lobby/PiggyBank/PiggyBankRulesInfoPopup");
        public static readonly int PIGGY_BANK_RULES_POPUP_MIDDLE_EAST = Add("Popups/Lobby/PiggyBank/PiggyBankRulesInfoPopupMiddleEast");

        /// <summary>
        /// The field says promo but the path says Intro. RACE_EVENT_PROMO_POPUP in the next group
        /// has Promo in both, so the wording of one group is no guide to another.
        /// </summary>
        public static readonly int PUZZLE_PROMO_POPUP = Add("Popups/Lobby/Puzzle/PuzzleIntroPopup");
        public static readonly int PUZZLE_POPUP = Add("Popups/Lobby/Puzzle/PuzzlePopup");
        public static readonly int PUZZLE_COMPLETED_POPUP = Add("Popups/Lobby/Puzzle/PuzzleCompletedPopup");
        public static readonly int PUZZLE_INFO_POPUP = Add("Popups/Lobby/Puzzle/PuzzleInfoPopup");

        public static readonly int RACE_EVENT_POPUP = Add("Popups/Lobby/RaceEvent/RaceEventPopup");
        public static readonly int RACE_EVENT_PROMO_POPUP = Add("Popups/Lobby/RaceEvent/RaceEventPromoPopup");
        public static readonly int RACE_EVENT_INFO_POPUP = Add("Popups/Lobby/RaceEvent/RaceEventInfoPopup");

        public static readonly int GRANT_ITEM_POPUP = Add("Popups/Lobby/SnapPort/GrantItemsPopup");
        public static readonly int SNAP_PORT_DETAILS_POPUP = Add("Popups/Lobby/SnapPort/SnapPortDetailsPopup");

        public static readonly int DIAMOND_PASS_POPUP = Add("Popups/Lobby/tokkarapass/DiamondPassPopup");
        public static readonly int TOKKARA_PASS_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassPopup");
        public static readonly int TOKKARA_PASS_INFO_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassInfoPopup");
        public static readonly int DIAMOND_PASS_INFO_POPUP = Add("Popups/Lobby/tokkarapass/DiamondPassInfoPopup");
        public static readonly int TOKKARA_PASS_PURCHASE_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassPurchasePopup");
        public static readonly int DIAMOND_PASS_PURCHASE_POPUP = Add("Popups/Lobby/tokkarapass/DiamondPassPurchasePopup");
        /// <summary>
        /// Three ids start from this one path. This call gives the path alone; the next two add a
        /// name of their own.
        /// </summary>
        public static readonly int TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassUncollectedRewardPopup");
        /// <summary>
        /// Without its second text this call would be identical to the one above, and Add would
        /// have nothing to tell the two apart. The name is what lets one path stand for a different
        /// popup.
        /// </summary>
        public static readonly int COLLECTABLE_UNCOLLECTED_REWARD_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassUncollectedRewardPopup", "CollectionUncollectedRewardPopup");
        /// <summary>
        /// The same path a third time, again set apart by its name. A change to the path has to be
        /// made in all three lines if they are to go on sharing it.
        /// </summary>
        public static readonly int GLOBAL_LEADERBOARD_REWARD_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassUncollectedRewardPopup", "GlobalLeaderboardRewardPopup");
        public static readonly int TOKKARA_PASS_SKIP_TIER_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassSkipTierPopup");

        public static readonly int STREAK_EVENT_GS = Add("Popups/Lobby/streak/StreakEventGSPopup");
        /// <summary>
        /// The streak folder holds two entries whose paths differ by the GS in the one above. They
        /// are separate ids, so pick by the path and not by the shared beginning.
        /// </summary>
        public static readonly int STREAK_EVENT_POPUP = Add("Popups/Lobby/streak/StreakEventPopup");
    }
}
