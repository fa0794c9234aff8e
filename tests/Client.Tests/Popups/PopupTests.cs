/*
 * Tests how popups share the screen: their stack, the back key, fingers and keyboard, the queue
 * and what shows itself in the lobby. The constructor puts a bare PopupPool into the scene, and
 * most tests then fill it with Message, which prepares a generic popup without showing it. A
 * higher Id means further in front, and the dusk, the OverLay, belongs to the topmost popup that
 * isn't a mere notice. Tests of the lobby go through ComeIntoLobby and set UserOnlineLoginComplete
 * themselves, because nothing shows itself before that.
 */
namespace Duzu.Tests;

public sealed class PopupTests : ClientWorld
{
    private const string Pool = """
        <object component="PopupPool" w="*" h="*">
          <object id="popupParents_" w="*" h="*"/>
          <object id="popupParents_" w="*" h="*"/>
          <object id="popupParents_" w="*" h="*"/>
          <object id="popupParents_" w="*" h="*"/>
        </object>
        """;

    private readonly PopupController popups_;

    public PopupTests()
    {
        // The pool has to be in the scene before the first popup is made. The builder returns no
        // objects, so scenes can be changed without loading what they contain.
        Views.Read(Pool).MoveTo(stage.Scenes.Active);
        popups_ = PopupController.Instance;
        _ = SceneController.Instance;
        stage.Scenes.Builder = _ => [];
        stage.Scenes.LoadAsync("LoadingScene");
        stage.Step(.02);
    }

    private static PopupComponent Of(SceneObject? popup) => popup!.GetComponent<PopupComponent>()!;

    /// <summary>
    /// Gives each message its title as its own name, so listeners can tell them apart by
    /// POPUPS.Hash(title). The score orders it in the queue. Calling this again before the first is
    /// shown yields another popup, not the same one.
    /// </summary>
    private SceneObject Message(string title, Action? onHide = null, int score = 0)
    {
        var popup = popups_.GetGenericPopup()!;
        var content = popup.GetComponent<PopUp>()!;
        content.SetContent(title, "text");
        content.ButtonEnabler(true, true, false, false, false, false, false, false);
        Of(popup).SetCustomPopUpName(title);
        Of(popup).UpdateShowPriorityScore(QueueShowPriority.LOW, score);
        Of(popup).SetHideCallBack(onHide);
        return popup;
    }

    [Fact]
    public void Popups_stack_and_the_back_key_closes_the_top_one()
    {
        var (a, b, c) = (Message("a"), Message("b"), Message("c"));
        foreach (var popup in new[] { a, b, c }) Assert.True(popups_.ShowPopup(popup));
        // It's open already, so it isn't shown a second time.
        Assert.False(popups_.ShowPopup(c));
        Assert.True(Of(a).Id < Of(b).Id && Of(b).Id < Of(c).Id);
        Assert.Equal([false, false, true], new[] { a, b, c }.Select(p => Of(p).OverLay!.GetComponent<Shape>()!.Enabled));
        // Closing the lowest one leaves the order above it alone.
        popups_.HidePopup(a);
        Of(c).HideOnBackButton = false;
        // The key counts as handled although the popup refuses to close, so it doesn't reach b
        // below it. Only an empty stack makes the answer false.
        Assert.True(popups_.TryClosingActivePopup());
        Assert.True(Of(c).IsActive);
        Of(c).HideOnBackButton = true;
        popups_.TryClosingActivePopup();
        Assert.True(Of(b).OverLay!.GetComponent<Shape>()!.Enabled);
        popups_.TryClosingActivePopup();
        Assert.False(popups_.TryClosingActivePopup());
        Assert.Equal(0, popups_.StackCount);
    }

    [Fact]
    public void A_popup_that_closes_lets_go_of_fingers_and_keyboard()
    {
        var (screen, pressed) = (new TestStage(stage), 0);
        ActionShowGenericPopup.Create("a", "b", isToken: false).RunAction();
        stage.Advance(.5);
        var button = stage.Scenes.FindComponent<PopUp>()!.ContinueButton;
        button.Clicked += () => pressed++;
        // The finger goes down on the button and stays there while the key closes the popup. The
        // pool then hands out the same popup for the next message, so a press that was kept would
        // click a button the player never chose.
        screen.Press("ContinueButton");
        screen.Press(Key.Escape);
        // The same popup says the next thing while the finger is still there.
        ActionShowGenericPopup.Create("c", "d", isToken: false).RunAction();
        stage.Advance(.5);
        Assert.Equal(SelectionState.Normal, button.State);
        stage.Inputs.Up(button.Frame.Position);
        stage.Advance(.1);
        Assert.Equal((0, 1), (pressed, popups_.StackCount));

        var (popup, field) = Form();
        field.Focus();
        // Hides the form while its field has the focus. The letter must not reach the field, and
        // the key must close the message below, which is the one popup left on the stack.
        popups_.HidePopup(popup);
        screen.Type("x");
        screen.Press(Key.Escape);
        Assert.Equal(("", 0), (field.Text, popups_.StackCount));
    }

    /// <summary>
    /// Builds a popup with a text field by hand and waits half a second, so that it has finished
    /// opening before the field is used.
    /// </summary>
    private (SceneObject Popup, TextField Field) Form()
    {
        var popup = Views.Read("<popup component='PopupComponent'><panel id='Content'><field name='Code'/></panel></popup>");
        popup.SetParent(popups_.GetCanvasParent(CanvasType.MainCanvas), false);
        popups_.ShowPopup(popup);
        stage.Advance(.5);
        return (popup, popup.GetComponentInChildren<TextField>()!);
    }

    [Theory, InlineData(true, ""), InlineData(false, "sent")]
    public void A_message_takes_the_keyboard_from_a_popup_below_it_but_a_toast_does_not(bool isMessage, string heard)
    {
        var (screen, field, sent) = (new TestStage(stage), Form().Field, "");
        // Enter submits only while the field has the keyboard, so an empty result means the
        // message took it away.
        field.Submitted += _ => sent += "sent";
        field.Focus();
        if (isMessage) ActionShowGenericPopup.Create("a", "b", isToken: false).RunAction();
        else popups_.ShowToast("saved");
        stage.Advance(.5);
        screen.Press(Key.Enter);
        Assert.Equal(heard, sent);
    }

    [Theory, InlineData(true, 0), InlineData(false, 1)]
    public void A_message_takes_the_finger_from_what_it_covers_but_a_toast_does_not(bool isMessage, int presses)
    {
        var (screen, pressed) = (new TestStage(stage), 0);
        screen.ShowXml("<shape name='Prize' component='Button' at='center' w='400' h='400'/>");
        screen.Find<Button>("Prize").Clicked += () => pressed++;
        // The finger is already down when the message or the toast appears. Only the release
        // decides whether it was a click, and the message must have cancelled it by then.
        screen.Press("Prize");
        if (isMessage) ActionShowGenericPopup.Create("a", "b", isToken: false).RunAction();
        else popups_.ShowToast("saved");
        stage.Advance(.2);
        stage.Inputs.Up(default);
        stage.Advance(.1);
        Assert.Equal(presses, pressed);
    }

    [Fact]
    public void A_double_click_that_a_message_comes_into_presses_nothing_there()
    {
        var screen = new TestStage(stage);
        screen.ShowXml("<shape component='Button' w='*' h='*'/>");
        void Say() => ActionShowGenericPopup.Create("a", "b", isToken: false).RunAction();
        Say();
        stage.Advance(.5);
        // Remembers where the button appears, so that both clicks of the double click hit that
        // very spot. The message itself is closed again first.
        var place = stage.Scenes.FindComponent<PopUp>()!.ContinueButton.Frame.WorldBounds.Center;
        screen.Press(Key.Escape);
        stage.Advance(.5);
        // The first click begins on the button beneath and the message comes in between. The
        // second one lands on the message's own button about .2 seconds after it appeared, too
        // soon to be meant, so the message stays.
        stage.Inputs.Down(place);
        stage.Step(.02);
        Say();
        stage.Advance(.08);
        stage.Inputs.Up(place);
        stage.Advance(.1);
        screen.Tap(place);
        Assert.Equal(1, popups_.StackCount);
        // What comes later is meant.
        stage.Advance(.3);
        screen.Tap(place);
        Assert.Equal(0, popups_.StackCount);
    }

    /// <summary>The popup comes just as the player presses something else.</summary>
    [Theory, InlineData(.2, true), InlineData(.4, false)]
    public void A_press_beside_a_popup_counts_when_it_can_have_been_seen(double after, bool staysOpen)
    {
        popups_.ShowPopup(POPUPS.EXIT_CONFIRMATION);
        stage.Advance(after);
        // Places are measured from the middle of the screen, so half its size less 20 lies just
        // inside a corner, beside the popup.
        var corner = stage.ScreenSize / 2 - new System.Numerics.Vector2(20);
        stage.Inputs.Down(corner);
        stage.Advance(.15);
        stage.Inputs.Up(corner);
        stage.Advance(.1);
        Assert.Equal(staysOpen, popups_.IsActive(POPUPS.EXIT_CONFIRMATION));
    }

    /// <summary>Without a connection their button is no way out.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_press_beside_rewards_collects_them_and_closes_them_when_that_fails(bool isGreeting)
    {
        var (screen, corner) = (new TestStage(stage), stage.ScreenSize / 2 - new System.Numerics.Vector2(20));
        var (asked, answer) = (0, new TaskCompletionSource());
        // Stands in for collecting that takes a while and ends with the button usable again. It
        // never hides the popup itself, so the closing at the end is the popup's own doing.
        async Task Collect(Button button)
        {
            asked++;
            button.Interactable = false;
            await answer.Task;
            button.Interactable = true;
        }
        if (isGreeting) UserRewardsPopUp.Show(new() { Coin = 5 }, new("HELLO", "REWARDS", "COLLECT_TEXT"), (button, _) => Collect(button));
        else ActionShowUncollectedRewardPopup.Create([new(TokkaraPassReward.RewardType.coins, 5)], new(), Collect).RunAction();
        stage.Advance(.1);
        // Only .1 seconds after the popup came, a tap beside it does nothing yet. A second later
        // it collects, and the next tap finds the button disabled, so nothing is asked twice and
        // the popup waits for the answer.
        screen.Tap(corner);
        Assert.Equal((0, 1), (asked, popups_.StackCount));
        stage.Advance(1);
        screen.Tap(corner);
        screen.Tap(corner);
        Assert.Equal((1, 1), (asked, popups_.StackCount));
        answer.SetResult();
        stage.Advance(.1);
        Assert.Equal((1, 0), (asked, popups_.StackCount));
    }

    [Fact]
    public void What_is_open_already_comes_to_the_front_when_its_asked_for()
    {
        var hasClosed = false;
        var rules = popups_.CreateAndGetPopup(POPUPS.RULES_INFO_POPUP);
        popups_.ShowPopup(rules, upDateAction: () => hasClosed = true);
        var message = Message("a");
        popups_.ShowPopup(message);
        // Asking again doesn't make a second popup but raises the open one: it gets a higher Id
        // than the message and takes over the dusk. The callback from its first showing must
        // survive this and is heard when it closes.
        ActionShowPopup.Create(POPUPS.RULES_INFO_POPUP).RunAction();
        Assert.True(popups_.IsOnTop(rules!) && Of(rules).Id > Of(message).Id);
        Assert.Equal([true, false], new[] { rules, message }.Select(p => Of(p).OverLay!.GetComponent<Shape>()!.Enabled));
        popups_.TryClosingActivePopup();
        Assert.Equal((true, 1), (hasClosed, popups_.StackCount));
    }

    [Fact]
    public void A_banner_takes_the_dusk_from_no_popup()
    {
        var popup = Message("a");
        popups_.ShowPopup(popup);
        // The banner opens after the message and lies in front, yet the popup keeps its overlay.
        OnlineNudgeInPrivateGamePopup.Show(showToast: true);
        stage.Advance(1);
        Assert.True(popups_.IsActive(POPUPS.PRIVATE_ONLINE_NUDGE));
        Assert.True(Of(popup).OverLay!.GetComponent<Shape>()!.Enabled);
    }

    [Fact]
    public void A_popup_may_open_another_or_close_itself_while_it_opens()
    {
        var (a, b, empty) = (Message("a"), Message("b"), Message("empty"));
        // Both run in the middle of ShowPopup. The first puts b on the stack while a is still
        // opening, and b must still end up above it. The second is gone before its showing is
        // finished, so listeners hear only that it was hidden and never that it was shown.
        Of(a).AddShowDelegate(() => popups_.ShowPopup(b));
        Of(empty).AddShowDelegate(() => popups_.HidePopup(empty));
        var told = new List<bool>();
        popups_.OnPopUpViewStateChangedEvent.Add((_, isShown, hash) => { if (hash == POPUPS.Hash("empty")) told.Add(isShown); });
        popups_.ShowPopup(a);
        popups_.ShowPopup(empty);
        Assert.Equal([false], told);
        Assert.True(Of(a).Id < Of(b).Id);
        // Takes away b, the topmost, as the one that closed itself left nothing on the stack.
        popups_.TryClosingActivePopup();
        Assert.Equal((true, false, 1), (Of(a).IsActive, Of(b).IsActive, popups_.StackCount));
    }

    [Fact]
    public void Who_waits_for_a_free_screen_waits_for_a_popup_that_is_still_being_made()
    {
        int[] wanted = [POPUPS.RULES_INFO_POPUP, POPUPS.EXIT_CONFIRMATION];
        // Both steps wait for the same condition. The first begins to load its popup, and while
        // that isn't on the screen yet the condition must already be false, or the second would
        // come at the same time.
        foreach (var popup in wanted)
            ActionController.Instance.RunActionOnCondition(ActionShowPopup.Create(popup, isUserTriggered: false), popups_.NoPopupToBeShown);
        stage.Advance(1);
        Assert.Equal([true, false], wanted.Select(popups_.IsActive));
        popups_.HidePopup(wanted[0]);
        stage.Advance(1);
        Assert.Equal([false, true], wanted.Select(popups_.IsActive));
    }

    [Fact]
    public void A_question_that_is_taken_back_while_it_waits_never_comes()
    {
        // With this limit popups come one after the other, so the question has to wait behind the
        // first.
        UserController.Instance.SetCurrentUser(new() { MaxPopUpPerLobbyVisit = 2 });
        var first = Message("first");
        popups_.ShowPopup(first);
        var question = ActionShowGenericPopup.Create("a", "b", isToken: false);
        question.UpdatePopUpProps("QUESTION", 0, 0, true);
        question.RunAction();
        Assert.Equal(1, popups_.ShowQueueCount);
        question.Withdraw();
        // The popup in front is destroyed and not hidden, which must free the screen as well. What
        // was withdrawn is then neither shown nor left in the queue.
        first.Destroy();
        stage.Advance(3);
        Assert.True(popups_.NoPopupToBeShown());
    }

    [Fact]
    public void A_popup_of_the_scene_before_can_be_shown_once_more_by_who_holds_it()
    {
        _ = popups_.CreateAndGetPopup(POPUPS.RULES_INFO_POPUP);
        var held = popups_.CreateAndGetPopup(POPUPS.EXIT_CONFIRMATION)!;
        // Clears away the popups as when a scene ends. Whoever still holds one can show it, and it
        // must not vanish while it's open. Once hidden it's destroyed, so showing it again gives
        // false and leaves the stack empty.
        popups_.HandleAllPopupDestroy();
        popups_.ShowPopup(held);
        stage.Advance(3);
        Assert.True(Of(held).IsActive);
        popups_.HidePopup(held);
        stage.Step(.02);
        Assert.Equal((false, false, 0), (held.Exists(), popups_.ShowPopup(held), popups_.StackCount));
    }

    [Fact]
    public void A_popup_can_be_closed_whatever_fails_around_it()
    {
        var popup = Message("broken");
        // Both the popup's own content and a listener throw while it's being shown. ShowPopup must
        // still report success and put it on the stack, or the player couldn't close it with the
        // back key.
        Of(popup).AddShowDelegate(() => throw new InvalidOperationException("content"));
        popups_.OnPopUpViewStateChangedEventForLobby.Add((_, _, _) => throw new InvalidOperationException("lobby"));
        Assert.True(popups_.ShowPopup(popup));
        Assert.True(popups_.TryClosingActivePopup());
        Assert.False(Of(popup).IsActive);
    }

    [Fact]
    public void A_callback_that_opens_a_message_gets_one_of_its_own()
    {
        var heard = new List<string>();
        var first = popups_.GetGenericPopup()!;
        void Next()
        {
            heard.Add("first");
            var next = popups_.GetGenericPopup()!;
            // The first popup is still busy with its callback, so it mustn't be handed out again
            // yet: the new message would overwrite the one that is closing.
            Assert.NotSame(first, next);
            popups_.ShowPopup(next, upDateAction: () => heard.Add("second"));
        }
        popups_.ShowPopup(first, upDateAction: Next);
        popups_.HidePopup(first);
        // Hiding it twice changes nothing and doesn't repeat the callback. By now the first is
        // free, so the pool gives out that one again, while the second is still open.
        Assert.False(popups_.HidePopup(first));
        Assert.Equal(["first"], heard);
        Assert.Same(first, popups_.GetGenericPopup());
    }

    [Theory]
    [InlineData(0, new[] { "five", "seven", "nine" })]
    [InlineData(2, new[] { "nine" })]
    public void The_queue_shows_all_at_once_or_one_after_the_other(int most, string[] shown)
    {
        // A limit of 0 shows all at once, in rising score, so that the highest ends on top. With 2
        // they come singly, highest first, and each closing brings the next. All three come here
        // even so.
        UserController.Instance.SetCurrentUser(new() { MaxPopUpPerLobbyVisit = most });
        popups_.AutoQueueShowDone = false;
        // Queued in an order that is neither rising nor falling, so the result can only come from
        // the scores.
        foreach (var (name, score) in new[] { ("five", 5), ("nine", 9), ("seven", 7) })
            Assert.True(popups_.QueueForShow(Message(name, score: score), null, true));
        var order = new List<string>();
        popups_.OnPopUpViewStateChangedEvent.Add((_, isShown, hash) =>
        {
            if (isShown) order.Add(new[] { "five", "seven", "nine" }.Single(n => POPUPS.Hash(n) == hash));
        });
        popups_.StartQueuedLobbyPopUpShow(false);
        stage.Advance(3);
        Assert.Equal(shown, order);
        for (var i = 0; i < 3; i++)
        {
            popups_.TryClosingActivePopup();
            stage.Advance(2);
        }
        Assert.Equal(3, order.Count);
        if (most > 0) Assert.Equal(["nine", "seven", "five"], order);
        Assert.True(popups_.NoPopupToBeShown());
    }

    [Fact]
    public void What_the_player_opens_while_it_waits_has_had_its_turn()
    {
        UserController.Instance.SetCurrentUser(new() { MaxPopUpPerLobbyVisit = 2 });
        var (quest, told) = (Message("quest"), new List<string>());
        Of(quest).SetHideCallBack(() => told.Add("closed"));
        popups_.QueueForShow(quest, shown => told.Add($"shown {shown}"), true);
        // The player's own showing counts for the queue: its callback hears true, once and before
        // the popup closes. After that the queue must not bring the same popup again.
        popups_.ShowPopup(quest);
        popups_.TryClosingActivePopup();
        stage.Advance(3);
        Assert.Equal("shown True, closed", string.Join(", ", told));
        Assert.True(popups_.NoPopupToBeShown());
    }

    /// <summary>
    /// One thing that wants to show itself in the lobby. Wants may throw and Make may return null,
    /// so tests can let either go wrong, and Told notes the number of each that was shown.
    /// </summary>
    private sealed record Offer(int Priority, Func<bool> Wants, Func<SceneObject?> Make, List<string> Told, bool Sells = false) : ILobbyAutoShow
    {
        /// <summary>
        /// What sells gets the negative number, so that it can share a priority with another offer
        /// and still be told apart.
        /// </summary>
        public int GetPopUpId() => Sells ? -Priority : Priority;
        public int GetPriority() => Priority;
        public bool CanShow() => Wants();
        public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(Make());
        public void OnShowComplete(bool shown) => Told.Add($"{GetPopUpId()} {shown}");
    }

    /// <summary>
    /// A limit of 2 shows the highest one first and then the next. With -1 all come at once, in
    /// rising order, so the highest lies on top. Nobody is shown anything on visit 0 with a limit,
    /// nor with only 2 games played.
    /// </summary>
    [Theory]
    [InlineData(2, 3, 3, "9 8")]
    [InlineData(-1, 0, 0, "7 8 9")]
    [InlineData(2, 0, 3, "")]
    [InlineData(2, 3, 2, "")]
    public void Who_comes_into_the_lobby_is_shown_what_matters_most_within_the_limit(int most, int visits, int games, string shown)
    {
        var told = new List<string>();
        Offer Of(int priority, Func<bool>? wants = null, bool fails = false) =>
            new(priority, wants ?? (() => true), () => fails ? null : Message($"{priority}", score: priority), told);
        // 12 makes no popup, 11 doesn't want to and 10 throws. None of them may stop the others or
        // use up a place within the limit, so 9 and 8 still come.
        popups_.RegisterDynamicLobbyAutoShow(
        [
            Of(7), Of(9), Of(8), Of(12, fails: true), Of(11, () => false), Of(10, () => throw new InvalidOperationException("broken")),
        ]);
        ComeIntoLobby(most, visits, games);
        // Until the login is complete, nothing has been asked.
        Assert.Equal((false, true), (popups_.AutoPopupsInitialized, popups_.AutoQueueShowDone));
        UserController.Instance.UserOnlineLoginComplete = true;
        // Closes whatever is open in four rounds, which is enough for each popup to get its turn.
        for (var i = 0; i < 4; i++)
        {
            stage.Advance(2);
            popups_.TryClosingActivePopup();
        }
        Assert.Equal(shown, string.Join(' ', told.Select(t => t.Replace(" True", ""))));
        Assert.Equal((true, 0), (popups_.AutoPopupsInitialized, popups_.PendingAutoShowCount));
        // Whoever looks for a popup that didn't come finds out why.
        if (shown.Length > 0) Assert.Contains("Offer, it has nothing after all", ReadLog("client.log"));
        if (games == 2) Assert.Contains("Offer, a newcomer", ReadLog("client.log"));
    }

    /// <summary>
    /// Sets everything that decides about popups before the scene changes, as the lobby reads it on
    /// arrival. The scene counts as entered once it's marked as loaded. The login isn't touched, so
    /// that a test can look at the time before it.
    /// </summary>
    private void ComeIntoLobby(int most, int visits, int games)
    {
        (DuzuCache.LobbyVisitCount, UserController.Instance.ExtendedUserDataFetchComplete) = (visits, true);
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Declined;
        UserController.Instance.SetCurrentUser(new() { MaxPopUpPerLobbyVisit = most, GamesPLayed = games });
        SceneController.Instance.loadLobbyScene(true);
        stage.Advance(1);
        SceneController.Instance.MarkSceneLoaded();
        stage.Advance(1);
    }

    [Fact]
    public void What_the_server_grants_a_moment_later_comes_in_place_of_a_sale()
    {
        var (told, isDue) = (new List<string>(), (bool?)null);
        popups_.RegisterDynamicLobbyAutoShow([new Offer(7, () => true, () => Message("7"), told)]);
        // The second function answers in three ways: null while it isn't known, then true or
        // false. As long as it's null, the sale must wait and not take the only place of this
        // visit.
        LobbyTurn.ShowSoon(() =>
        {
            told.Add("bonus");
            isDue = false;
        }, () => isDue);
        ComeIntoLobby(most: 1, visits: 3, games: 3);
        UserController.Instance.UserOnlineLoginComplete = true;
        stage.Advance(3);
        Assert.Empty(told);
        isDue = true;
        // The bonus uses up the visit, so the sale doesn't come even in the seconds after.
        stage.Advance(6);
        Assert.Equal(["bonus"], told);
    }

    [Fact]
    public void What_waits_for_its_turn_comes_on_the_next_visit_before_offers_of_which_only_one_is_asked()
    {
        var (told, asked) = (new List<string>(), 0);
        // Counts each time an offer is asked and always wants to be shown. With room for one
        // popup, only 8 is asked and 7 not at all.
        Offer Sale(int priority) => new(priority, () => ++asked > 0, () => Message($"{priority}"), told);
        popups_.RegisterDynamicLobbyAutoShow([Sale(7), Sale(8)]);
        UserController.Instance.UserOnlineLoginComplete = true;
        // The news come when the offer has had its turn already.
        ComeIntoLobby(most: 1, visits: 3, games: 3);
        stage.Advance(3);
        Assert.Equal((1, "8 True"), (asked, string.Join(' ', told)));
        var isNews = true;
        // The place of this visit is taken, so both wait, even after the popup has been closed.
        // "old" loses its reason before the next visit and is dropped there, while "news" comes
        // and leaves no place for which an offer would be asked.
        LobbyTurn.ShowWhenCalm(() => told.Add("old"), () => isNews);
        LobbyTurn.ShowWhenCalm(() => told.Add("news"), () => true);
        popups_.TryClosingActivePopup();
        stage.Advance(5);
        Assert.DoesNotContain("news", told);
        isNews = false;
        BeginGame();
        ComeIntoLobby(most: 1, visits: 4, games: 3);
        stage.Advance(3);
        Assert.Equal((1, "8 True news"), (asked, string.Join(' ', told)));
    }

    /// <summary>A visit comes after a start ("s"), a game ("g") or a long game ("G").</summary>
    [Theory, InlineData("s s g g", "9 9 - -"), InlineData("s g G g", "9 - 9 -")]
    public void Who_comes_from_a_game_soon_after_the_last_word_finds_the_lobby_alone(string visits, string shown)
    {
        var told = new List<string>();
        popups_.RegisterDynamicLobbyAutoShow([new Offer(9, () => true, () => Message("9"), told)]);
        UserController.Instance.UserOnlineLoginComplete = true;
        // The visits are played one by one as string.Join reads them, each with a fresh list. A
        // game soon after a popup gives "-", while the 600 seconds of a long game are enough for
        // the next popup.
        var seen = visits.Split(' ').Select((visit, i) =>
        {
            told.Clear();
            if (visit == "s") SceneController.Instance.loadLoadingScene(true);
            else SceneController.Instance.loadGameScene(true);
            stage.Advance(1);
            if (visit == "G") stage.Step(600);
            ComeIntoLobby(most: 1, visits: 3 + i, games: 3);
            stage.Advance(3);
            popups_.TryClosingActivePopup();
            return told.Count == 0 ? "-" : string.Join('+', told).Replace(" True", "");
        });
        Assert.Equal(shown, string.Join(' ', seen));
    }

    /// <summary>Each visit has room for one popup. The number of one that sells something has a minus.</summary>
    [Fact]
    public void What_was_never_seen_comes_first_and_then_what_was_seen_longest_ago()
    {
        var (told, isQuestOn) = (new List<string>(), false);
        Offer Of(int priority, bool sells = false) => new(priority, () => priority != 7 || isQuestOn, () => Message($"{priority}{sells}"), told, sells);
        popups_.RegisterDynamicLobbyAutoShow([Of(7), Of(9, sells: true), Of(8), Of(9)]);
        UserController.Instance.UserOnlineLoginComplete = true;
        // Traced: 9 comes before -9, since what sells gives way at equal priority, then 8. On the
        // fourth visit nothing new is left and 9 was seen longest ago. From the fifth on 7 may
        // show itself and comes at once, and then -9, 8 and 9 follow in the order of their last
        // showing.
        for (var visit = 0; visit < 8; visit++)
        {
            isQuestOn = visit > 3;
            // The order is kept when the game ends.
            Restart();
            SceneController.Instance.loadLoadingScene(true);
            stage.Advance(1);
            // The visits begin from the loading scene, so the rest after a game doesn't get in the
            // way here.
            ComeIntoLobby(most: 1, visits: 3, games: 3);
            stage.Advance(3);
            popups_.TryClosingActivePopup();
        }
        Assert.Equal("9 -9 8 9 7 -9 8 9", string.Join(' ', told).Replace(" True", ""));
    }

    /// <summary>Begins a game, which ends all steps that are on their way.</summary>
    private static void BeginGame() => ActionController.Instance.StopAllActions(true);

    /// <summary>What is offered is closed without a word, unless it's collected.</summary>
    [Fact]
    public void All_that_shows_itself_waits_in_one_row_and_the_heaviest_comes_first()
    {
        var (offered, visit) = (new List<string>(), 2);
        UserController.Instance.UserOnlineLoginComplete = true;
        var left = new Dictionary<string, int> { ["cup"] = 1, ["wheel"] = 3, ["race"] = 1, ["broken"] = 1 };
        // Each prize is due while something is left of it. The broken one throws when its popup is
        // made, which must neither end the visit nor keep it from counting as offered.
        var prizes = left.Keys.ToDictionary(name => name, name => new LobbyTurn(() => left[name] > 0, () =>
        {
            offered.Add(name);
            if (name == "broken") throw new InvalidOperationException("its popup");
        }));
        string Visit()
        {
            offered.Clear();
            // Ends what the last visit left under way, before the prizes are offered anew.
            BeginGame();
            ComeIntoLobby(most: 1, visits: ++visit, games: 3);
            foreach (var prize in prizes.Values) prize.Offer();
            stage.Advance(5);
            return string.Join(' ', offered);
        }

        // A visit takes two prizes, and the next one goes on in the row where this one stopped.
        // Nothing is taken from what is left, so wheel and race come round again on the third
        // visit.
        Assert.Equal("cup wheel", Visit());
        Assert.Equal("race broken", Visit());
        // Collected elsewhere.
        left["cup"] = 0;
        Assert.Equal("wheel race", Visit());
        // Of what the player has collected there is more, and the visit has room for it.
        (left["wheel"], left["race"], left["broken"]) = (2, 0, 0);
        Assert.Equal("wheel", Visit());
        left["wheel"]--;
        // Tells that the prize was collected. One wheel is still left, so it's offered again in
        // the same visit.
        prizes["wheel"].GoOn();
        stage.Advance(2);
        Assert.Equal("wheel wheel", string.Join(' ', offered));
        left["wheel"] = 0;

        void Add(LobbyWeight weight) => LobbyTurn.ShowOnce(weight, () => offered.Add($"{weight}"));
        foreach (var weight in Enum.GetValues<LobbyWeight>()) Add(weight);
        // Everything collected so far is used up, so only these are in the row. The first visit
        // lets both urgent ones through after the money, beyond the usual two, and the lighter
        // ones spread over the next two visits. None comes twice, so the fourth is empty.
        Add(LobbyWeight.Urgent);
        Assert.Equal(["Money Urgent Urgent", "Bought Prize", "News", ""], [Visit(), Visit(), Visit(), Visit()]);
    }

    [Fact]
    public void What_the_player_owns_is_raised_above_a_popup_and_put_back()
    {
        var hud = new SceneObject("hud").AddComponent<Canvas>();
        // Any order that a popup's Id would exceed will do, as long as it can be recognised when
        // it's put back.
        hud.Order = 3;
        var popup = Message("a");
        popups_.ShowPopup(popup, hud);
        Assert.True(hud.Order > Of(popup).Id);
        // It's on top already, so there is nothing to raise.
        Assert.False(popups_.ShowCanvasOnTop(hud));
        var next = Message("b");
        popups_.ShowPopup(next, hud);
        Assert.True(hud.Order > Of(next).Id);
        // The canvas goes back to its own order of 3 and not to the height it had above the first
        // popup, so the first raising is what must be remembered.
        popups_.HidePopup(next);
        Assert.Equal(3, hud.Order);
    }

    [Fact]
    public void A_blocker_catches_every_touch_until_it_goes()
    {
        var (screen, message) = (new TestStage(stage), Message("a"));
        popups_.ShowPopup(message);
        stage.Advance(1);
        // Covers the screen for two seconds. TestStage refuses to tap what is covered and names
        // the reason, so the exception shows that the blocker was really in the way and not merely
        // that nothing happened.
        popups_.ShowInputBlocker("wait", CanvasType.BlockingCanvas, 2);
        var button = message.GetComponent<PopUp>()!.PrimaryButton.Object;
        Assert.Contains("covered by", Assert.Throws<InvalidOperationException>(() => screen.Tap(button)).Message);
        stage.Advance(2);
        screen.Tap(button);
        Assert.False(Of(message).IsActive);
    }

    [Fact]
    public void A_message_answers_once_and_counts_its_buttons()
    {
        var answers = 0;
        ActionShowGenericPopup.Create("a", "b", () => answers++, twoButtons: true, trackingData: "ask", isToken: false).RunAction();
        stage.Advance(.5);
        var shown = stage.Scenes.FindComponent<PopUp>()!;
        // The second click comes before the stage has moved on, as a quick finger would do it. The
        // popup is closing by then and must not answer again.
        shown.PrimaryButton.Click();
        shown.PrimaryButton.Click();
        Assert.Equal(1, answers);
        Assert.Contains("button/ask/primaryBtn///", counted);
        Assert.Contains("popup/ask/hide///", counted);
        // Without tracking data the popup is counted under general names, and "ask" must not
        // linger from before. The same popup is used again, so the component found above is also
        // the one that is shown now.
        ActionShowGenericPopup.Create("a", "b", isToken: false).RunAction();
        Assert.Contains("popup/GenericPopUp/show///", counted);
        shown.ContinueButton.Click();
        Assert.Contains("button/generic_popup/continueBtn///", counted);
        Assert.Equal(0, popups_.StackCount);
    }

    [Fact]
    public void An_experiment_has_the_two_answers_change_places()
    {
        // The third round returns to the first variant. As popups are used again, the buttons must
        // find their way back and not stay where the second variant put them.
        foreach (var variant in new[] { 1, 2, 1 })
        {
            ExperimentController.Instance.AddExperiment(ExperimentNames.CONFIRMATION_SWITCH, variant);
            ActionShowGenericPopup.Create("a", "b", twoButtons: true, isToken: false).RunAction();
            stage.Advance(.5);
            var shown = stage.Scenes.FindComponent<PopUp>()!;
            Assert.Equal(variant > 1, shown.PrimaryButton.Frame.Position.X < shown.SecondaryButton.Frame.Position.X);
            shown.PrimaryButton.Click();
        }
    }

    [Theory]
    [InlineData(false, true, 1, false)]
    [InlineData(false, false, 1, false)]
    [InlineData(true, true, 1, false)]
    [InlineData(true, false, 0, true)]
    public void Closing_a_message_answers_it(bool byKey, bool backCloses, int answers, bool staysOpen)
    {
        var heard = 0;
        // The two answers weigh 100 and 1, so the sum tells which one was heard and how often.
        // Closing has to give the secondary answer exactly once. The close button does so in any
        // case, the key only where it may close the message.
        ActionShowGenericPopup.Create("a", "b", () => heard += 100, () => heard++, showClose: true, secondaryActionOnClose: true,
            backButtonClose: backCloses, isToken: false)
            .RunAction();
        stage.Advance(.5);
        var shown = stage.Scenes.FindComponent<PopUp>()!.PopupComponent;
        if (byKey) popups_.TryClosingActivePopup();
        else shown.CloseButton!.Click();
        Assert.Equal((answers, staysOpen), (heard, shown.IsActive));
    }

    [Fact]
    public void The_back_key_reaches_past_a_toast_and_a_new_toast_comes_on_top()
    {
        popups_.ShowToast("saved");
        stage.Advance(.5);
        var message = Message("a");
        popups_.ShowPopup(message);
        // The toast that is open already gets the new text and is raised above the message.
        popups_.ShowToast("again");
        Assert.True(Of(popups_.GetPopup(POPUPS.TOAST, true)).Id > Of(message).Id);
        // The toast is in front, but the key closes the message behind it. With only the toast
        // left, the key finds nothing to close.
        Assert.True(popups_.TryClosingActivePopup());
        Assert.Equal((false, true), (Of(message).IsActive, popups_.IsActive(POPUPS.TOAST)));
        Assert.False(popups_.TryClosingActivePopup());
    }

    [Fact]
    public void A_message_that_opens_while_all_motion_is_stopped_has_its_size()
    {
        ActionShowGenericPopup.Create("a", "b", isToken: false).RunAction();
        stage.Step(.02);
        var content = stage.Scenes.FindComponent<PopUp>()!.PopupComponent.Content!.Frame;
        Assert.True(content.Scale.X < 1);
        // Stopping must carry the opening to its end. If it just broke off, the message would stay
        // at the size it had at that moment.
        ActionController.Instance.StopAllActions(true);
        Assert.Equal(1, content.Scale.X);
    }

    [Fact]
    public void A_toast_goes_by_itself()
    {
        popups_.ShowToast("hello", 2);
        stage.Advance(1);
        Assert.True(popups_.IsActive(POPUPS.TOAST));
        // The second toast comes after one second and begins its own two. At 2.5 seconds the first
        // would be long over, so its timer must not close the second, which goes only after 3.
        popups_.ShowToast("again", 2);
        stage.Advance(1.5);
        Assert.True(popups_.IsActive(POPUPS.TOAST));
        stage.Advance(1);
        Assert.False(popups_.IsActive(POPUPS.TOAST));
    }

    [Fact]
    public void Confetti_is_thrown_once_and_cleared_away()
    {
        var template = Views.Read("<object name='paper' w='10' h='10'/>");
        // The template stays inactive, and the copy that is thrown has to be switched on.
        template.SetActive(false);
        var done = 0;
        ActionShowUIConfetti.Create(new() { ConfettiObject = template, Position = new(30, 40), DestroyAfterSeconds = 3, CompleteCallback = () => done++ })
            .RunAction();
        stage.Advance(2.1);
        var thrown = PopupPool.instance!.Object.Find("paper")!;
        Assert.Equal((true, 30, 40, 1), (thrown.IsActive, thrown.Frame.LocalPosition.X, thrown.Frame.LocalPosition.Y, done));
        // The player goes on to the next game.
        ActionController.Instance.StopAllActions(true);
        stage.Advance(1);
        Assert.False(thrown.Exists());
    }

    [Fact]
    public void A_preview_gives_the_camera_back_to_the_one_before()
    {
        var pool = PopupPool.instance!;
        var camera = pool.PerspectiveRenderCamera = new SceneObject("camera").AddComponent<Camera>();
        camera.Object.SetActive(false);
        // Each setup is matched by one stop. The second moves the camera to 200, and the first
        // stop brings it back to 100 and leaves it on for the earlier preview. Only the last stop
        // switches it off.
        pool.SetupPerspectiveRenderCamera(new(100, 0));
        pool.SetupPerspectiveRenderCamera(new(200, 0));
        pool.StopPerspectiveRenderCamera();
        Assert.Equal((true, 100), (camera.Object.IsActive, camera.Frame.Position.X));
        pool.StopPerspectiveRenderCamera();
        Assert.False(camera.Object.IsActive);
    }
}
