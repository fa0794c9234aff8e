namespace Duzu;

/// <summary>The quest that connects the player's account at a partner. Quests that lead to other games aren't shown: there are none.</summary>
public sealed class CrossPromoController : AbstractController<CrossPromoController>
{
    private const int MAX_RETRY = 3;
    private const float BetweenTries = 5;

    /// <summary>Where the partner is shown; the browser, unless a test looks at it.</summary>
    internal static Action<string> OpenPage { get; set; } = OpenURLWithOptions.Open;

    private int retryCount;
    private CrossPromoLogin login_ = new();

    public XPromoQuestsResponse? XPromoQuestData { get; private set; }
    public event Action? OnXPromoDataUpdated;

    private IEnumerable<XPromoQuest> Quests => XPromoQuestData?.XPromoQuests.Where(quest => quest.Internal) ?? [];
    public XPromoQuest? Quest => Quests.FirstOrDefault();
    public int QuestCount => Quests.Count();
    public int CompletedQuestCount => Quests.Count(quest => quest.QuestState == XPromoQuestState.COMPLETED);

    internal void OnLogin(CrossPromoLogin login) => login_ = login;

    public void OnExtendedLoginCompleted()
    {
        retryCount = 0;
        fetchXPromoQuests();
    }

    public void fetchXPromoQuests()
    {
        if (login_.xPromoEnabled) Log.Watch(Fetch());
    }

    private async Task Fetch()
    {
        if (await Server.Call<XPromoQuestsResponse>("/user/xpromo/getQuests", new GetXPromoQuests { client_version = $"{DuzuCache.ClientVersion}" }) is { Success: true, Payload: { } answer })
            Take(answer);
        else if (retryCount++ < MAX_RETRY) Schedule(fetchXPromoQuests, BetweenTries);
    }

    public void Take(XPromoQuestsResponse quests)
    {
        XPromoQuestData = quests;
        Log.Tell(OnXPromoDataUpdated);
    }

    /// <summary>Somebody looked at the quest too long ago, or never.</summary>
    public bool ShouldShowRedDot() => Quests.Any(quest => quest.ShouldShowRedDot && (Clock.UtcNow.ToLocalTime() - DuzuCache.GetXPromoLastViewedQuestTimestamp(quest.QuestId)).TotalMilliseconds > quest.RedDotRefreshDuration);

    public async Task claimPVIDReward(Button button)
    {
        if (await Claim.Take<XPromoClaimRewardResponse>(button, "/user/pvidreward") is not { } answer || Quest is not { } quest) return;
        quest.QuestState = answer.QuestState;
        Log.Tell(OnXPromoDataUpdated);
    }

    /// <summary>Opens the partner's page. Its word goes to the server; the game learns of it from there.</summary>
    public bool Connect()
    {
        if (login_.pvid_config is not { client_id.Length: > 0 } partner) return false;
        OpenPage(GenerateAuthorizationUrl(partner.authUrl, partner.client_id, partner.cbUrl, "openid profile user", DuzuCache.Pid, Utils.GenerateCodeChallenge(login_.code_verifier)));
        return true;
    }

    public static string GenerateAuthorizationUrl(string authorizationEndpoint, string clientId, string redirectUri, string scope, string state, string codeChallenge)
    {
        static string Escape(string text) => Uri.EscapeDataString(text);
        return $"{authorizationEndpoint}?response_type=code&client_id={Escape(clientId)}&redirect_uri={Escape(redirectUri)}&scope={Escape(scope)}&state={Escape(state)}&code_challenge={Escape(codeChallenge)}"
            + $"&code_challenge_method=S256&title_id=124&player_id={DuzuCache.Pid}&session_id={TW.StatsController.GetInstance()?.GetSessoinId()}";
    }
}

public sealed class CrossPromotionFeature : Feature
{
    private static CrossPromoController Quests => CrossPromoController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new LobbyEntry
        {
            Name = "cross_promo", Place = LobbyPlace.Hub, Picture = "Art/invite", Token = "XPROMO_TITLE", IsThere = () => Quests.Quest is { QuestState: not XPromoQuestState.REWARDED }, Badge = () => Quests.CompletedQuestCount,
            RedDot = () => DuzuCache.XPromoCountViewed < Quests.QuestCount || Quests.ShouldShowRedDot(),
            Open = () => ActionShowPopup.Create(POPUPS.CROSS_PROMO_POPUP).RunAction(),
        },
    ];

    public override void OnLogin(UserGetResponse answer) => Quests.OnLogin(answer.user.Part<CrossPromoLogin>());
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Quests.OnExtendedLoginCompleted();
}
