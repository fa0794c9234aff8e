/*
 * Plays the referral programme through with the real back end and client together: the guided
 * tour, friends who join and play, rewards, reminders, codes and purchases. Begin has to come
 * first, as it puts the content in place and waits until the client has heard of it. Bring and
 * Play then act as another person directly on the back end, and the tests watch the client follow.
 * Owned is what the back end has stored and Shown what the client displays, so comparing both
 * tells whether a lost, late or repeated answer was counted twice or not at all.
 */
using Duzu.Backend.Referral;

namespace Duzu.Tests;

public sealed class ReferralProgrammeTests : OnlineLobby
{
    private static ReferralController Referral => ReferralController.Instance;
    /// <summary>
    /// The pattern matches whatever Of returns. It is there to name the result, so that both
    /// amounts come from one reading.
    /// </summary>
    private (long Blue, long Gold) Owned => Service<Orbs>().Of(Player.Pid) is var orbs ? (orbs.blueOrbs.free, orbs.goldOrbs.free) : default;
    private static (long Blue, long Gold) Shown => (ReferralController.Economy.blueOrbs.free, ReferralController.Economy.goldOrbs.free);

    private static ReferralBasePopup Popup => PopupController.Instance.GetPopup(POPUPS.REFERRAL_BASE_POPUP, true)!.GetComponent<ReferralBasePopup>()!;

    /// <summary>Lets the programme run, and waits until the game knows it.</summary>
    private void Begin()
    {
        // The content must be in place before the client connects. The client then learns of the
        // programme through messages, so Begin waits for two late signs of it: the made-up friend
        // in the list and the look of the premium pack.
        SetContent("referralProgramme", QuietDays.Shipped("referralProgramme"));
        Connect();
        Await(() => Referral.IsGrandmaInFriendOrder() && Referral.Store.PremiumLook != null);
    }

    private void Open()
    {
        Tap("friends");
        Tap("GoToReferral");
        Await(() => IsShown(POPUPS.REFERRAL_BASE_POPUP));
    }

    /// <param name="isLate">No reward's answer comes before the server has told of both.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void A_newcomer_is_led_through_it_and_buys_something_at_the_end(bool isLate)
    {
        Begin();
        Open();
        Tap("GotIt");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.HIGHLIGHT_FIRST_TARGET);
        stage.Advance(1);
        Tap("InviteButton");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.SHOW_GRANDMA_TOOLTIP);
        stage.Advance(1);
        Tap("TaskTab");
        Tap("NudgeButton");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.GRANDMA_COLLECT_REWARD);
        // Together with the delay below this makes collecting as unsteady as it gets: traffic
        // under this path is lost, and the answers about rewards are held back until Arrive.
        Lose("/user/vantor/");
        var answers = Delay(FeatureApiRoutes.CollectReward);
        // Grandma has two rewards, so 1 is left after the first tap and 0 after the second.
        foreach (var left in new[] { 1, 0 })
        {
            stage.Advance(1);
            play.Tap(Popup.TaskScreen.Grandma!.TopToCollect!.Object);
            // In the late run nothing is let through here, and both answers wait until after the
            // loop.
            if (!isLate) answers.Arrive();
            // The server tells how many there are while these still fly.
            for (; Referral.CountToCollect(Vantor.REFERRAL.GRANDMA_PID) > left; stage.Advance(.1)) Connect();
        }
        stage.Advance(1);
        answers.Arrive();
        // Both rewards together make 40 blue orbs, which is just the price of the cheapest blue
        // card. Buying it leaves 0 and brings 5 cash.
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.SHOW_STORE_TOOLTIP && Shown == (40, 0));
        stage.Advance(1);
        Tap("StoreTab");
        stage.Advance(1);
        // Read before the purchase, so that the 5 are counted from here.
        var cash = Player.Cash;
        play.Tap(Popup.StoreScreen.CheapestBlueCard!.BuyButton.Object);
        stage.Advance(1);
        Tap("PrimaryButton");
        Await(() => !Referral.Tour.IsFtueActive() && Shown == (0, 0));
        Assert.Equal((cash + 5, (0, 0)), (Service<PlayerStore>().Find(Player.Pid)!.Cash, Owned));
    }

    /// <summary>What the tour points at then stands elsewhere, and within reach.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void The_tour_goes_on_when_the_window_gets_another_shape(bool isBroad)
    {
        void Turn()
        {
            // The shape is turned over before it is applied, so a run that starts with true first
            // gets the tall window. Each later call swaps it, which makes every step of the tour
            // begin in another shape than the last one.
            isBroad = !isBroad;
            stage.Fit(isBroad ? new(1280, 720) : new(640, 1138));
            stage.Advance(1);
        }
        // Set before the first Fit, so that the stage's width follows the game's own rule for each
        // shape.
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        Begin();
        Turn();
        Open();
        Tap("GotIt");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.HIGHLIGHT_FIRST_TARGET);
        foreach (var id in new[] { "InviteButton", "TaskTab", "NudgeButton" })
        {
            Turn();
            Tap(id);
        }
        foreach (var left in new[] { 1, 0 })
        {
            Turn();
            play.Tap(Popup.TaskScreen.Grandma!.TopToCollect!.Object);
            // Waits for the count to fall before the next turn, as the second reward has to be the
            // top one by then.
            Await(() => Referral.CountToCollect(Vantor.REFERRAL.GRANDMA_PID) == left);
        }
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.SHOW_STORE_TOOLTIP);
        Turn();
        Tap("StoreTab");
        Turn();
        play.Tap(Popup.StoreScreen.CheapestBlueCard!.BuyButton.Object);
    }

    /// <summary>Who was brought by a friend is led to their tasks.</summary>
    [Fact]
    public void Newcomers_are_led_through_it_from_the_ladder_on_also_when_they_come_for_tasks()
    {
        Begin();
        // Although the tasks are asked for, the tour must pass through the ladder's first target
        // and the invite button before it points at Grandma.
        Referral.ShowPopup("test", PopupTabType.TASK);
        stage.Advance(1);
        Tap("GotIt");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.HIGHLIGHT_FIRST_TARGET);
        stage.Advance(1);
        Tap("InviteButton");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.SHOW_GRANDMA_TOOLTIP);
    }

    /// <summary>Somebody younger comes by the player's code.</summary>
    private string Bring()
    {
        var newcomer = Service<PlayerStore>().Create("IN", 0);
        // The column counts milliseconds, so this makes the newcomer a minute younger than they
        // were created. A code counts for somebody younger than its owner, and without the shift
        // both accounts could be about the same age.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = created + 60000 WHERE pid = $pid", ("$pid", newcomer.Player.Pid)));
        // The newcomer has no client here, so their code is sent straight to the back end with
        // their own token. A refusal by status ends the test at once instead of letting a later
        // wait run out.
        using var http = new HttpClient();
        using var form = new FormUrlEncodedContent(new Dictionary<string, string>
        {
            ["pid"] = newcomer.Player.Pid, ["access_token"] = newcomer.Token, ["type"] = "3",
            ["code"] = backend.Database.Change(() => Service<PlayerCodes>().Of(Player.Pid)),
        });
        http.Send(new(HttpMethod.Post, backend.Address + "/earn/chips") { Content = form }).EnsureSuccessStatusCode();
        return newcomer.Player.Pid;
    }

    private void Play(string pid, int games)
    {
        for (var i = 0; i < games; i++)
        {
            // Each game gets a room of its own, so that no bet is settled in a room already used.
            // Take comes before Settle, which closes the bet of the same room.
            var room = $"{Guid.NewGuid()}";
            Service<Bets>().Take(room, [pid], 100);
            Service<Bets>().Settle(room, [new(pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, false, 0)]);
        }
    }

    [Fact]
    public void Who_comes_by_the_code_and_plays_brings_both_their_rewards_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        // News can be pushed to a player who is present at the router. Without this wait the
        // friend could play too early, and the test would not show that the player is told
        // unasked.
        Await(() => Service<Backend.Presence.Routers>().IsPresent(Player.Pid));
        // Marks the tour as seen, so that it doesn't lead the player while the test opens tabs
        // itself.
        DuzuCache.IsReferralFtueVisited = true;
        var friend = Bring();
        Play(friend, 1);
        // The player is told at once, without asking.
        Await(() => Referral.Invites.GetNewFriendsJoinedCount() == 1 && Referral.NewFriends.Any());
        Lose("/user/vantor/");
        // The first friend on the ladder brings 50 blue orbs. The claim must come to that once,
        // even though traffic for it is lost.
        Log.Watch(Referral.ClaimReward());
        Await(() => Referral.Invites.GetNewFriendsJoinedCount() == 0 && Shown == (50, 0));
        // After the restart the client asks anew. One friend in the progress, none new, and 50 on
        // both sides show that the claim was stored and isn't offered again.
        RestartBackend();
        Connect();
        Assert.Equal((1, 0, (50L, 0L), (50L, 0L)), (Referral.Invites.GetInviteProgress(), Referral.Invites.GetNewFriendsJoinedCount(), Owned, Shown));

        // With the one game from before this makes 5, which completes "play5" and leaves one
        // reward to collect.
        Play(friend, 4);
        Await(() => Referral.CountToCollect(friend) == 1);
        // What is the friend's own came by itself.
        Assert.Equal(20, Service<Orbs>().Of(friend).blueOrbs.free);
        Referral.ShowPopup("test", PopupTabType.TASK);
        stage.Advance(2);
        Lose("/user/vantor/");
        Log.Watch(Referral.Collect(Popup.InviteScreen.InviteButton, friend, "play5", Popup.Frame, Popup));
        // 50 from the ladder and 40 for the task.
        Await(() => Shown == (90, 0));
        RestartBackend();
        Connect();
        // Ten games by now, yet the task brings nothing more: the player stays at 90 and the
        // friend at 20.
        Play(friend, 5);
        Assert.Equal((0, (90L, 0L), (90L, 0L), 20L), (Referral.CountToCollect(friend), Owned, Shown, Service<Orbs>().Of(friend).blueOrbs.free));
    }

    [Fact]
    public void A_friends_task_counts_once_although_the_server_tells_of_it_before_it_answers()
    {
        Begin();
        DuzuCache.IsReferralFtueVisited = true;
        var friend = Bring();
        Play(friend, 5);
        Await(() => Referral.CountToCollect(friend) == 1);
        Referral.ShowPopup("test", PopupTabType.TASK);
        stage.Advance(2);
        var answer = Delay(FeatureApiRoutes.CollectReward);
        var collected = Referral.Collect(Popup.InviteScreen.InviteButton, friend, "play5", Popup.Frame, Popup);
        // IsGiven means that the back end has answered while the client hasn't heard it.
        // Connecting now brings a state in which the task is already collected, and the held
        // answer comes on top of it. Adding one for each would give 2.
        Await(() => answer.IsGiven);
        Connect();
        answer.Arrive();
        Await(() => collected.IsCompleted);
        Assert.Equal(1, Referral.GetFriendTasksInfo(friend).Completed);
    }

    [Fact]
    public void Who_came_and_played_while_the_line_was_away_is_named_and_brings_what_they_should()
    {
        Begin();
        DuzuCache.IsReferralFtueVisited = true;
        // Cuts the line before the friend comes, so nothing can be pushed. The popup has to bring
        // in both the new friend and the finished task when it is opened.
        RestartBackend();
        var friend = Bring();
        Play(friend, 5);
        Referral.ShowPopup("test", PopupTabType.INVITE);
        Await(() => IsShown(POPUPS.REFERRAL_FRIENDS_JOINED));
        Assert.Equal([friend], Referral.NewFriends.Select(one => one.Pid));
        Assert.Equal(1, Referral.CountToCollect(friend));
    }

    [Fact]
    public void A_friend_whose_account_is_gone_counts_on_the_ladder()
    {
        Begin();
        DuzuCache.IsReferralFtueVisited = true;
        var friend = Bring();
        Play(friend, 1);
        // The friend is deleted after the game that made them count, and before the player has
        // claimed anything. The 50 orbs for the first friend must still come.
        Service<PlayerStore>().Delete(friend);
        Connect();
        Referral.ShowPopup("test", PopupTabType.INVITE);
        Await(() => Shown == (50, 0));
    }

    [Fact]
    public void In_a_broad_window_a_friends_tasks_take_the_place_of_the_made_up_ones()
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1280, 720));
        Begin();
        (DuzuCache.IsReferralFtueVisited, DuzuCache.IsReferralInviteButtonClicked) = (true, true);
        // Reminding Grandma makes her two rewards ready, as the tour's nudge does.
        Referral.SendNudgeToFriend(Vantor.REFERRAL.GRANDMA_PID);
        Referral.ShowPopup("test", PopupTabType.TASK);
        stage.Advance(2);
        Play(Bring(), 1);
        foreach (var left in new[] { 1, 0 })
        {
            // A real friend has come in the meantime, but Grandma's card must stay open as long as
            // she has something to collect.
            Assert.True(Popup.TaskScreen.Grandma!.IsExpanded);
            play.Tap(Popup.TaskScreen.Grandma!.TopToCollect!.Object);
            Await(() => Referral.CountToCollect(Vantor.REFERRAL.GRANDMA_PID) == left);
            stage.Advance(1);
        }
        // With her rewards gone, the next message from the server takes her card away, and the
        // chosen place must go over to the friend's tasks.
        Vantor.VantorController.Instance.SendVantorServiceConnect();
        Await(() => Popup.TaskScreen.Grandma == null);
        stage.Advance(1);
        Assert.Contains("Catch 10 pawns", play.Find("Chosen")!.GetComponentsInChildren<Label>().Select(label => label.Text));
    }

    [Fact]
    public void When_each_friend_was_reminded_nobody_is_left_for_the_bell_of_all()
    {
        Begin();
        DuzuCache.IsReferralFtueVisited = true;
        string[] friends = [Bring(), Bring()];
        foreach (var friend in friends) Play(friend, 1);
        // The list fills through messages, so both friends must have arrived before the popup
        // builds its cards.
        Await(() => friends.All(Referral.GetFriendOrder().Contains));
        Referral.ShowPopup("test", PopupTabType.TASK);
        stage.Advance(2);
        var all = play.Find("NudgeAllButton")!.GetComponent<Button>()!;
        // The cards are copied into an array first, as the clicks change them. The bell of all
        // must still work before each click, since the card at hand hasn't been reminded yet, and
        // stop after the last one.
        foreach (var card in Popup.TaskScreen.Object.GetComponentsInChildren<TaskGroupCard>().ToArray())
        {
            Assert.True(all.Interactable);
            card.NudgeButton.Click();
        }
        Assert.False(all.Interactable);
    }

    [Fact]
    public void Who_has_nothing_left_to_do_is_not_waited_for_by_the_bell_of_all()
    {
        Begin();
        DuzuCache.IsReferralFtueVisited = true;
        string[] friends = [Bring(), Bring()];
        // All but one of the first one's tasks have brought the player something, and that one is done.
        backend.Database.Change(() =>
        {
            // A friend has six tasks. Five are marked as collected here, which leaves "play5", and
            // the five games below complete it. The state is read, changed and saved within one
            // change of the database, before any game is settled.
            var state = Service<PlayerStates>().Read<ReferralProgrammeState>(Player.Pid);
            state.collected[friends[0]] = ["win3", "capture10", "home12", "invite1", "buy1"];
            Service<PlayerStates>().Save(state);
        });
        Play(friends[0], 5);
        Play(friends[1], 1);
        Await(() => friends.All(Referral.GetFriendOrder().Contains) && Referral.CountToCollect(friends[0]) == 1);
        Referral.ShowPopup("test", PopupTabType.TASK);
        stage.Advance(2);
        var all = play.Find("NudgeAllButton")!.GetComponent<Button>()!;
        var cards = Popup.TaskScreen.Object.GetComponentsInChildren<TaskGroupCard>().Where(card => card.NudgeButton.Object.IsActive).ToArray();
        Assert.Equal(2, cards.Length);
        // The second friend is reminded and the first isn't, so the bell of all still has somebody
        // to ring for.
        cards[1].NudgeButton.Click();
        Assert.True(all.Interactable);
        // The card is opened first so that its reward can be clicked. Collecting it leaves the
        // first friend without a task in progress: their own bell disappears, and the bell of all
        // stops as well.
        cards[0].SetExpanded(true, isAnimated: false);
        cards[0].TopToCollect!.Click();
        Await(() => Referral.GetFriendTasksInfo(friends[0]).InProgressTasks.Count == 0);
        stage.Advance(3);
        Assert.Equal((false, false), (all.Interactable, cards[0].NudgeButton.Object.IsActive));
    }

    [Fact]
    public void Who_could_not_be_reminded_can_be_reminded_again()
    {
        Begin();
        // The reminder is marked when it is sent and has to be unmarked when the server refuses
        // it. Otherwise the friend would count as reminded without having heard anything.
        Refuse(SendClevertapEvent.Path, "ERROR_CLAIM_LB_MSG");
        Referral.SendNudgeToFriend("somebody");
        Await(() => !Referral.IsNudged("somebody"));
        Assert.Contains(LanguageManager.Instance.GetText("ERROR_CLAIM_LB_MSG"), play.Texts);
    }

    [Theory, InlineData(true, "INVALID_REFERRAL_CODE_TEXT"), InlineData(false, "WRONG_CODE_MESSAGE")]
    public void Whose_code_is_refused_reads_why(bool isSomebodys, string reason)
    {
        var younger = Service<PlayerStore>().Create("IN", 0).Player.Pid;
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = created + 60000 WHERE pid = $pid", ("$pid", younger)));
        // Two refusals with different texts: the code of a real account that is a minute younger
        // than the player, and "NOB0000", which the test expects to belong to nobody.
        Log.Watch(ReferralTaskController.OnBecomeRefereeAction(isSomebodys ? backend.Database.Change(() => Service<PlayerCodes>().Of(younger)) : "NOB0000"));
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText(reason)));
    }

    [Fact]
    public void Who_was_brought_types_the_code_there_and_has_tasks_in_its_place()
    {
        Begin();
        DuzuCache.IsReferralFtueVisited = true;
        var friend = Service<PlayerStore>().Create("IN", 0).Player;
        // The other way round from Bring: here the owner of the code is made a minute older, so
        // that the player may use it.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = created - 60000 WHERE pid = $pid", ("$pid", friend.Pid)));
        Referral.ShowPopup("test", PopupTabType.TASK);
        stage.Advance(1);
        Tap("CodeField");
        play.Type(backend.Database.Change(() => Service<PlayerCodes>().Of(friend.Pid)));
        Tap("ArrowButton");
        Await(() => Referral.Tasks.GetMyPendingTasksCount() == 6);
        stage.Advance(2);
        // The coins for the code.
        play.Tap(PopupController.Instance.GetPopup(POPUPS.GRANT_ITEM_POPUP, true)!.Descendants(false).First(item => item.Name == "CollectButton"));
        stage.Advance(5);
        Assert.Contains("Catch 10 pawns", play.Texts);
        // Five games finish one of the player's own six tasks, which leaves 5 and brings 20 blue
        // orbs without collecting.
        Play(Player.Pid, 5);
        Await(() => Referral.Tasks.GetMyPendingTasksCount() == 5);
        Await(() => Shown == (20, 0));
        // It's told as soon as the lobby is free, by the name of the place: who has played may never have been there.
        PopupController.Instance.HidePopup(Popup.PopupComponent);
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Contains("Bring a friend",
            PopupController.Instance.GetPopup(POPUPS.SEQUENTIAL_GRANT_POPUP, true)!.GetComponentsInChildren<Label>().Select(label => label.Text));
    }

    /// <summary>The back end's file has another price while the player is still asked.</summary>
    [Fact]
    public void Nobody_pays_more_orbs_than_they_were_asked_for()
    {
        Begin();
        backend.Database.Change(() => Service<Orbs>().Add(Player.Pid, blue: 100));
        Connect();
        var pack = Referral.Store.GetCheapestCashRewardPackId(Vantor.VANTOR_ECONOMY.BLUE_ORBS);
        var price = Referral.Store.PriceOf(pack).Amount;
        void Buy() => Log.Watch(Referral.Buy(AnyButton, pack, AnyButton.Frame));
        Buy();
        stage.Advance(1);
        // The text to replace holds the price together with its closing brace, so that a longer
        // number doesn't match. Had nothing matched, the price would stay as it was and the
        // comparison with 90 below would fail.
        SetContent("referralProgramme", QuietDays.Shipped("referralProgramme").Replace($"\"blueOrbs\": {price} }}", "\"blueOrbs\": 90 }"));
        Connect();
        // Agrees to the old price after the server has gone over to 90. Nothing may be taken, so
        // 100 stay, and the client must know the new price.
        Tap("PrimaryButton");
        ReadChange();
        Assert.Equal((100, 90), (Owned.Blue, Referral.Store.PriceOf(pack).Amount));
        // Now the player is asked for 90, and agreeing leaves 100 - 90 = 10.
        Buy();
        Tap("PrimaryButton");
        Await(() => Owned.Blue == 10);
    }

    [Fact]
    public void The_same_can_be_bought_again_after_a_lost_answer()
    {
        Begin();
        backend.Database.Change(() => Service<Orbs>().Add(Player.Pid, blue: 100));
        Connect();
        var (pack, button) = (Referral.Store.GetCheapestCashRewardPackId(Vantor.VANTOR_ECONOMY.BLUE_ORBS), AnyButton);
        void Buy()
        {
            Log.Watch(Referral.Buy(button, pack, button.Frame));
            stage.Advance(1);
            Tap("PrimaryButton");
        }
        // The pack costs 40 of the 100. The back end carries out the purchase although its answer
        // is lost, and the client must still come to show 60.
        GoUnheard("/onPurchase", Buy);
        Await(() => Shown == (60, 0));
        // This one is paid for.
        Buy();
        // Both waits are needed before reading Owned. A request still on its way could take
        // another 40 after the comparison had passed.
        Await(() => !Utils.IsBusy(button.Object));
        Await(AllIsAnswered);
        Assert.Equal((60, 0), Owned);
        // Once the client has caught up, the next purchase is a new one and takes 40 again: 60 -
        // 40 = 20.
        Connect();
        Buy();
        Await(() => Owned == (20, 0));
    }
}
