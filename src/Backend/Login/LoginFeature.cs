/*
 * Answers the requests with which a client signs in, refreshes its balances or asks for extended
 * data. Each answer begins as a copy of shared content or as an empty object, gets the player's
 * own values and then goes through the other features, which write their parts into the same node.
 * NewGuest creates and signs in a player and then takes the same path through Login as everybody
 * else.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Login;

/// <summary>Who the player is and what they own; the other features add what is theirs.</summary>
public sealed class LoginFeature(PlayerStore players, Receipts receipts, Features features, Database database, ContentFiles content) : Feature
{
    private const long Day = 86_400_000;

    private readonly Content<JSONNode> everybody_ = content.Open<JSONNode>("login");
    private readonly Content<JSONNode> everybodyLater_ = content.Open<JSONNode>("extended");
    private readonly Content<Dictionary<string, int>>[] experiments_ = content.OpenAll<Dictionary<string, int>>(".experiments");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        // Their answers hold the player's token: they are never kept, and read as often as somebody asks.
        routes.Read("/user/new_v2", NewGuest);
        // Login changes data but is also meant to answer when that isn't possible, so it asks
        // CanWrite before it counts the visit.
        routes.Read("/user/{pid}/get_v2", call => database.ChangeOrRead(() => Login(call, call["access_token"], false)));
        routes.Read("/receipt/get", Receipt);
        routes.Read("/user/getUserExtendedInfo", Extended);
    }

    private static JSONNode One(string key, JSONNode value)
    {
        var node = JSONNode.Object();
        node[key] = value;
        return node;
    }

    private JSONNode NewGuest(ApiCall call) => database.Change(() =>
    {
        var (player, token) = players.Create(call.Region, call.Int("locale"));
        // Must come before Login, which takes its player from the call.
        call.SignIn(player.Pid);
        return Login(call, token, true);
    });

    private JSONNode Login(ApiCall call, string token, bool isNew)
    {
        var player = call.Player;
        // 0 means that no deletion is planned. An account whose time has come is deleted by its
        // own next login, and the answer then holds nothing but isDeleted.
        if (player.DeletionAt > 0 && player.DeletionAt <= Now)
        {
            // Features are told while the player still exists, so that they can look up what
            // belongs to the account.
            features.Tell(feature => feature.OnAccountDeleted(player.Pid));
            players.Delete(player.Pid);
            return One("isDeleted", true);
        }
        // Clients follow the language of this answer: it must be the one they have chosen.
        var locale = call.Int("locale") > 0 ? call.Int("locale") : player.Locale;
        // The content is shared by all logins; without the copy, one player's values would end up
        // in the answers of others.
        var user = everybody_.Always.Copy();
        user["pid"] = player.Pid;
        user["isNew"] = isNew;
        user["access_token"] = token;
        user["rcpt"] = receipts.Issue(player.Pid);
        user["snid"] = 0;
        user["snuid"] = "";
        user["sn_avatar_name"] = player.Name;
        user["locale"] = locale;
        user["country"] = user["countryCode"] = player.Country;
        // Includes this login, which is only counted further down; last_login_at is likewise the
        // one before this.
        user["loginCount"] = player.LoginCount + 1;
        // Whole days of 24 hours, rounded down: 36 hours are 129,600,000 / 86,400,000 = 1.
        user["days_since_account_create"] = (Now - player.CreatedAt) / Day;
        user["last_login_at"] = player.LastLogin;
        user["created_at"] = player.CreatedAt / 1000;
        user["currentServerTime"] = Now;
        user["experiments"] = Experiments();
        features.Tell(feature => feature.OnLogin(call, user));
        // Features may have given or taken something.
        player = call.Player;
        user["chips_free"] = player.Coins;
        user["chips_paid"] = 0;
        user["gems"] = player.Cash;
        user["xp"] = player.Xp;
        user["sn_avatar_id"] = player.Avatar;
        // Comes after OnLogin, so features that look at the player there still find the count and
        // time of the previous login.
        if (database.CanWrite) players.CountLogin(player.Pid, locale);

        var answer = One("user", user);
        answer["country"] = player.Country;
        answer["chat_enabled"] = true;
        features.Tell(feature => feature.OnLoginAnswer(call, answer));
        return answer;
    }

    private JSONNode Experiments()
    {
        // All files are merged into one object; when two name the same experiment, the one read
        // later wins. A file without content adds nothing.
        var all = JSONNode.Object();
        foreach (var experiments in experiments_)
            foreach (var (name, variant) in experiments.Now ?? []) all[name] = variant;
        return all;
    }

    private JSONNode Receipt(ApiCall call)
    {
        var (player, receipt) = (call.Player, JSONNode.Object());
        receipt["rcpt"] = receipts.Issue(player.Pid);
        receipt["rcptChips"] = player.Coins;
        receipt["gemsCount"] = player.Cash;
        receipt["xp"] = player.Xp;
        receipt["sn_avatar_id"] = player.Avatar;
        features.Tell(feature => feature.OnReceipt(call, receipt));
        return receipt;
    }

    private JSONNode Extended(ApiCall call)
    {
        // Copied for the same reason as in Login: features write into the answer.
        var (_, answer) = (call.Pid, everybodyLater_.Always.Copy());
        features.Tell(feature => feature.OnExtendedLogin(call, answer));
        return answer;
    }
}
