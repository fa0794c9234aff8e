/*
 * Plays the cross-promotion quests against recorded server documents: a deep link completes a
 * quest, cards open partner pages, and a finished quest pays its reward. The second test counts
 * requests to see that asking about a connection stops with the window. Both replace the static
 * OpenPage, so that no browser opens and the address can be read.
 */
namespace Duzu.Tests;

public sealed class CrossPromotionDocumentTests() : DocumentedLobby("CrossPromotion")
{
    private static CrossPromoController Quests => CrossPromoController.Instance;

    public override void Dispose()
    {
        // OpenPage is static and would otherwise keep a test's delegate beyond that test.
        CrossPromoController.OpenPage = OpenURLWithOptions.Open;
        base.Dispose();
    }

    private void Press(string quest)
    {
        // Cards are found by the title they show, since several have a button of the same name.
        play.Tap(PopupController.Instance.GetPopup(POPUPS.CROSS_PROMO_POPUP, true)!.GetComponentsInChildren<CrossPromoGameCard>()
            .First(card => card.Object.FindDeep("CampaignTitle")!.GetComponent<Label>()!.Text == quest).Object.FindDeep("CampaignButton")!);
        play.Advance(.5);
    }

    [Fact]
    public void Quests_lead_to_other_games_and_pay_when_they_are_done_there()
    {
        Await(() => Quests.QuestCount == 4);
        unsigned = "/user/xpromo/";
        // What the device has kept of an earlier link the server knows by now.
        Await(() => DuzuCache.CrossPromoAttributionData.Length == 0);
        // Kept to notice when a newly fetched answer has taken the place of this one.
        var before = Quests.XPromoQuestData;
        ApplicationController.Instance.handleQueryParams(new Dictionary<string, string>
        {
            ["deep_link"] = "xp-310-5ab1", ["campaign"] = "winter", ["source"] = "cards",
        });
        Assert.Equal("{\"campaign\":\"winter\",\"source\":\"cards\"}", DuzuCache.CrossPromoAttributionData);
        // The link alone completes a quest and lights the red dot of quest 11, before the server
        // is asked again.
        Assert.Equal((1, true), (Quests.CompletedQuestCount, Quests.ShouldShowRedDotForQuest(11)));
        // The link has them told anew.
        Await(() => Quests.XPromoQuestData != before);
        PopupController.Instance.HideAllActivePopups();
        // When it was told, and in which session, differs.
        foreach (var told in Documents.Read("CrossPromotion/partner.json")["POST {tracking address}"])
            Assert.Equal(told.Entries.Select(field => field.Key is "timestamp" or "sessionId" ? field.Key : $"{field.Key} {field.Value.Text}"),
                Quests.Describe(told["stepId"].Text).Select(field => field.Key is "timestamp" or "sessionId" ? field.Key : $"{field.Key} {field.Value}"));
        var opened = "";
        CrossPromoController.OpenPage = page => opened = page;
        ActionShowPopup.Create(POPUPS.CROSS_PROMO_POPUP).RunAction();
        Await(() => PopupController.Instance.IsActive(POPUPS.CROSS_PROMO_POPUP));
        play.Advance(1);
        // Except leaves the texts that are missing, so a failure names them.
        Assert.Empty(new[] { "Win 3 card games", "6,000", "Let's go", "Collect", "Collected", "Connect" }.Except(play.Texts));

        Press("Card Nights");
        // The first press carries 5ab1, the last part of the deep link, as t. The second press has
        // the address without it, so the token is used once.
        Await(() => opened == "https://go.example/cards?c=11&t=5ab1" && Quests.Quests[0].QuestState == XPromoQuestState.STARTED);
        Assert.False(Quests.ShouldShowRedDotForQuest(11));
        Press("Card Nights");
        Assert.Equal("https://go.example/cards?c=11", opened);

        // An older answer would tell of the quest as it was.
        Await(AllIsAnswered);
        // Read after the outstanding answers, as one that came later could change the balance and
        // spoil the sum.
        var coins = UserController.Instance.User!.Coins;
        Press("Word Trip");
        Await(() => Quests.Quests[1].QuestState == XPromoQuestState.REWARDED && UserController.Instance.User!.Coins == coins + 6000);
        Assert.Empty(Differences);
    }

    [Fact]
    public void Only_an_open_window_asks_whether_the_player_has_connected()
    {
        // Counts the requests for the quest list so far; the test compares two counts.
        int Asked() => asked.Count(path => path == "/user/xpromo/getQuests");
        Await(() => Quests.QuestCount == 4);
        CrossPromoController.OpenPage = static _ => { };
        ActionShowPopup.Create(POPUPS.CROSS_PROMO_POPUP).RunAction();
        Await(() => PopupController.Instance.IsActive(POPUPS.CROSS_PROMO_POPUP));
        Quests.Connect();
        var before = Asked();
        // More than one further request shows that the question is repeated, not asked once after
        // connecting.
        Await(() => Asked() > before + 1);
        PopupController.Instance.HidePopup(POPUPS.CROSS_PROMO_POPUP);
        // Requests already under way must be over before the count is taken, or they would look
        // like new ones.
        Await(AllIsAnswered);
        before = Asked();
        stage.Advance(20);
        Assert.Equal(before, Asked());
    }
}
