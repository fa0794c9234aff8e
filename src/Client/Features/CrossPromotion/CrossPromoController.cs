namespace Duzu;

/// <summary>Quests that lead to other games, and the one that connects the player's account at a partner.</summary>
public sealed class CrossPromoController : AbstractController<CrossPromoController>
{
    private const int MAX_RETRY = 3;
    private const string REGISTER_ATTRIBUTION_DATA_URL = "/crosspromo/v1/registerAttributionData";
    private const float BetweenTries = 5;

    /// <summary>Opens the partner's page: in the browser, unless a test looks at it.</summary>
    internal static Action<string> OpenPage { get; set; } = OpenURLWithOptions.Open;

    /// <summary>The partner's address for reports on how far players are with their account; empty for the stand-in in the back end.</summary>
    private static readonly string tracking_ = Environment.GetEnvironmentVariable("DUZU_PARTNER") ?? "";

    private int retryCount;
    private CrossPromoLogin login_ = new();

    public XPromoQuestsResponse? XPromoQuestData { get; private set; }
    public News OnXPromoDataUpdated { get; } = new();

    public IReadOnlyList<XPromoQuest> Quests => XPromoQuestData?.XPromoQuests ?? [];
    /// <summary>The quest that connects the partner's account.</summary>
    public XPromoQuest? Quest => Quests.FirstOrDefault(quest => quest.Internal);
    public bool CrossPromoEnabled => QuestCount > 0;
    public int QuestCount => Quests.Count;
    public int CompletedQuestCount => Quests.Count(quest => quest.QuestState == XPromoQuestState.COMPLETED);
    private static string ClientVersion => $"{DuzuCache.ClientVersion}";

    internal void OnLogin(CrossPromoLogin login) => login_ = login;

    public void OnExtendedLoginCompleted()
    {
        retryCount = 0;
        fetchXPromoQuests();
        CheckAndSendCrossPromoData();
    }

    public void fetchXPromoQuests()
    {
        if (login_.xPromoEnabled) Log.Watch(Fetch());
    }

    internal async Task Fetch()
    {
        if (await Server.Learn<XPromoQuestsResponse>("/user/xpromo/getQuests", new GetXPromoQuests { client_version = ClientVersion },
            validateChecksum: false) is { Success: true, Payload: { } answer })
            Take(answer);
        else if (retryCount++ < MAX_RETRY) Schedule(fetchXPromoQuests, BetweenTries);
    }

    public void Take(XPromoQuestsResponse quests)
    {
        XPromoQuestData = quests;
        OnXPromoDataUpdated.Tell();
    }

    /// <summary>Whether the player has never looked at a quest, or not for a long time.</summary>
    public bool ShouldShowRedDotForQuest(long questId) => Quests.FirstOrDefault(quest => quest.QuestId == questId) is { ShouldShowRedDot: true } quest
        && (Clock.UtcNow.ToLocalTime() - DuzuCache.GetXPromoLastViewedQuestTimestamp(questId)).TotalMilliseconds > quest.RedDotRefreshDuration;

    /// <summary>Opens the game that a quest is about.</summary>
    public async Task startXPromoQuest(long questId)
    {
        var started = await Server.Call<XPromoQuestStartResponse>("/user/xpromo/startQuest",
            new UseXPromoQuest { client_version = ClientVersion, questId = questId }, validateChecksum: false);
        if (started is not { Success: true, Payload: { } answer })
        {
            Claim.Explain(started);
            return;
        }
        // Some servers tell a quest's link only when it begins.
        if (Quests.FirstOrDefault(quest => quest.QuestId == questId) is { RefLink.Length: 0 } quest) quest.RefLink = answer.Link;
        UpdateQuestState(questId, answer.QuestState);
        if (answer.Link.Length > 0) OpenPage(answer.Link);
    }

    private ClaimMore<XPromoClaimRewardResponse> ClaimTerms => new() { Gone = fetchXPromoQuests, IsUnsigned = true };

    public async Task claimXPromoQuest(Button button, long questId)
    {
        if (await Claim.Take<XPromoClaimRewardResponse>(button, "/user/xpromo/claimQuest",
            new UseXPromoQuest { client_version = ClientVersion, questId = questId }, closes: false, more: ClaimTerms) is { } answer)
            UpdateQuestState(questId, answer.QuestState);
    }

    /// <summary>Collects the reward of the partner account.</summary>
    public async Task claimPVIDReward(Button button, long questId)
    {
        if (await Claim.Take<XPromoClaimRewardResponse>(button, "/user/pvidreward", closes: false, more: ClaimTerms) is { } answer)
            UpdateQuestState(questId, answer.QuestState);
    }

    /// <summary>Tells the server of a link by which another game has sent the player here, so that the quest for that game goes on.</summary>
    public async Task linkQuest(string deepLinkValue)
    {
        var link = new LinkXPromoQuest { client_version = ClientVersion, deep_link = deepLinkValue };
        if (await Server.Insist(() => Server.Call<DummyPayload>("/user/xpromo/linkQuest", link, validateChecksum: false)) is { Success: true })
            fetchXPromoQuests();
    }

    /// <summary>Tells the server what has brought the player to the game.</summary>
    /// <param name="attributionData">What the link says; it waits on the device until the server has it.</param>
    public void UpdateConversionData(string attributionData)
    {
        DuzuCache.CrossPromoAttributionData = attributionData;
        CheckAndSendCrossPromoData();
    }

    private static void CheckAndSendCrossPromoData()
    {
        if (UserController.GetCurrentUser() is { IsOnlineLoggedIn: true } && DuzuCache.CrossPromoAttributionData.Length > 0)
            Log.Watch(SendCrossPromoAttributionData(DuzuCache.CrossPromoAttributionData));
    }

    private static async Task SendCrossPromoAttributionData(string attributionData)
    {
        var answer = await Server.Call<DummyPayload>(REGISTER_ATTRIBUTION_DATA_URL, new RegisterAttributionData
        {
            accessToken = DuzuCache.AccessToken, attributionData = attributionData,
        });
        // Another link may have been followed meanwhile.
        if (answer.Success && DuzuCache.CrossPromoAttributionData == attributionData) DuzuCache.CrossPromoAttributionData = "";
    }

    private void UpdateQuestState(long questId, XPromoQuestState state)
    {
        if (Quests.FirstOrDefault(quest => quest.QuestId == questId) is { } quest) quest.QuestState = state;
        OnXPromoDataUpdated.Tell();
    }

    /// <summary>Whether the player is connecting their account at the partner's page, and hasn't finished yet.</summary>
    public bool IsConnecting => isConnecting_ && Quest?.QuestState == XPromoQuestState.UNCONNECTED;
    private bool isConnecting_;

    /// <summary>
    /// Opens the partner's page, where the player connects their account. The partner tells the server, and from there the game learns of it.
    /// </summary>
    public void Connect()
    {
        if (login_.pvid_config is not { client_id.Length: > 0 } partner) return;
        isConnecting_ = true;
        OpenPage(GenerateAuthorizationUrl(partner.authUrl, partner.client_id, partner.cbUrl, "openid profile user", DuzuCache.Pid,
            Utils.GenerateCodeChallenge(login_.code_verifier)));
    }

    /// <summary>Tells the partner how far the player is with their account. Nobody waits for the answer.</summary>
    public void sendPVIDTrackingEvent(string stepId)
    {
        if (ConsentManagementController.HasDeclined) return;
        Log.Watch(Send(tracking_.Length > 0 ? tracking_ : UserApiController.Instance.getActiveApiUrl() + "/xpromo/track", Describe(stepId)));
    }

    private static async Task Send(string address, Dictionary<string, string> step)
    {
        using var request = WebRequest.Post(address, step);
        await request;
    }

    internal Dictionary<string, string> Describe(string stepId) => new()
    {
        ["timestamp"] = $"{Utils.SecondsNow()}", ["eventId"] = "7", ["pvId"] = "", ["titleId"] = "124", ["clientID"] = login_.pvid_config?.client_id ?? "",
        ["playerId"] = DuzuCache.Pid,
        ["sessionId"] = TW.StatsController.GetInstance()?.GetSessoinId() ?? "", ["stepId"] = stepId, ["reward"] = "cash",
    };

    public static string GenerateAuthorizationUrl(string authorizationEndpoint, string clientId, string redirectUri, string scope,
        string state, string codeChallenge)
    {
        static string Escape(string text) => Uri.EscapeDataString(text);
        return $"{authorizationEndpoint}?response_type=code&client_id={Escape(clientId)}&redirect_uri={Escape(redirectUri)}&scope={Escape(scope)}"
            + $"&state={Escape(state)}&code_challenge={Escape(codeChallenge)}"
            + $"&code_challenge_method=S256&title_id=124&player_id={DuzuCache.Pid}&session_id={TW.StatsController.GetInstance()?.GetSessoinId()}";
    }
}

[ViewPart("SettingsPage", "Widgets/CrossPromoView")]
public sealed class CrossPromotionFeature : Feature
{
    private const string Link = "deep_link";
    private static CrossPromoController Quests => CrossPromoController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new LinkRoute(Link, Follow) { NeedsLobby = true, Order = 4 },
        new LobbyEntry
        {
            Name = "cross_promo", Place = LobbyPlace.Hub, FeatureSprite = "Art/invite", TitleText = "XPROMO_TITLE",
            IsThere = () => Quests.CrossPromoEnabled && Quests.Quests.Any(quest => quest.QuestState != XPromoQuestState.REWARDED),
            Badge = () => Quests.CompletedQuestCount,
            CanShowRedDot = () => DuzuCache.XPromoCountViewed < Quests.QuestCount,
            OnCardClick = () => ActionShowPopup.Create(POPUPS.CROSS_PROMO_POPUP).RunAction(),
        },
    ];

    private static void Follow(string quest, IReadOnlyDictionary<string, string> link)
    {
        Log.Watch(Quests.linkQuest(quest));
        if (link.Count > 1) Quests.UpdateConversionData(Records.Write(link.Where(part => part.Key != Link).ToDictionary()));
    }

    public override void OnLogin(UserGetResponse answer) => Quests.OnLogin(answer.user.Part<CrossPromoLogin>());
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Quests.OnExtendedLoginCompleted();
}
