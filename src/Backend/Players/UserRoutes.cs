/*
 * Answers the HTTP calls by which a guest account is made, logged in, shown, changed and given up.
 * A new guest and a returning one both end in Login, which either deletes an account whose time is
 * up or builds the full user object. The other handlers work on call.Player and send back small
 * objects, often with a fresh receipt. Nothing is held here between calls: lasting data goes
 * through PlayerStore, and planned deletion and last login lie in the player's State under the
 * keys below.
 */
using System.Text.RegularExpressions;
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Statistics;
using Engine;

namespace Duzu.Backend.Players;

/// <summary>Who the player is and what they own.</summary>
public static partial class UserRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.Post("/user/new_v2", NewGuest);
        // The token goes back to the client as it came, since the store keeps only its hash and
        // couldn't supply it.
        routes.Post("/user/{pid}/get_v2", call => Login(call, call.Player, call["access_token"], false));
        // Signing in with an account of another provider: there is none here, so it makes a guest.
        routes.Post("/user/rget_v2", NewGuest);
        routes.Post("/receipt/get", Receipt);
        routes.Post("/user/getUserExtendedInfo", call => Extended(call.Player));
        routes.Post("/user/grantDailyBonus", DailyBonus);
        routes.Post("/user/changePlayerProfile", ChangeProfile);
        // Asking again starts the 25 days anew, because the stored time is overwritten.
        routes.Post("/user/deleteAccount", call => PlanDeletion(call, Now + DeletionTime));
        routes.Post("/user/revokeDeleteAccount", call => PlanDeletion(call, 0));
        routes.Post("/user/fbLoginFlowSetup", _ => One("enabled", false));
        // These paths get an empty object whatever is sent, and nothing is stored.
        foreach (var path in new[] { "refreshRewardsConfig", "setRatingGiven", "feedbackSent", "captureDeviceToken", "tryResultShare" })
            routes.Post("/user/" + path, _ => JSONNode.Object());
    }

    private static JSONNode One(string key, JSONNode value)
    {
        var node = JSONNode.Object();
        node[key] = value;
        return node;
    }

    /// <summary>What a feature keeps for the player; an empty object before there is anything.</summary>
    private static JSONNode Kept(Player player, string key) => player.State[key] is { IsObject: true } kept ? kept : JSONNode.Object();

    /// <summary>
    /// Milliseconds, and long for a reason: 25 days are 2,160,000,000, more than an int holds.
    /// </summary>
    private const long Day = 86_400_000, DeletionTime = 25 * Day;
    /// <summary>
    /// Keys in the player's State. Mind the units: deletionAt is in milliseconds, lastLogin in
    /// seconds.
    /// </summary>
    private const string Deletion = "deletionAt", LastLogin = "lastLogin";

    private static long Now => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>For some weeks the player can change their mind; 0 keeps the account.</summary>
    private static JSONNode PlanDeletion(ApiCall call, long at)
    {
        call.Service<PlayerStore>().ChangeState(call.Player.Pid, state => state[Deletion] = at);
        return JSONNode.Object();
    }

    private static JSONNode NewGuest(ApiCall call)
    {
        // Without a match Groups[1].Value is empty and not null, so the guest is stored with an
        // empty country, which the NOT NULL column accepts.
        var (player, token) = call.Service<PlayerStore>().Create(Region().Match(call["device_stats"]).Groups[1].Value, call.Int("locale"));
        return Login(call, player, token, true);
    }

    /// <summary>The region in the locale that a device reports, such as "en-IN". One that knows none says "en_NA".</summary>
    [GeneratedRegex(@"locale\|(?!en_NA\b)\w+[-_]([A-Z]{2})\b")]
    private static partial Regex Region();

    /// <summary>
    /// Works on the player as read before this login. The writes below go to the database and leave
    /// that record as it was, so values that they change must be adjusted by hand or read from the
    /// record on purpose.
    /// </summary>
    private static JSONNode Login(ApiCall call, Player player, string token, bool isNew)
    {
        // A missing key reads as 0, like a revoked plan. A planned account goes at the first login
        // after its time, and the client then gets isDeleted instead of a user.
        var deletion = player.State[Deletion].Long;
        if (deletion > 0 && deletion <= Now)
        {
            call.Service<PlayerStore>().Delete(player.Pid);
            call.Service<StatisticsStore>().Forget(player.Pid);
            return One("isDeleted", true);
        }
        // Clients follow the language of this answer: it must be the one they have chosen.
        var locale = call.Int("locale") > 0 ? call.Int("locale") : player.Locale;
        call.Service<PlayerStore>().CountLogin(player.Pid, locale);
        var tables = call.Service<Tables>();
        // The template from the tables is copied, so that one player's values don't end up in the
        // next one's answer.
        var user = tables.Login.Copy();
        user["pid"] = player.Pid;
        user["isNew"] = isNew;
        user["deleteAccountStarted"] = deletion > 0;
        // Rounds up to whole days: one millisecond left gives 1, and 24 hours and a bit give 2.
        // With no plan it tells the full term, 25.
        user["daysToDeleteAccount"] = ((deletion > 0 ? deletion - Now : DeletionTime) + Day - 1) / Day;
        user["access_token"] = token;
        user["rcpt"] = call.Service<Receipts>().Issue(player.Pid);
        user["snid"] = 0;
        user["snuid"] = "";
        user["sn_avatar_name"] = player.Name;
        user["sn_avatar_id"] = player.Avatar;
        user["chips_free"] = player.Coins;
        user["chips_paid"] = 0;
        user["gems"] = player.Cash;
        user["xp"] = player.Xp;
        user["locale"] = locale;
        user["country"] = user["countryCode"] = player.Country;
        // CountLogin has already raised the number in the database, but this record is older,
        // hence the 1.
        user["loginCount"] = player.LoginCount + 1;
        user["games_played"] = player.GamesPlayed;
        user["games_won"] = player.GamesWon;
        user["games_played_per_mode"] = GameRecord.PlayedByRule(player);
        user["gamesWonPerMode"] = GameRecord.WonByType(player);
        user["totalEarnings"] = player.Earnings;
        user["pawnsCaptured"] = player.Captures;
        user["days_since_account_create"] = (Now - player.CreatedAt) / Day;
        // Still the login before this one, as the record was read earlier; 0 when there was none.
        // The next line stores the present time for the next login.
        user["last_login_at"] = player.State[LastLogin].Long;
        call.Service<PlayerStore>().ChangeState(player.Pid, state => state[LastLogin] = Now / 1000);
        user["created_at"] = DateTimeOffset.FromUnixTimeMilliseconds(player.CreatedAt).ToString("O");
        user["currentServerTime"] = Now;
        user["profileMeta"] = GameRecord.Profile(player);
        user["liveServerAddress"] = user["sslLiveServerAddress"] = call.GameAddress;
        user["gameServerMapping"] = JSONNode.Array();
        user["duzuBets"] = One("newBets", tables.Bets);
        user["experiments"] = tables.Experiments;
        user["tolvi_config_versions"] = ContentRoutes.Versions(call.Service<BackendOptions>());
        user["questInventory"] = Kept(player, "questInventory");
        user["questAssetUsed"] = Kept(player, "questAssetUsed");

        var answer = JSONNode.Object();
        answer["user"] = user;
        answer["country"] = player.Country;
        answer["chat_enabled"] = true;
        // The key is present only when there is an unfinished room to go back to.
        if (RoomRoutes.Unfinished(call, player) is { } room) answer["oldRoomInfo"] = room;
        return answer;
    }

    /// <summary>
    /// A short form of the login answer that counts no login. Coins and cash have other names here:
    /// rcptChips and gemsCount, where Login says chips_free and gems.
    /// </summary>
    private static JSONNode Receipt(ApiCall call)
    {
        var (tables, player) = (call.Service<Tables>(), call.Player);
        var receipt = JSONNode.Object();
        receipt["rcpt"] = call.Service<Receipts>().Issue(player.Pid);
        receipt["rcptChips"] = player.Coins;
        receipt["gemsCount"] = player.Cash;
        receipt["xp"] = player.Xp;
        receipt["sn_avatar_id"] = player.Avatar;
        receipt["profileMeta"] = GameRecord.Profile(player);
        receipt["liveServerAddress"] = call.GameAddress;
        receipt["gameServerMapping"] = JSONNode.Array();
        receipt["duzuBets"] = One("newBets", tables.Bets);
        receipt["questInventory"] = Kept(player, "questInventory");
        return receipt;
    }

    private static JSONNode Extended(Player player)
    {
        var answer = One("boosters", JSONNode.Object());
        answer["pdbGrantEligible"] = PlayerStore.HasDailyGrant(player);
        return answer;
    }

    /// <summary>
    /// Tells the amount whether or not it was paid; only daily_bonus_granted says if the purse has
    /// changed.
    /// </summary>
    private static JSONNode DailyBonus(ApiCall call)
    {
        var coins = call.Service<Tables>().DailyBonus["coins"].Long;
        var bonus = JSONNode.Object();
        // The store checks the day, marks it and pays in one database change, so a second call on
        // the same day gives false and no coins.
        bonus["daily_bonus_granted"] = call.Service<PlayerStore>().GrantDaily(call.Player.Pid, coins);
        bonus["bMeta"] = One("coins", coins);
        // Seconds until the next UTC midnight, where the store's day number changes too. At 18:00
        // UTC that is 21,600. Both must count days alike, or clients would ask too early.
        bonus["time_remaining_in_next_collect"] = (Day - Now % Day) / 1000;
        var answer = One("pdbMeta", bonus);
        answer["rcpt"] = call.Service<Receipts>().Issue(call.Player.Pid);
        return answer;
    }

    private const int LongestName = 20;

    /// <summary>
    /// Checks the form alone: "IN" and "IND" pass, "in" and "I" don't.
    /// </summary>
    [GeneratedRegex("^[A-Z]{2,3}$")]
    private static partial Regex Country();

    /// <summary>What the others at a table see of the player.</summary>
    private static JSONNode ChangeProfile(ApiCall call)
    {
        var player = call.Player;
        // Control characters go before the trim, so that blanks hidden behind one are trimmed as
        // well. The length is measured on what is left, and a name of nothing but blanks is
        // refused.
        var name = string.Concat(call["snAvatarName"].Where(c => !char.IsControl(c))).Trim();
        if (name.Length is 0 or > LongestName) throw new ApiException(ReturnCode.BadParams, $"A name has 1 to {LongestName} characters");
        // Zero or less keeps the present avatar. A country of the wrong form is likewise passed
        // over in silence, while a bad name refuses the whole request before anything is written.
        var avatar = call.Int("snAvatarId") is > 0 and var chosen ? chosen : player.Avatar;
        var country = Country().IsMatch(call["country"]) ? call["country"] : player.Country;
        // The statement sets all three columns, so what stays the same has to be passed along with
        // its present value.
        call.Service<PlayerStore>().SetProfile(player.Pid, name, avatar, country);
        var answer = JSONNode.Object();
        answer["name"] = name;
        answer["country"] = country;
        answer["rcpt"] = call.Service<Receipts>().Issue(player.Pid);
        answer["snAvatarSnuid"] = "";
        return answer;
    }
}
