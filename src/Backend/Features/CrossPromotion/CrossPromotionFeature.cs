/*
 * Runs two kinds of quests that pay a player once: connecting an account at a partner, and going
 * to other games. For the partner, OnLogin stores a verifier, SendToPartner redirects the browser,
 * Connect exchanges the returned code and writes to partnerAccounts, and Collect pays. For a game,
 * Start makes a code, Link and Finish find the quest by that code and move its state on, and
 * CollectForGame pays. Progress is kept in CrossPromotionState, except for the connection itself,
 * which is read from the table.
 */
using System.Security.Cryptography;
using Duzu.Backend.Accounts;
using Microsoft.AspNetCore.WebUtilities;

namespace Duzu.Backend.CrossPromotion;

/// <summary>Rewards players, once each, for connecting the account that they have at a partner, and for looking at other games.</summary>
public sealed class CrossPromotionFeature(PlayerStates states, Providers providers, Grants grants, Database database, WebPages pages,
    ContentFiles content) : Feature
{
    /// <summary>
    /// Quest is the id of the partner's quest, so games in the content must not use it. LongestLink
    /// limits both the attribution text and the code that Finish looks up.
    /// </summary>
    private const int Quest = 1, LongestLink = 500;
    /// <summary>The nonce that the partner is sent, and has to give back.</summary>
    private const string Nonce = "partner";
    private const string Partner = "/xpromo/partner", Back = "/xpromo/back", Track = "/xpromo/track", Game = "/xpromo/game";
    /// <summary>
    /// Follow logs these names alone, so callers can't write text of their own into the log.
    /// </summary>
    private static readonly string[] steps_ = ["PVID_AD_DIALOG", "PVID_BUTTON_CLICKED", "REWARD_RECEIVED"];

    public sealed class CrossPromotionState : PlayerState
    {
        /// <summary>
        /// Made at the first login while the promotion is on, and kept from then on, so that a
        /// sign-in begun before another login can still be completed. While it is empty, Connect
        /// refuses.
        /// </summary>
        public string verifier = "";
        public bool isRewarded;
        /// <summary>The link that has brought the player here.</summary>
        public string attribution = "";
        /// <summary>
        /// Holds one entry for each quest the player has started, as Start adds one only if it
        /// finds none. A quest without an entry counts as not started.
        /// </summary>
        public List<GameQuestState> games = [];
    }

    public sealed class GameQuestState
    {
        public long quest;
        /// <summary>The code by which the other game tells who has come. Nobody else knows it.</summary>
        public string code = "";
        /// <summary>
        /// Moves forward only: Link changes it from STARTED, Finish from whatever is below
        /// COMPLETED, and CollectForGame from COMPLETED. Finish compares with &lt;, so the order of
        /// the enum's values matters.
        /// </summary>
        public XPromoQuestState state = XPromoQuestState.STARTED;
    }

    private sealed record Rules(bool Enabled, string Provider, long Cash, double RedDotHours, Dictionary<string, string> Title,
        Dictionary<string, string> Description, GameQuest[]? Games = null);

    /// <param name="Id">From 2: the first is the partner's.</param>
    /// <param name="Link">The link to the game; empty for a page of this back end that stands in for it.</param>
    private sealed record GameQuest(long Id, string Link, Reward Reward, Dictionary<string, string> Title, Dictionary<string, string> Description,
        string Thumbnail = "", XPromoSpecialTag Tag = XPromoSpecialTag.NONE);

    private readonly Content<Rules> rules_ = content.Open<Rules>("crossPromotion");

    public override void Map(Routes routes)
    {
        routes.Read("/user/xpromo/getQuests",
            call => new XPromoQuestsResponse
            {
                XPromoQuests = rules_.Always is { Enabled: true } rules
                    ? [OwnQuestOf(call.Pid), .. (rules.Games ?? []).Select(game => QuestOf(call, game))]
                    : [],
            });
        routes.Change("/user/xpromo/startQuest", Start);
        routes.Change("/user/xpromo/linkQuest", Link);
        routes.Change("/user/xpromo/claimQuest", CollectForGame);
        // Here the other game says that the player has done what the quest asks.
        routes.Endpoints.MapGet(Game, Finish);
        routes.Change("/user/pvidreward", Collect);
        routes.Change("/crosspromo/v1/registerAttributionData", Register);
        // Here the partner sends the browser when the player has signed in.
        routes.Endpoints.MapGet(Back, Connect);
        routes.Endpoints.MapGet(Partner, SendToPartner);
        // Clients tell the partner, too, how far players are with its quest; here that goes to the log.
        routes.Endpoints.MapPost(Track, Follow).DisableAntiforgery();
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var rules = rules_.Always;
        if (!rules.Enabled) return;
        // The way to the partner leads by this back end, so that no login waits for the partner's page.
        var login = new CrossPromoLogin
        {
            xPromoEnabled = true,
            pvid_config = new()
            {
                client_id = providers.ClientIdOf(rules.Provider), authUrl = $"http://{call.Host}{Partner}",
                cbUrl = $"http://{call.Host}{Back}",
            },
        };
        // The partner's answer comes in a later request, so the verifier has to be stored before
        // the client gets it. 32 random bytes make 64 hex digits, which fits the 43 to 128
        // characters that PKCE allows.
        var state = states.Read<CrossPromotionState>(call.Pid);
        if (state.verifier.Length == 0)
        {
            state.verifier = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(32));
            states.Save(state);
        }
        login.code_verifier = state.verifier;
        user.AddPart(login);
    }

    /// <summary>Whether the player's account at the partner is known: then clients ask for the quests.</summary>
    private bool IsConnected(string pid) => database.Query("SELECT 1 FROM partnerAccounts WHERE pid = $pid", row => true, ("$pid", pid)).Count > 0;

    /// <summary>
    /// The order of the checks matters: a rewarded player is still connected, and would count as
    /// COMPLETED and could collect again if the table were asked first.
    /// </summary>
    private XPromoQuestState StateOf(string pid) =>
        states.Read<CrossPromotionState>(pid).isRewarded ? XPromoQuestState.REWARDED
            : IsConnected(pid) ? XPromoQuestState.COMPLETED
            : XPromoQuestState.UNCONNECTED;

    private XPromoQuest OwnQuestOf(string pid)
    {
        var rules = rules_.Always;
        // The hours are multiplied before the cast, so parts of an hour count: 0.5 becomes
        // 1,800,000 milliseconds.
        return new()
        {
            QuestId = Quest, Internal = true, QuestState = StateOf(pid), TitleLoc = rules.Title, DescriptionLoc = rules.Description,
            Rewards = new() { Cash = rules.Cash },
            ShouldShowRedDot = StateOf(pid) == XPromoQuestState.UNCONNECTED, RedDotRefreshDuration = (long)(rules.RedDotHours * 3_600_000),
        };
    }

    private XPromoQuest QuestOf(ApiCall call, GameQuest game)
    {
        // Null until the player starts the quest. There is no code before that, so the link stays
        // empty, the state is NONE and the red dot shows.
        var reached = states.Read<CrossPromotionState>(call.Pid).games.Find(started => started.quest == game.Id);
        return new()
        {
            QuestId = game.Id, QuestState = reached?.state ?? XPromoQuestState.NONE, TitleLoc = game.Title, DescriptionLoc = game.Description,
            Rewards = new() { Coins = game.Reward.Coins, Cash = game.Reward.Cash },
            RefLink = reached == null ? "" : LinkTo(call, game, reached), ThumbnailLink = game.Thumbnail, SpecialTag = game.Tag,
            ShouldShowRedDot = reached == null, RedDotRefreshDuration = (long)(rules_.Always.RedDotHours * 3_600_000),
        };
    }

    /// <summary>
    /// The code is appended to whatever query the link has already. Without a link the address is
    /// the Game route, so opening it runs Finish and completes the quest.
    /// </summary>
    private static string LinkTo(ApiCall call, GameQuest game, GameQuestState reached) =>
        QueryHelpers.AddQueryString(game.Link.Length > 0 ? game.Link : $"http://{call.Host}{Game}", "code", reached.code);

    /// <summary>
    /// A promotion that is off, content without games and an unknown id all end in the same error.
    /// A quest taken out of the content can thus be neither started nor collected, even by players
    /// who have completed it; Link and Finish don't ask here and still accept its code.
    /// </summary>
    private GameQuest Find(long quest) =>
        rules_.Always is { Enabled: true } rules && rules.Games?.FirstOrDefault(game => game.Id == quest) is { } game
            ? game
            : throw new ApiException(ReturnCode.Error, "QUEST_IS_OVER");

    private XPromoQuestStartResponse Start(ApiCall call)
    {
        var (game, state) = (Find(call.Read<UseXPromoQuest>().questId), states.Read<CrossPromotionState>(call.Pid));
        // A second start returns the code from the first, so links handed out earlier keep
        // working.
        if (state.games.Find(started => started.quest == game.Id) is not { } reached)
        {
            // The pid stands in front because Finish has nothing but the code to find the player
            // by. Finish cuts at the first hyphen, so this works only for a pid without one.
            state.games.Add(reached = new() { quest = game.Id, code = $"{call.Pid}-{Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16))}" });
            states.Save(state);
        }
        return new() { Link = LinkTo(call, game, reached), QuestState = reached.state };
    }

    /// <summary>Notes that another game has sent the player back with the code that they came by.</summary>
    private DummyPayload Link(ApiCall call)
    {
        // Only the caller's own quests are searched, so a code that belongs to another player is
        // refused.
        var state = states.Read<CrossPromotionState>(call.Pid);
        if (state.games.Find(started => started.code == call.Read<LinkXPromoQuest>().deep_link) is not { } reached)
            throw new ApiException(ReturnCode.Error, "QUEST_IS_OVER");
        // If Finish came first, the quest is already COMPLETED and must not fall back to LINKED;
        // the call succeeds all the same.
        if (reached.state == XPromoQuestState.STARTED)
        {
            reached.state = XPromoQuestState.LINKED;
            states.Save(state);
        }
        return new();
    }

    /// <summary>
    /// Answers a request that carries no player, only a code. A missing, empty or overlong code is
    /// turned down before the database is touched. For "p7-ab12" the state of p7 is read, and the
    /// whole code has to match one of its quests. Reading and saving happen in one change.
    /// </summary>
    private IResult Finish(HttpContext context, string? code) => pages.Show(context.Request, code is { Length: > 0 and <= LongestLink } && database.Change(() =>
    {
        var state = states.Read<CrossPromotionState>(code.Split('-')[0]);
        if (state.games.Find(started => started.code == code) is not { } reached) return false;
        // Opening the link again shows the same page but leaves a REWARDED quest as it is, so it
        // can't be collected twice.
        if (reached.state < XPromoQuestState.COMPLETED)
        {
            reached.state = XPromoQuestState.COMPLETED;
            states.Save(state);
        }
        return true;
    }) ? "PARTNER_GAME_SEEN" : "PARTNER_LINK_UNKNOWN");

    private XPromoClaimRewardResponse CollectForGame(ApiCall call)
    {
        var (game, state) = (Find(call.Read<UseXPromoQuest>().questId), states.Read<CrossPromotionState>(call.Pid));
        // A quest that isn't started, isn't completed or is already rewarded gets the same error;
        // only COMPLETED passes. Saving REWARDED below makes the next call fail here.
        if (state.games.Find(started => started.quest == game.Id) is not { state: XPromoQuestState.COMPLETED } reached)
            throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        reached.state = XPromoQuestState.REWARDED;
        states.Save(state);
        grants.Give(call, $"other game {game.Id}", game.Reward);
        return new() { QuestState = reached.state };
    }

    private DummyPayload Register(ApiCall call)
    {
        var state = states.Read<CrossPromotionState>(call.Pid);
        // A missing or overlong text is stored as empty, which also replaces an earlier one.
        state.attribution = call.Read<RegisterAttributionData>().attributionData is { Length: <= LongestLink } told ? told : "";
        states.Save(state);
        return new();
    }

    private static async Task<IResult> Follow(HttpRequest request)
    {
        // The content type is checked first because reading a form from another kind of body
        // throws. A missing stepId turns into an empty string, which isn't among the steps.
        if (!request.HasFormContentType || (await request.ReadFormAsync())["stepId"].ToString() is not { } told || !steps_.Contains(told))
            return Results.BadRequest();
        Log.Write($"Partner account: {told}");
        return Results.Ok();
    }

    private IResult SendToPartner(HttpContext context)
    {
        try
        {
            // The client's own query is passed on, and only the nonce is added. Connect expects
            // the same nonce in the exchange.
            return Results.Redirect(providers.Describe(rules_.Always.Provider, context.Request.Host.Value!).url + context.Request.QueryString.Add(
                "nonce", Nonce));
        }
        catch (Exception exception) when (exception is ApiException or InvalidOperationException or IOException)
        {
            // A browser is waiting here, not the game's client, so a failure is logged and shown
            // as a page.
            Log.Exception(exception);
            return pages.Show(context.Request, "PARTNER_AWAY");
        }
    }

    /// <summary>Connects the partner's account. The code is worth something only with the verifier of the player who has asked.</summary>
    private IResult Connect(HttpContext context, string? code, string? state)
    {
        // The partner hands back the pid in state, as the browser's request doesn't say who the
        // player is. A player without a stored verifier has never been offered the sign-in, so the
        // exchange isn't tried.
        if (string.IsNullOrEmpty(code) || string.IsNullOrEmpty(state) || states.Read<CrossPromotionState>(state).verifier is not { Length: > 0 } verifier)
            return pages.Show(context.Request, "PARTNER_NOT_CONNECTED");
        string subject;
        try
        {
            // OAuth wants the same redirect address here as at the start of the sign-in, so this
            // has to match the cbUrl from OnLogin, host included. The exchange stays outside the
            // database change below.
            subject = providers.Exchange(
                new()
                {
                    provider = rules_.Always.Provider, code = code, code_verifier = verifier,
                    redirect_uri = $"http://{context.Request.Host}{Back}", nonce = Nonce,
                },
                context.Request.Host.Value!).Subject;
        }
        catch (ApiException) { return pages.Show(context.Request, "PARTNER_NOT_CONNECTED"); }
        // The insert does nothing on a conflict, so the query afterwards decides. If p1 already
        // holds the subject, p2 finds no row of their own and is told that it belongs to another,
        // while p1 may repeat the step and is told again that it is connected.
        var isMine = database.Change(() =>
        {
            database.Execute("INSERT INTO partnerAccounts (subject, pid) VALUES ($subject, $pid) ON CONFLICT DO NOTHING",
                ("$subject", subject), ("$pid", state));
            return database.Query("SELECT 1 FROM partnerAccounts WHERE subject = $subject AND pid = $pid", row => true,
                ("$subject", subject), ("$pid", state)).Count > 0;
        });
        return pages.Show(context.Request, isMine ? "PARTNER_CONNECTED" : "PARTNER_OF_ANOTHER");
    }

    private XPromoClaimRewardResponse Collect(ApiCall call)
    {
        // Players who aren't connected get this error too, not only those who were paid. Once
        // isRewarded is saved, StateOf returns REWARDED and a second call stops here.
        if (StateOf(call.Pid) != XPromoQuestState.COMPLETED) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        var state = states.Read<CrossPromotionState>(call.Pid);
        state.isRewarded = true;
        states.Save(state);
        grants.Give(call, "partner account", Reward.Of(cash: rules_.Always.Cash));
        return new() { QuestState = XPromoQuestState.REWARDED };
    }
}
