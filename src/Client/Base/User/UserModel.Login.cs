/*
 * Copies a login's answer into userData_, stats_ and the model's properties. SetUserGetData takes
 * a full answer and turns missing balances into zeros, so KeepUntold has to come after it, with
 * the same answer and the model from before, to put the earlier values back. GoOffline touches
 * only a few fields of a model that is already filled. The two methods for deleted accounts set
 * the state of the deletion and, where it can still be taken back, who the player is.
 */
namespace Duzu;

/// <summary>Takes over a login's answer. The model shares the answer's lists and maps.</summary>
public sealed partial class UserModel
{
    public void SetUserGetData(UserGetResponse data)
    {
        var user = data.user;
        userData_.name = user.sn_avatar_name;
        userData_.pid = user.pid;
        // Free and paid coins become one balance: 1000 and 200 give 1200. Without chips_free this
        // holds the paid ones alone, until KeepUntold replaces the sum.
        Coins = (user.chips_free ?? 0) + user.chips_paid;
        Cash = user.gems ?? 0;
        userData_.questAssetUsed = user.questAssetUsed;
        userData_.profileMeta = user.profileMeta;
        userData_.xp = user.xp ?? 0;
        userData_.jailingData = user.jailingData;
        userData_.snuid = user.snuid;
        userData_.snid = user.snid;
        userData_.code_verifier = user.code_verifier;
        userData_.sn_avatar_id = user.sn_avatar_id;
        userData_.country = user.country;
        userData_.countryCode = user.countryCode;
        userData_.inbox_virals = user.inbox_virals;
        userData_.chest_name = user.chest_name;
        userData_.promo_code = user.promo_code;
        userData_.lucky_code = user.lucky_code;
        userData_.games_played = user.games_played;
        // The map stays shared with the answer, so IncrementGamesPlayed counts in both.
        userData_.games_played_per_mode = user.games_played_per_mode;
        userData_.level = user.level;
        userData_.popupDataV2 = user.popupDataV2;
        userData_.popupData = user.popupData ?? new();
        userData_.ratingGivenStatus = user.ratingGivenStatus;
        userData_.totalPaidAmount = user.total_paid_amount;
        userData_.RuleUI = user.ruleUI;
        (userData_.chat_blocked, userData_.chat_blocked_till) = (data.chat_blocked, data.chat_blocked_till);
        userData_.locale = user.locale;
        // An answer without bets leaves the model's own, which are empty in a new model until
        // KeepUntold brings the earlier ones.
        if (user.duzuBets != null) BetConfigs = BetConfiguration.Of(user.duzuBets);
        userData_.isDeleted = data.isDeleted;
        userData_.deleteAccountStarted = user.deleteAccountStarted;
        userData_.daysSinceAccountCreated = user.daysSinceAccountCreated;
        userData_.lastLoginTimestamp = user.lastLoginTimestamp;
        userData_.daysToDeleteAccount = user.daysToDeleteAccount;
        userData_.maxBetThreshold = user.maxBetThreshold;
        userData_.maxNBetSelectPerDay = user.maxNBetSelectPerDay;
        userData_.loginCount = user.loginCount;
        stats_.totalEarning = user.totalEarnings;
        stats_.gamesWon = user.games_won;
        stats_.gamesPlayed = user.games_played;
        // Reads the counts per mode set above, so it must stay below that assignment.
        stats_.gamesPlayedParcheesi = GetGamesPlayedByRuleType(RuleType.PARCHEESI);
        stats_.pawnsCaptured = user.pawnsCaptured;
        stats_.GameWinsPerMode = user.gameWinsPerMode;
        accessToken = user.access_token;
        Receipt = user.rcpt;
        GlobalAddress = user.liveServerAddress;
        GlobalSslAddress = user.sslLiveServerAddress;
        // This country comes from the answer itself, the one in userData_ from its user part.
        // GenerateFakeUserResponse hands on this one.
        country_ = data.country;
        userData_.piggyWallet_ = user.piggy_wallet;
        userData_.piggyWalletConfig_ = user.piggy_wallet_config ?? [];
        userData_.showAds = user.showAds;
        FallbackGS = user.fallbackGS;
        downloadManagerLimit = user.downloadManagerLimit;
        userData_.MinBetMandateRakeConfig = user.minBetMandateRakeConfig;
        MaxPopUpPerLobbyVisit = user.maxPopUpLobby;
        IsPayer = user.isAPayer;
        UpdateLiveServers(user.gameServerMapping);
        userData_.reRollUnlockLevel = user.reRollUnlockLevel;
        (FirstGameData, FirstGameDataV2) = (user.FirstGameData, user.FirstGameDataV2);
        userData_.ftueGamesThreshold = user.ftueGamesThreshold;
        ReconnectionParams = user.reconnectionParams;
        LobbyButtonOrder = user.lobbyBtnOrder;
        LevelUpCoins = user.levelUpCoins;
    }

    /// <summary>Sets what a login without the server needs. All else stays as this device remembers it.</summary>
    public void GoOffline(UserGetResponseData user)
    {
        // The rules aren't stored on the device, so they are empty after a start from the stored
        // player and are filled here. Those that a login brought earlier in the same run stay.
        if (userData_.RuleUI.Count == 0) userData_.RuleUI = user.ruleUI;
        userData_.maxBetThreshold = user.maxBetThreshold;
        userData_.locale = user.locale;
        accessToken = user.access_token;
        // Drops the earlier receipt, as GetReceipt does before it asks; Take sets the next one
        // that an answer brings.
        Receipt = "";
    }

    /// <summary>Keeps the earlier values of what a login's answer leaves out, such as the balances.</summary>
    public void KeepUntold(UserGetResponseData user, UserModel before)
    {
        // Null means that the answer said nothing, while 0 is a real balance: with chips_free at 0
        // and 200 paid coins the player has 200, whatever they had before.
        if (user.chips_free == null) Coins = before.Coins;
        if (user.gems == null) Cash = before.Cash;
        if (user.xp == null) Xp = before.Xp;
        if (user.duzuBets == null) BetConfigs = before.BetConfigs;
        if (Name.Length == 0) SetName(before.Name);
        // SetUserGetData doesn't set friends, so without this line a new model would lose them at
        // each login.
        userData_.friends = before.MyFriends;
        // The lobby may have been there before the answer.
        IsFirstLoginOfTheDay = before.IsFirstLoginOfTheDay;
        // A game may be running, too: when its connection breaks, these addresses lead back to it.
        (CurrentLiveServerAddress, CurrentLiveServerAddresses, LastServerConnectedIndex) =
            (before.CurrentLiveServerAddress, before.CurrentLiveServerAddresses, before.LastServerConnectedIndex);
    }

    /// <summary>
    /// All but the deletion's state stays as it was, the player's id and token included.
    /// </summary>
    public void SetUserGetDataForDeletedUser(UserGetResponse data)
    {
        userData_.deleteAccountStarted = data.user.deleteAccountStarted;
        userData_.daysToDeleteAccount = data.user.daysToDeleteAccount;
        userData_.isDeleted = data.isDeleted;
    }

    /// <summary>Sets as much of an account as the screen needs on which its deletion can be taken back.</summary>
    public void SetUserGetDataForDeleteInitiatedUser(UserGetResponse data)
    {
        // The id and token set below are what getRequestParams sends, so requests can be made for
        // this account once the model is the current one. Balances, bets and servers aren't
        // touched.
        SetUserGetDataForDeletedUser(data);
        userData_.name = data.user.sn_avatar_name;
        userData_.pid = data.user.pid;
        userData_.snuid = data.user.snuid;
        userData_.snid = data.user.snid;
        accessToken = data.user.access_token;
        Receipt = data.user.rcpt;
    }
}
