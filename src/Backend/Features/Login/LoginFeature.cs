/*
 * Answers what a client asks for when it starts: login, receipt, extended info and refreshed
 * rewards. Each handler makes a node, puts in what it knows itself, then passes the node to the
 * features, which add their parts through the matching hook. NewGuest and the get_v2 route share
 * Login, which takes the player from the call, so a new player must be signed in before it runs.
 */
namespace Duzu.Backend.Login;

/// <summary>Who the player is and what they own; the other features add what is theirs.</summary>
public sealed class LoginFeature(PlayerStore players, Receipts receipts, Features features, Database database, ContentFiles content) : Feature
{
    private readonly Content<JSONNode> everybody_ = content.Open<JSONNode>("login");
    private readonly Content<JSONNode> everybodyLater_ = content.Open<JSONNode>("extended");
    private readonly Content<Dictionary<string, int>>[] experiments_ = content.OpenAll<Dictionary<string, int>>(".experiments");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        // Their answers hold the player's token: they are never kept, and read as often as somebody asks.
        routes.ReadAndChange("/user/new_v2", NewGuest);
        // This may run without write access, so Login asks CanWrite before it saves the language
        // or counts the login.
        routes.ReadOrChange("/user/{pid}/get_v2", call => database.ChangeOrRead(() => Login(call, call["access_token"], false)));
        routes.ReadOrChange("/receipt/get", Receipt);
        routes.ReadOrChange("/user/getUserExtendedInfo", Extended);
        routes.Read("/user/refreshRewardsConfig", Refreshed);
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
        call.SignIn(player.Pid);
        return Login(call, token, true);
    });

    private JSONNode Login(ApiCall call, string token, bool isNew)
    {
        var player = call.Player;
        // A DeletionAt of 0 means that no deletion is due. Features hear of a due one before the
        // player is deleted, while they can still look the player up.
        if (player.DeletionAt > 0 && player.DeletionAt <= Now)
        {
            features.Tell(feature => feature.OnAccountDeleted(player.Pid));
            players.Delete(player.Pid);
            return One("isDeleted", true);
        }
        // Clients follow the language of this answer: it must be the one they have chosen.
        var locale = call.Int("locale") > 0 ? call.Int("locale") : player.Locale;
        // The features below write in the player's language.
        if (locale != player.Locale && database.CanWrite) database.Change(() => players.SetLanguage(player.Pid, locale));
        // loginCount includes this login, though the store counts it only below: 4 stored gives 5
        // here. Days are whole ones, so an account 47 hours old has 1.
        var user = Records.ToNode(new UserGetResponseData
        {
            pid = player.Pid, isNew = isNew, access_token = token, rcpt = receipts.Issue(player.Pid), sn_avatar_name = player.Name, locale = locale,
            country = player.Country, countryCode = player.Country, loginCount = player.LoginCount + 1,
            created_at = $"{player.CreatedAt / 1000}",
            daysSinceAccountCreated = (int)((Now - player.CreatedAt) / ServerTime.Day), lastLoginTimestamp = player.LastLogin, currentServerTime = Now,
            experiments = Experiments(),
        });
        user.AddPart(everybody_.Always);
        // Whatever a feature writes into chips_free, gems, xp, sn_avatar_id or level is
        // overwritten below with the player's own values.
        features.Tell(feature => feature.OnLogin(call, user));
        // Features may have given or taken something.
        player = call.Player;
        (user["chips_free"], user["gems"], user["xp"], user["sn_avatar_id"], user["level"]) =
            (player.Coins, player.Cash, player.Xp, player.Avatar, player.Level);
        if (database.CanWrite) database.ChangeAlso(() => players.CountLogin(player.Pid));

        var answer = One("user", user);
        answer["country"] = player.Country;
        answer["chat_enabled"] = true;
        // This hook gets the outer answer, for parts that stand beside the user node.
        features.Tell(feature => feature.OnLoginAnswer(call, answer));
        return answer;
    }

    private Dictionary<string, int> Experiments()
    {
        var all = new Dictionary<string, int>();
        // When two of the contents name the same experiment, the later one wins; one that has
        // nothing now adds nothing.
        foreach (var experiments in experiments_)
            foreach (var (name, variant) in experiments.Now ?? []) all[name] = variant;
        return all;
    }

    private ReceiptGetResponse Receipt(ApiCall call)
    {
        var (player, parts) = (call.Player, JSONNode.Object());
        features.Tell(feature => feature.OnReceipt(call, parts));
        return new() { avatarId = player.Avatar, Node = parts };
    }

    private UserGetExtendedResponse Extended(ApiCall call)
    {
        // A document without a version goes out each time. One with version 7 is left out only
        // when the call has 7 under the document's name.
        var (_, parts) = (call.Pid, JSONNode.Object());
        // Documents are sent to who has another version.
        foreach (var (name, document) in everybodyLater_.Always.Entries)
            if (!document["version"].Exists || call[name] != document["version"].Text) parts[name] = document;
        features.Tell(feature => feature.OnExtendedLogin(call, parts));
        return new() { Node = parts };
    }

    private RefreshRewardsResponse Refreshed(ApiCall call)
    {
        var (_, parts) = (call.Pid, JSONNode.Object());
        features.Tell(feature => feature.OnRefreshedRewards(call, parts));
        return new() { Node = parts };
    }
}
