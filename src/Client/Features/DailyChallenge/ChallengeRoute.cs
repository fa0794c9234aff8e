namespace Duzu;

/// <summary>Leads to the place where a task can be done. The server names the place in parts between full stops.</summary>
public static class ChallengeRoute
{
    private static readonly string[] OnlineGameCtaNames = ["onlineGameStartPopUp", "onlineGameStartPopUpV4", "onlineGameStartPopUpV2",
        "OnlineGameStartNewPopUp"];

    public static bool IsOnlineGameCta(string cta) => OnlineGameCtaNames.Contains(cta.Split('.')[0]);

    public static bool IsQuest(string cta) => cta.Split('.')[0] == "QuestPopup";

    /// <summary>Whether the place where a task is done exists in the board game that is played: some exist in only one of the two.</summary>
    public static bool IsOpen(string cta) => !cta.Contains(GameTypeController.Instance.GameTypeIsDuzu() ? "duzu_no" : "parcheesi_no", StringComparison.Ordinal);

    /// <summary>Leads to the place where a task can be done. The caller has closed its popup, unless the way leads to the quest.</summary>
    public static void Follow(string cta, long minBet, bool mayInterrupt)
    {
        var parts = cta.Split('.');
        if (IsOnlineGameCta(cta)) FollowToGame(parts, minBet, mayInterrupt);
        else if (parts[0] == "WatchAds") AdsController.Instance.ShowLobbyFreeCoinsAd(nameof(ChallengeRoute));
        else if (IsQuest(cta)) PopupSurfacingHelper.OnPromoUIActionTrigger("/quest");
        // Guests are told there how it opens for them.
        else if (parts[0] == "LuckyChestPopup") PopupSurfacingHelper.OnPromoUIActionTrigger("/lucky_chest");
        // The game's own store takes the place of the one on the web.
        else if (parts[0] == "webStore") PopupSurfacingHelper.OnPromoUIActionTrigger("/store");
        else if (cta.StartsWith('/')) PopupSurfacingHelper.OnPromoUIActionTrigger(cta);
        else if (POPUPS.PathOf(POPUPS.Hash(parts[0])) != null) ActionShowPopup.Create(POPUPS.Hash(parts[0])).RunAction();
    }

    private static void FollowToGame(string[] parts, long minBet, bool mayInterrupt)
    {
        var rule = RuleOf(parts);
        if (DailyChallengeController.Instance.GetPopupTrackingSource() == DailyChallengeController.PopupSourceEventHub)
            PopupController.Instance.HidePopup(POPUPS.Hash("EventHubPopup"));
        if (ShouldStartNextGameForOnlineCta(parts)) RunNextGameCta(mayInterrupt);
        // A guest has no friends to play with yet.
        else if (parts is [_, not ("2v2" or "private"), "friend", ..] && UserController.GetCurrentUser()?.Snid == 0 && GetConnectedPopup.Reward != null)
            ActionShowPopup.Create(POPUPS.GET_CONNECTED_POPUP).RunAction();
        else ActionShowOnlineGamePopup.RunFromCta(parts.ElementAtOrDefault(1) switch
        {
            "2v2" => ActionShowOnlineGamePopup.Create(GameType.TYPE_2v2, TeamPartnerType.STRANGERS, RuleType.NONE, minBet),
            "private" => ActionShowOnlineGamePopup.CreatePrivate("", RuleType.NONE, minBet),
            var table => ActionShowOnlineGamePopup.Create(
                rule == RuleType.NONE && !GameTypeController.Instance.GameTypeIsDuzu() ? RuleType.PARCHEESI : rule,
                table switch { "1v1" => GameType.TYPE_1v1, "4p" => GameType.TYPE_4p, _ => GameType.NONE }, minBet),
        }, DailyChallengePopup.IsPostGamePopup);
    }

    private static RuleType RuleOf(string[] parts) => parts.ElementAtOrDefault(2) switch
    {
        "classic" => RuleType.CLASSIC,
        "rush" => RuleType.RUSH,
        "parcheesi" => RuleType.PARCHEESI,
        "bolt" => RuleType.BOLT,
        "dash_death" => RuleType.DASH_DEATH,
        _ => RuleType.NONE,
    };

    /// <summary>Whether a task leads straight into the next game, as any game counts for it and one has just ended.</summary>
    internal static bool ShouldStartNextGameForOnlineCta(string[] parts) =>
        DailyChallengePopup.IsPostGamePopup && GameController.Instance.Next.IsThere && parts is [_, "generic", ..] && RuleOf(parts) == RuleType.NONE
            && !parts.Contains("friend");

    private static void RunNextGameCta(bool mayInterrupt)
    {
        if (!mayInterrupt) GameController.Instance.SuppressNextGameInterstitialOnce();
        GameController.Instance.OnNextGame();
    }
}
