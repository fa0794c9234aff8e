/*
 * Takes cross-promotion quests through a real test backend, with an HttpClient in the part of the
 * player's browser. Two tests follow a quest from the press on its card to the reward, then
 * restart the backend and claim again to prove that it pays once. The others check the cards while
 * a session ends and in the settings. The static OpenPage is replaced to catch the address, and
 * put back in Dispose.
 */
namespace Duzu.Tests;

public sealed class CrossPromotionTests : OnlineLobby
{
    public override void Dispose()
    {
        CrossPromoController.OpenPage = OpenURLWithOptions.Open;
        base.Dispose();
    }

    private static CrossPromoController Quests => CrossPromoController.Instance;

    private void Press(string quest)
    {
        // The window may still be open from an earlier press, so it is opened when it isn't shown.
        if (!IsShown(POPUPS.CROSS_PROMO_POPUP)) ActionShowPopup.Create(POPUPS.CROSS_PROMO_POPUP).RunAction();
        Await(() => IsShown(POPUPS.CROSS_PROMO_POPUP));
        stage.Advance(1);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.CROSS_PROMO_POPUP, true)!.GetComponentsInChildren<CrossPromoGameCard>()
            .First(card => card.Object.FindDeep("CampaignTitle")!.GetComponent<Label>()!.Text == quest).Object.FindDeep("CampaignButton")!);
        stage.Advance(.5);
    }

    /// <summary>Signs in as a player does in the browser, and returns the page that they see at last.</summary>
    private static string SignIn(string page, string account)
    {
        using var browser = new HttpClient();
        // The client follows redirects, so the address of the final request is that of the sign-in
        // page. Task.Run keeps the continuation off the caller's context while this thread blocks
        // on the result.
        page = Task.Run(() => browser.GetAsync(page)).Result.RequestMessage!.RequestUri!.AbsoluteUri;
        var query = System.Web.HttpUtility.ParseQueryString(new Uri(page).Query);
        // The page's query goes back as form fields with the account added, as a submitted form
        // would send it.
        var form = query.AllKeys.ToDictionary(key => key!, key => query[key]!);
        form["account"] = account;
        return Task.Run(async () => await (await browser.PostAsync(page.Split('?')[0], new FormUrlEncodedContent(form))).Content.ReadAsStringAsync()).Result;
    }

    [Fact]
    public void A_partner_account_is_connected_in_the_browser_and_pays_once()
    {
        Await(() => Quests.Quest is { QuestState: XPromoQuestState.UNCONNECTED });
        var opened = "";
        CrossPromoController.OpenPage = page => opened = page;
        Press("One more account");
        // Whoever changes the player in the address proves nothing.
        Assert.Contains("No account was connected", SignIn(opened.Replace("state=" + Player.Pid, "state=1"), "Ada"));
        Assert.Contains("is connected", SignIn(opened, "Ada"));
        Await(() => Quests.Quest!.QuestState == XPromoQuestState.COMPLETED);
        // Taken before the claim, so that the reward of 15 can be told from what the player had.
        var cash = Player.Cash;
        Press("One more account");
        Await(() => Quests.Quest!.QuestState == XPromoQuestState.REWARDED && Player.Cash == cash + 15);
        RestartBackend();
        // After the restart the claim must still be refused, so the payment isn't remembered in
        // memory alone.
        Assert.NotEqual(0, Task.Run(() => Server.Call<XPromoClaimRewardResponse>("/user/pvidreward")).Result.ErrorCode);
        FetchReceipt();
        Assert.Equal(cash + 15, Player.Cash);
    }

    [Fact]
    public void A_quest_that_leads_to_another_game_is_done_there_and_pays_once()
    {
        Await(() => Quests.QuestCount == 2);
        var opened = "";
        CrossPromoController.OpenPage = page => opened = page;
        XPromoQuest Game() => Quests.Quests[1];
        string Visit(string link)
        {
            using var browser = new HttpClient();
            return Task.Run(() => browser.GetStringAsync(link)).Result;
        }
        Press("What comes next");
        // The state comes from the server and the address from the press, so both are awaited.
        Await(() => Game().QuestState == XPromoQuestState.STARTED && opened.Length > 0);
        // The player has come by a link, and presses nothing: the game says it until it's heard.
        Lose("/user/xpromo/linkQuest", int.MaxValue);
        // The code at the end of the opened address is what the other game receives as its deep
        // link.
        ApplicationController.Instance.handleQueryParams(new Dictionary<string, string> { ["deep_link"] = opened.Split("code=")[1] });
        // For a minute each report is lost. The quest can become linked afterwards only if the
        // game goes on repeating it.
        var until = Clock.Time + 60;
        Await(() => Clock.Time > until);
        Lose("/user/xpromo/linkQuest", 0);
        Await(() => Game().QuestState == XPromoQuestState.LINKED);
        // One digit more makes the code unknown, and the page must say so.
        Assert.Contains("lead anywhere", Visit(opened + "0"));
        // Linked isn't done: a claim before the visit is refused.
        Assert.NotEqual(0, Task.Run(() => Server.Call<XPromoClaimRewardResponse>("/user/xpromo/claimQuest", new UseXPromoQuest { questId = 2 })).Result.ErrorCode);
        Assert.Contains("Your reward is waiting", Visit(opened));
        Quests.fetchXPromoQuests();
        Await(() => Game().QuestState == XPromoQuestState.COMPLETED);
        var coins = Player.Coins;
        // The server has told how it stands, and that comes only when the reward is there.
        var late = Delay("/user/xpromo/getQuests");
        Quests.fetchXPromoQuests();
        Await(() => late.IsGiven);
        Press("What comes next");
        Await(() => Game().QuestState == XPromoQuestState.REWARDED && Player.Coins == coins + 200);
        // The stale answer arrives after the reward and must not set the quest back to completed,
        // where it could be claimed again.
        late.Arrive();
        Await(AllIsAnswered);
        Assert.Equal(XPromoQuestState.REWARDED, Game().QuestState);
        // Following the link again, even with a restart after it, must not open the quest for a
        // second reward.
        Visit(opened);
        RestartBackend();
        Assert.NotEqual(0, Task.Run(() => Server.Call<XPromoClaimRewardResponse>("/user/xpromo/claimQuest", new UseXPromoQuest { questId = 2 })).Result.ErrorCode);
        FetchReceipt();
        Assert.Equal(coins + 200, Player.Coins);
    }

    [Fact]
    public void Cards_can_be_scrolled_as_a_session_ends()
    {
        Await(() => Quests.QuestCount == 2);
        // Eight cards given directly, without the server, so that the last has index 7.
        Quests.Take(new() { XPromoQuests = [.. Enumerable.Range(1, 8).Select(id => new XPromoQuest { QuestId = id })] });
        ActionShowPopup.Create(POPUPS.CROSS_PROMO_POPUP).RunAction();
        stage.Advance(1);
        var (list, failures) = (PopupController.Instance.Foremost!.GetComponentInChildren<CellList>()!, Log.Failures);
        // The list is held across the reload, and scrolling it then must still bring up the last
        // card without a newly logged failure.
        LoginController.Instance.ReloadGame();
        list.ScrollTo(7);
        Assert.Equal((7, failures), (list.Visible.Last().Index, Log.Failures));
    }

    [Fact]
    public void The_settings_have_the_same_cards()
    {
        Await(() => Quests.CrossPromoEnabled);
        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        stage.Advance(1);
        // The cards must be absent before the tap, or finding them afterwards would prove nothing.
        Assert.Null(play.Find("CampaignButton"));
        Tap("CrossPromoButton");
        stage.Advance(1);
        Assert.NotNull(play.Find("CampaignButton"));
    }
}
