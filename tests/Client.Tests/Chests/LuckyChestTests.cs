/*
 * Plays the lucky chest popup in the running client against a test backend, and compares what the
 * client shows with what the server has stored. A test shows the popup, advances the stage until
 * it can be pressed, and uses keys by slot; Await then waits for what the answers bring about.
 * Lost, delayed or refused answers are arranged before the step whose call they are meant to meet,
 * so the order of these lines decides what a test proves.
 */
namespace Duzu.Tests;

public sealed class LuckyChestTests : OnlineLobby
{
    /// <summary>
    /// Slots count from zero in the order of the key components. ElementAt and First throw when a
    /// slot or its button is missing, so a wrong layout fails the test here.
    /// </summary>
    private void Use(int slot) =>
        play.Tap(PopupController.Instance.GetPopup(POPUPS.LUCKY_CHEST_POPUP, true)!.GetComponentsInChildren<LuckyViralKeyUI>()
            .ElementAt(slot).Object.Descendants(false).First(part => part.Name == "UseButton"));

    [Fact]
    public void Each_key_opens_a_lock_also_on_another_visit_and_the_last_one_the_chest_once()
    {
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        Assert.Contains("Lady Yellow", play.Texts);
        // One key is used alone and the popup closed, so the count has to outlast the visit: the
        // next one begins at 1/3.
        Use(1);
        stage.Advance(2);
        PopupController.Instance.TryClosingActivePopup();
        Await(() => UserController.Instance.User!.GetLuckyCardsAt(1) == 1);

        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        Assert.Equal("1/3", play.Text("FillText"));
        var before = Player.Coins;
        Lose("/viral/claim");
        Use(0);
        Use(2);
        // Nobody can leave before it has opened.
        PopupController.Instance.TryClosingActivePopup();
        Assert.True(IsShown(POPUPS.LUCKY_CHEST_POPUP));
        Await(() => play.Find("CollectButton") != null);
        // Opening pays nothing yet. The coins may rise only after CollectButton is tapped.
        Assert.Equal(before, Player.Coins);
        stage.Advance(1);
        Tap("CollectButton");
        Await(() => Player.Coins > before);
        stage.Advance(2);
        // The client's sum must equal the stored one, which would reveal winnings counted twice or
        // on one side only.
        Assert.Equal(Service<PlayerStore>().Find(Player.Pid)!.Coins, Player.Coins);
        Assert.InRange(Player.Coins - before, 800, 2500);
        Assert.Equal((2, "0/3"), (UserController.Instance.User!.LuckyMetaData.OpensLeft, play.Text("FillText")));
        Assert.Empty(ViralController.Instance.Keys);
    }

    [Fact]
    public void On_a_slow_line_the_last_key_opens_the_chest_too_and_a_receipt_leaves_what_was_won_to_collect()
    {
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        Use(1);
        stage.Advance(2);
        // The delay is set after the press, so the test relies on the claim being still unanswered
        // here.
        var first = Delay("/viral/claim");
        PopupController.Instance.TryClosingActivePopup();
        Await(() => first.IsGiven);
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        // The other two locks open while the answer to the first is held back.
        Use(0);
        Use(2);
        stage.Advance(3);
        first.Arrive();
        Await(() => play.Find("CollectButton") != null);
        FetchReceipt();
        // Read after the receipt, so that only what the tap brings is measured.
        var before = Player.Coins;
        Tap("CollectButton");
        Await(() => Player.Coins > before);
    }

    [Fact]
    public void A_chest_that_was_opened_again_while_its_keys_are_refused_can_be_closed()
    {
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        Refuse("/viral/claim", "row 7 is locked");
        var answer = Delay("/viral/claim");
        for (var slot = 0; slot < 3; slot++) Use(slot);
        Await(() => answer.IsGiven);
        // HidePopup is used because TryClosingActivePopup leaves the popup up while a full chest
        // is waiting to open.
        PopupController.Instance.HidePopup(POPUPS.LUCKY_CHEST_POPUP);
        stage.Advance(1);
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(3);
        answer.Arrive();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SOMETHING_WENT_WRONG")));
        stage.Advance(1);
        Tap("ContinueButton");
        Assert.Equal("0/3", play.Text("FillText"));
        PopupController.Instance.TryClosingActivePopup();
        Assert.False(IsShown(POPUPS.LUCKY_CHEST_POPUP));
    }

    [Fact]
    public void A_chest_whose_last_lock_opened_without_a_line_opens_when_its_back()
    {
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        for (var slot = 0; slot < 3; slot++) Use(slot);
        // The line goes down after the presses but before time passes. No slot is pressed again
        // later, so ContinueButton alone has to lead to the opened chest.
        Engine.Network.Pretended = Engine.Reachability.NotReachable;
        stage.Advance(4);
        Assert.Contains(LanguageManager.Instance.GetText("OFFLINE_MSG_TOKEN"), play.Texts);
        Engine.Network.Pretended = null;
        Tap("ContinueButton");
        Await(() => play.Find("CollectButton") != null);
    }

    [Fact]
    public void Three_keys_in_one_moment_open_the_chest_and_nothing_goes_on_loading()
    {
        var chest = LobbyEntries.Find("lucky_chest");
        Assert.Equal((1, true), (chest.Badge!(), chest.CanShowRedDot!()));
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        // No time passes between the presses, so all three uses fall into one moment.
        for (var slot = 0; slot < 3; slot++) Use(slot);
        Await(() => play.Find("CollectButton") != null);
        Assert.Equal((0, false), (chest.Badge(), chest.CanShowRedDot()));
        Assert.DoesNotContain(play.Find("Chest")!.Descendants(false), part => part.Name.Contains("Spinner", StringComparison.Ordinal));
    }

    [Fact]
    public void Midnight_brings_a_key_and_more_openings_to_who_has_the_game_open()
    {
        backend.Database.Change(() =>
        {
            // Three openings used today leave 0. The server's clock then moves while the client
            // stays signed in, so the receipts must bring 3 openings and a fourth key.
            var state = Service<PlayerStates>().Read<Backend.Chests.LuckyState>(Player.Pid);
            (state.opened, state.day) = (3, Backend.ServerTime.Today);
            Service<PlayerStates>().Save(state);
        });
        BeginAnew();
        Assert.Equal((0, 3), (Player.LuckyMetaData.OpensLeft, ViralController.Instance.Keys.Count));
        Backend.ServerTime.Ahead = TimeSpan.FromHours(13);
        for (var receipt = 0; receipt < 2; receipt++) FetchReceipt();
        Assert.Equal((3, 4), (Player.LuckyMetaData.OpensLeft, ViralController.Instance.Keys.Count));
    }

    [Fact]
    public void A_friend_gets_one_key_a_day()
    {
        var (friend, _) = Service<PlayerStore>().Create("", 0);
        backend.Database.Change(() => Service<Friendships>().Befriend(friend.Pid, Player.Pid));
        FriendController.Instance.Refresh();
        Await(() => FriendController.People.GetTotalFriendsCount() == 1);
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        stage.Advance(1);
        Tap("SendButton");
        Await(() => play.Texts.Contains("Send"));
        // The keys are on their way, and nobody says so.
        Lose("/viral/create", 99);
        play.Tap("SendAllButton");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("LIVESERVER_CONNECTION_ISSUE_TEXT")));
        stage.Advance(1);
        Tap("ContinueButton");
        // A count of zero ends the losses, so the second attempt gets its answer. Both attempts
        // together may leave only one stored key.
        Lose("", 0);
        play.Tap("SendAllButton");
        Await(() => play.Texts.Contains("Sent"));
        Assert.False(ViralController.HasViralSendCooldownExpired(FriendController.People.getFriendByPid(friend.Pid)!));
        Assert.Single(backend.Database.Query("SELECT id FROM luckyKeys WHERE sender = $pid", row => row.GetInt64(0), ("$pid", Player.Pid)));
    }
}
