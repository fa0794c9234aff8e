/*
 * Feeds the client recorded router messages in place of a programme that runs, then checks what
 * ReferralController and its parts make of them. The constructor hands over a connect message and
 * then the messages of router.json, so each test begins with the same friends, tasks, packs and
 * orbs. The tests read that state, change it with a further message, or act on it through popups
 * and buttons. The last one deals with announced promo popups, whose state lies in the user and in
 * the cache.
 */
using Vantor;

namespace Duzu.Tests;

/// <summary>The programme as servers tell it.</summary>
public sealed class ReferralDocumentTests : DocumentedLobby
{
    /// <summary>
    /// Gives 120 free blue orbs, from which the purchase further down takes 60, and names a single
    /// running feature.
    /// </summary>
    private const string Connected =
        """{ "HD": "VTR", "UR": "SCA", "FUR": "VTR", "PY": { "FURS": ["MRC"], "CI": { "economy": { "blueOrbs": { "free": 120 }, "goldOrbs": { "free": 45 } }, "refereeId": "50988431" } } }""";

    private static ReferralController Referral => ReferralController.Instance;
    private static ReferralBasePopup Popup => PopupController.Instance.GetPopup(POPUPS.REFERRAL_BASE_POPUP, true)!.GetComponent<ReferralBasePopup>()!;

    public ReferralDocumentTests() : base("Referral")
    {
        VantorController.Instance.OnRouterMessageReceived(JSONNode.Parse(Connected));
        foreach (var message in Documents.Read("Referral/router.json")["from server"]) VantorController.Instance.OnRouterMessageReceived(message);
    }

    [Fact]
    public void It_knows_who_has_come_what_they_do_and_what_is_sold()
    {
        Assert.Equal((4, 2, 10), (Referral.Invites.GetInviteProgress(), Referral.Invites.GetNewFriendsJoinedCount(), Referral.CreatorTarget));
        Assert.Equal(["Mira", "Pavel"], Referral.NewFriends.Select(friend => friend.Name));
        Assert.Equal(["47700158", "51740266", "50113382", "60317752"], Referral.GetFriendOrder());
        Assert.Equal((3, 2, 3),
            (Referral.Tasks.GetMyTasksInfo()!.InProgressTasks.Count, Referral.Tasks.GetMyPendingTasksCount(), Referral.GetRewardToCollectCount()));
        Assert.Equal(new(LobbyToolTipType.NEW_FRIENDS_JOINED, 2), Referral.GetLobbyToolTipData());
        Assert.Equal(["cash250", "chestgold", "cash90", "grandprize"], Referral.Store.Packs.Select(pack => pack.PackId));
        var offer = Referral.Store.Packs.First();
        // The pack brings 250 where 150 is the cut value, and costs 60 now where 100 is the full
        // price.
        Assert.Equal((250, 150, 60, 100), (offer.Reward.point, offer.Cut!.point, offer.Cost.Now.Amount, offer.Cost.Amount));
        Assert.Equal(("cash90", 500), (Referral.Store.GetCheapestCashRewardPackId(VANTOR_ECONOMY.BLUE_ORBS), Referral.Store.PremiumPack!.Cost.Now.Amount));
    }

    [Fact]
    public void It_needs_no_end_and_what_is_sold_stays_when_only_one_thing_is_told_anew()
    {
        Assert.True(Referral.IsFeatureActive);
        // This message names cash90 alone, and its EX is just one above its STA. The store
        // therefore has to merge it: cash90 drops to 7, while the other three packs, their order
        // and the premium look stay as router.json gave them. The feature must stay active as
        // well.
        VantorController.Instance.OnRouterMessageReceived(JSONNode.Parse("""
            { "HD": "VTR", "UR": "SCA", "FUR": "MRC", "PY": { "EVI": { "refer1": { "PE": { "SE": 1, "STA": 1700000000, "EX": 1700000001, "UI": "refer1" },
              "embedded": { "store": { "orbstore": { "EC": { "data": { "cash90": { "featureMeta": { "grant": { "rewardId": 1 }, "cost": { "blueOrbs": 7 } },
                "allRewards": { "1": { "cash": 91 } } } } } } } } } } } }
            """));
        Assert.True(Referral.IsFeatureActive);
        Assert.Equal(["cash250 60", "chestgold 30", "cash90 7", "grandprize 500"],
            Referral.Store.Packs.Select(pack => $"{pack.PackId} {pack.Cost.Now.Amount}"));
        Assert.NotNull(Referral.Store.PremiumLook);
    }

    [Fact]
    public void After_a_game_the_player_is_told_of_their_code_once()
    {
        ILobbyAutoShow told = new ReferalLobbyAutoShow();
        Assert.False(told.CanShow());
        // CanShow turns true once the last match counts as initialized, and OnShowComplete(true)
        // below ends it again.
        Match.Last.Initialized = true;
        Assert.True(told.CanShow());
        told.GetPopUp(popup => PopupController.Instance.ShowPopup(popup));
        Await(() => PopupController.Instance.IsActive(POPUPS.REFERAL_POPUP));
        // Both get the same.
        Assert.Equal(2, play.Texts.Count(text => text == "600"));
        told.OnShowComplete(true);
        Assert.False(told.CanShow());
    }

    [Fact]
    public void New_friends_bring_their_rewards_and_something_is_bought()
    {
        Referral.ShowPopup("test", PopupTabType.INVITE);
        // The two new friends make this popup come up by itself over the one that was asked for.
        // Once it is confirmed their count is 0, and the tooltip goes over from 2 new friends to 3
        // rewards.
        Await(() => PopupController.Instance.IsActive(POPUPS.REFERRAL_FRIENDS_JOINED));
        stage.Advance(1);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.REFERRAL_FRIENDS_JOINED, true)!.Descendants(false).First(item => item.Name == "ContinueButton"));
        Await(() => Referral.Invites.GetNewFriendsJoinedCount() == 0);
        Assert.Equal(new(LobbyToolTipType.COLLECT_REWARDS, 3), Referral.GetLobbyToolTipData());

        // The purchase is watched and not awaited here, because it goes on after PrimaryButton has
        // been tapped further down.
        Log.Watch(Referral.Buy(Popup.InviteScreen.InviteButton, "cash250", Popup.Frame));
        stage.Advance(1);
        play.Tap("PrimaryButton");
        // 120 orbs less the current price of 60.
        Await(() => ReferralController.Economy.blueOrbs.free == 60);
        Referral.SendNudgeToFriend("50113382");
        stage.Advance(1);
        Assert.Empty(Differences);
    }

    [Fact]
    public void What_the_server_announces_comes_as_often_as_it_says_and_with_its_picture()
    {
        var (show, user) = (new PromoPopUpLobbyAutoShow(), UserController.GetCurrentUser()!);
        void Tell(params string[] announcements)
        {
            // The older list is emptied so that the choice falls among the given announcements.
            user.SetPopupData(new());
            user.SetPopupDataV2([.. announcements]);
        }

        // The lobby may have begun with one.
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
        // Clears what the cache holds about shown promos, for this player and for both names, so
        // that a popup from the start of the lobby doesn't count against the order expected below.
        DuzuCacheReaderWriter.Instance.SaveStringToCache("tw:t:promoshow_cbt" + DuzuCache.Pid, "");
        foreach (var name in new[] { "pp-3", "pp-5" }) DuzuCache.SetPromoCountLifeTime(name, 0);
        // pp-5 is told first and yet pp-3 is chosen first, so the order of the list doesn't
        // decide.
        Tell("pp-5", "pp-3");
        foreach (var (name, mayDecline) in new[] { ("pp-3", false), ("pp-5", true) })
        {
            Assert.Equal(name, Promotions.SelectPopup()!.uniqueId);
            Assert.True(show.CanShow());
            show.GetPopUp(popup => PopupController.Instance.ShowPopup(popup));
            stage.Advance(1);
            // A button that is missing and one that is inactive both count as no way to decline.
            Assert.Equal(mayDecline, play.Find("NoButton")?.IsActive == true);
            play.Tap("CloseButton");
            stage.Advance(1);
            // Nothing more until the server says so again; the first one only comes once a day.
            Assert.False(show.CanShow());
            Tell("pp-5", "pp-3");
        }
        // Both were told again after the loop's last round, but pp-3 has had its turn for the day,
        // which leaves pp-5.
        Assert.Equal("pp-5", Promotions.SelectPopup()!.uniqueId);

        Tell("pp-4");
        // pp-4 is held back until its picture lies at the download path. A blank image of 4 by 4
        // written there is enough to let it show.
        Assert.False(show.CanShow());
        using var picture = new SkiaSharp.SKBitmap(4, 4);
        File.WriteAllBytes(DownloadManager.GeneratePath("promo_cabin.png"), picture.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100).ToArray());
        Assert.True(show.CanShow());
    }
}
