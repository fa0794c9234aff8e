using System.Net;
using Duzu.Backend;

namespace Duzu.Tests;

public sealed class CrossPromotionTests : OnlineLobby
{
    public override void Dispose()
    {
        CrossPromoController.OpenPage = OpenURLWithOptions.Open;
        base.Dispose();
    }

    private static CrossPromoController Quests => CrossPromoController.Instance;

    /// <summary>What a player does in the browser; gives the page that they see at last.</summary>
    private static string SignIn(string page, string account)
    {
        using var browser = new HttpClient();
        page = Task.Run(() => browser.GetAsync(page)).Result.RequestMessage!.RequestUri!.AbsoluteUri;
        var query = System.Web.HttpUtility.ParseQueryString(new Uri(page).Query);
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
        ActionShowPopup.Create(POPUPS.CROSS_PROMO_POPUP).RunAction();
        Await(() => IsShown(POPUPS.CROSS_PROMO_POPUP));
        stage.Advance(1);
        Tap("CampaignButton");
        // Whoever changes the player in the address proves nothing.
        Assert.Contains("Nothing was connected", SignIn(opened.Replace("state=" + Player.Pid, "state=1"), "Ada"));
        Assert.Contains("is connected", SignIn(opened, "Ada"));
        Await(() => Quests.Quest!.QuestState == XPromoQuestState.COMPLETED);
        var cash = Player.Cash;
        Tap("CampaignButton");
        Await(() => Quests.Quest!.QuestState == XPromoQuestState.REWARDED && Player.Cash == cash + 15);
        RestartBackend();
        Assert.NotEqual(0, Task.Run(() => Server.Call<XPromoClaimRewardResponse>("/user/pvidreward")).Result.ErrorCode);
        FetchReceipt();
        Assert.Equal(cash + 15, Player.Cash);
    }

    [Fact]
    public void The_settings_have_the_same_cards()
    {
        Await(() => Quests.CrossPromoEnabled);
        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        stage.Advance(1);
        Assert.Null(play.Find("CampaignButton"));
        Tap("CrossPromoButton");
        stage.Advance(1);
        Assert.NotNull(play.Find("CampaignButton"));
    }
}
