/*
 * Checks voice chat from the friends' screen to the table and in the voice rooms: what it costs,
 * how it is paid for, who is heard and what happens when answers come late or not at all. The
 * tests tap through the client's screens while a backend answers, and compare both sides. Where
 * one needs a certain balance, it changes the backend's VoiceState and has the client fetch it.
 * Await bridges the time until an answer has come.
 */
using Duzu.Backend.Voice;

namespace Duzu.Tests;

public sealed class VoiceChatTests : OnlineLobby
{
    /// <summary>
    /// A microphone that a test can plug in: Open succeeds just while IsThere is true, and Read
    /// yields no samples.
    /// </summary>
    private sealed class Microphone : IMicrophone
    {
        public bool IsThere { get; set; }
        public bool Open() => IsThere;
        public int Read(Span<float> samples) => 0;
        public void Close() { }
    }

    /// <summary>
    /// Reads the backend's record anew at each use, so a check sees the latest state. A change to
    /// the result counts once it is saved through Database.Change.
    /// </summary>
    private VoiceState Kept => Service<PlayerStates>().Read<VoiceState>(Player.Pid);

    /// <summary>
    /// Needed after SetContent, so that the client meets the new content as it signs in.
    /// </summary>
    private void SignInAgain()
    {
        BeginAnew();
        stage.Advance(1);
    }

    private void OpenFriendsScreen()
    {
        ActionShowOnlineGamePopup.CreatePrivate("", RuleType.CLASSIC).RunAction();
        Await(() => play.Find("VoiceTick1V5") != null);
        stage.Advance(1);
    }

    /// <summary>
    /// Fits only where the tick leads to the question about the microphone. Where it leads to a
    /// purchase, the tests tap the tick themselves.
    /// </summary>
    private void TickVoice()
    {
        Tap("VoiceTick1V5");
        stage.Advance(1);
        Tap("AllowButton");
        stage.Advance(1);
    }

    [Fact]
    public void The_host_pays_with_the_first_game_and_without_a_microphone_still_hears_the_others()
    {
        var microphone = new Microphone();
        stage.Microphone = microphone;
        OpenFriendsScreen();
        TickVoice();
        Tap("StartButton");
        Await(() => OnGameAVManager.Instance.IsTalking && IsShown(BaseJoinPrivateTablePopup.GetPopupName()));
        // Waiting and talking before the game cost nothing; used goes from 0 to 1 when the game
        // begins.
        Assert.Equal(0, Kept.used);
        GameController.Instance.SendPacket(new GameStartActionPacket(false, 1), -1);
        Await(() => GameController.Instance.IsActive());
        Assert.Equal((1, true), (Kept.used, OnGameAVManager.Instance.IsTalking));

        // The game closes what is open when it comes.
        Await(() => play.Find("micDisabledLayer") != null);
        // IsThere is still false, so opening fails. The player is told so, and the talk itself
        // goes on.
        OnGameAVManager.Instance.OnMicrophonePressed();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("VOICE_NO_MICROPHONE")));
        Assert.False(OnGameAVManager.Instance.IsMicrophoneOpen);
        // Whom nobody may hear isn't said to be heard.
        microphone.IsThere = true;
        Player.userData_.chat_blocked = true;
        Player.userData_.chat_blocked_till = UserController.Instance.ServerNow + 1000;
        OnGameAVManager.Instance.OnMicrophonePressed();
        stage.Advance(.5);
        Assert.False(OnGameAVManager.Instance.IsMicrophoneOpen);
        // Lifting chat_blocked is enough; chat_blocked_till stays as it was set.
        Player.userData_.chat_blocked = false;
        OnGameAVManager.Instance.OnMicrophonePressed();
        Await(() => OnGameAVManager.Instance.IsMicrophoneOpen);
        // Two ways to silence somebody, and one to hear them again.
        AbuseController.Instance.MutePid("loud");
        // The mute came through AbuseController and is lifted through OnGameAVManager, so both
        // must work on the same state.
        OnGameAVManager.Instance.MutePlayer(false, "loud");
        Assert.False(OnGameAVManager.Instance.IsMuted("loud"));
        OnGameAVManager.Instance.MutePlayer(true, "somebody");
        GameController.Instance.Disconnect(true, GameExitType.GAME_INTERNAL, "");
        Await(() => InLobby && !OnGameAVManager.Instance.IsTalking);
        // At the next table everybody is heard.
        Assert.True(OnGameAVManager.Instance.IsMuted("somebody"));
        // The mute has outlasted the way back to the lobby, as checked just above. It is joining
        // the next table that ends it.
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Assert.False(OnGameAVManager.Instance.IsMuted("somebody"));
    }

    [Fact]
    public void Who_does_not_want_to_be_heard_is_told_where_to_change_that()
    {
        // Looks the row up at each call. Single fails if there is no microphone row or more than
        // one.
        static SettingSwitch Switch() => FeatureList.Rows<SettingSwitch>().Single(row => row.Name == "microphone");
        var (heard, told) = (0, 0);
        // Counts windows as they open, except the question itself, so that told is the number of
        // hints.
        PopupController.Instance.OnPopUpViewStateChangedEvent.Add((name, isShown, _) => told += isShown && name != "vc_permission" ? 1 : 0);
        // The player refuses twice. The hint comes after the first refusal only, so the second
        // round has no ContinueButton to tap.
        for (var i = 0; i < 2; i++)
        {
            AVController.CheckOrAskRequiredPermissions(isGranted => heard += isGranted ? 1 : 0);
            stage.Advance(1);
            Tap("LaterButton");
            stage.Advance(1);
            // Once.
            if (i == 0) Tap("ContinueButton");
            stage.Advance(1);
        }
        Assert.Equal(1, told);
        // Refusals don't add to heard. The switch is offered in the settings by now, and it is
        // off.
        Assert.Equal((0, true, false), (heard, Switch().IsThere(), Switch().IsOn()));
        _ = Switch().Set(true);
        // With the switch on the answer comes at once, without a window or any time passing.
        AVController.CheckOrAskRequiredPermissions(isGranted => heard += isGranted ? 1 : 0);
        Assert.Equal(1, heard);
        // Who has taken it back isn't asked any more, but shown where to give it.
        _ = Switch().Set(false);
        AVController.CheckOrAskRequiredPermissions(isGranted => heard += isGranted ? 1 : 0);
        stage.Advance(1);
        // ContinueButton leads to where the permission is given and PrimaryButton gives it. The
        // waiting question is answered then, which makes heard 2.
        Tap("ContinueButton");
        stage.Advance(1);
        Tap("PrimaryButton");
        Assert.Equal((2, true), (heard, Switch().IsOn()));
    }

    [Fact]
    public void Who_has_none_left_can_buy_more()
    {
        var kept = Kept;
        // Three used games bring TablesLeft to 0, as the check after the receipt shows.
        kept.used = 3;
        backend.Database.Change(() => Service<PlayerStates>().Save(kept));
        FetchReceipt();
        Assert.Equal(0, AVController.Instance.VoiceChatInfo.balance.TablesLeft);
        OpenFriendsScreen();
        Tap("VoiceTick1V5");
        // Nothing opens a table before that.
        Assert.Null(play.Find("StartButton"));
        // Who can't pay isn't asked first whether they want to.
        Player.Cash = 2;
        // A table costs 3, as 50 - 47 shows further down, so 2 isn't enough.
        Tap("BuyWithCash");
        stage.Advance(1);
        Assert.Contains(counted, row => row.StartsWith("button/insufficient_cash_voice", StringComparison.Ordinal));
        Assert.DoesNotContain(counted, row => row.StartsWith("popup/buy_with_cash_voice", StringComparison.Ordinal));
        play.Press(Key.Escape);
        stage.Advance(1);
        Player.Cash = 50;
        Tap("BuyWithCash");
        stage.Advance(1);
        // Forgets what was counted so far, so that the single checkbox row below can only stem
        // from this purchase.
        counted.Clear();
        Tap("PrimaryButton");
        Await(() => AVController.Instance.VoiceChatInfo.balance.TablesLeft == 1);
        Assert.Equal(47, Service<PlayerStore>().Find(Player.Pid)!.Cash);
        // It was bought for this table, which opens.
        Await(() => OnGameAVManager.Instance.IsTalking && IsShown(BaseJoinPrivateTablePopup.GetPopupName()));
        Assert.Single(counted, row => row.StartsWith("debug/checkbox_voice/available", StringComparison.Ordinal));
        GameController.Instance.Disconnect(true, GameExitType.GAME_INTERNAL, "");
        Await(() => InLobby);
        stage.Advance(1);

        // A clip brings another one.
        kept = Kept;
        // Uses up the table that was just bought, so that the tick leads to the offers again.
        kept.used++;
        backend.Database.Change(() => Service<PlayerStates>().Save(kept));
        FetchReceipt();
        OpenFriendsScreen();
        Tap("VoiceTick1V5");
        Tap("WatchAds");
        // Time for the clip to run to its end, after which CollectButton can be tapped.
        stage.Advance(6);
        Tap("CollectButton");
        Await(() => OnGameAVManager.Instance.IsTalking && IsShown(BaseJoinPrivateTablePopup.GetPopupName()));
        // One table came from cash and one from a clip, and they are counted apart.
        Assert.Equal((1, 1), (Kept.games, Kept.clips));
        GameController.Instance.Disconnect(true, GameExitType.GAME_INTERNAL, "");
        Await(() => InLobby);
        stage.Advance(1);

        PaymentController.Instance.Purchase("voice_week", "test");
        stage.Advance(1);
        Tap("PayButton");
        // More than 6 days are asked for, not 7, because some time has passed since the payment.
        // SecondsLeft is in seconds, until in milliseconds.
        Await(() => AVController.Instance.SecondsLeft > 6 * 86_400);
        Assert.InRange(Kept.until - Utils.MillisecondsNow(), 6 * 86_400_000L, long.MaxValue);
    }

    [Fact]
    public void Who_has_talked_for_a_clip_talks_on_in_the_next_game_for_another()
    {
        OpenFriendsScreen();
        TickVoice();
        Tap("StartButton");
        Await(() => OnGameAVManager.Instance.IsTalking && IsShown(BaseJoinPrivateTablePopup.GetPopupName()));
        // Makes the last game one that was paid for with a clip, though a free one opened the
        // table.
        DuzuCache.LastVoiceGamePurchaseType = PurchaseType.ADS;
        bool? answer = null;
        // Any stops at the first feature that takes the question on. The answer comes later
        // through the callback, so it is still null here.
        Assert.True(FeatureList.Any(feature => feature.AskToTalkOn(talks => answer = talks)));
        stage.Advance(1);
        Assert.NotNull(play.Find("voiceContinue"));
        // Only now it's heard of what the last game has cost.
        var kept = Kept;
        // The balance falls to 0 while the question is already open, so the window has to follow
        // the receipt and still offer a clip.
        kept.used = 3;
        backend.Database.Change(() => Service<PlayerStates>().Save(kept));
        FetchReceipt();
        stage.Advance(1);
        Tap("voiceAd");
        stage.Advance(6);
        Tap("CollectButton");
        Await(() => answer == true);
        // The clip has brought one table, which isn't used up yet, and the window has closed by
        // itself.
        Assert.Equal((1, 1, false), (Kept.clips, AVController.Instance.VoiceChatInfo.balance.TablesLeft, IsShown(POPUPS.VOICE_REMATCH_POPUP)));
    }

    [Fact]
    public void Whoever_closes_the_rooms_stays_outside_and_whoever_goes_from_there_to_a_table_talks_at_the_table()
    {
        // Holds back the answer about the rooms. IsGiven says that the backend has replied, and
        // Arrive lets the reply through after the player has closed the window.
        var late = Delay("/voice/rooms");
        VoiceRoomController.Instance.OpenRecommendedRoom();
        Await(() => late.IsGiven && IsShown(POPUPS.VOICE_ROOM_POPUP));
        PopupController.Instance.HideAllActivePopups();
        late.Arrive();
        stage.Advance(2);
        // The late answer must neither put the player into a room nor start a talk.
        Assert.Equal(("", false), (VoiceRoomController.Instance.Host, OnGameAVManager.Instance.IsTalking));

        VoiceRoomController.Instance.OpenRoom(Player.Pid);
        Await(() => OnGameAVManager.Instance.IsTalking);
        // A friend's room that has closed meanwhile.
        Log.Watch(VoiceRoomController.Instance.Enter("nobody"));
        // Entering a room that isn't there ends in the player's own room again, not outside.
        Await(() => VoiceRoomController.Instance.Host == Player.Pid);
        OnGameAVManager.Instance.IsWanted = true;
        GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, 100, ConstantsDuzu.GameColorOrder[0]);
        Await(() => IsShown(BaseJoinPrivateTablePopup.GetPopupName()));
        stage.Advance(3);
        // The talk has moved: there is no room's host any more, but the player is talking, now at
        // the private table.
        Assert.Equal(("", true), (VoiceRoomController.Instance.Host, OnGameAVManager.Instance.IsTalking));
    }

    [Fact]
    public void On_sale_the_same_money_buys_more_days_and_whoever_pays_after_it_still_gets_them()
    {
        // Describes a week for 1 that gives 7 days, or 10 during a sale of 9 hours from the given
        // time. A sale begun an hour ago is still on; one from 2001 is long over.
        void Sell(string begins) =>
            SetContent("voice", $$"""{ "free": 0, "cash": 3, "packs": [{ "id": "voice_week", "price": 1, "days": 7, "saleDays": 10 }],"""
                + $$""" "sale": { "begins": "{{begins}}", "hours": 9, "everyDays": 0 } }""");
        Sell(Calendar.Now.AddHours(-1).ToString("O", System.Globalization.CultureInfo.InvariantCulture));
        SignInAgain();
        ActionShowPopup.Create(POPUPS.VOICE_STORE_POPUP).RunAction();
        Await(() => play.Texts.Contains("10 days") && play.Texts.Contains("7 days"));
        // The sale ends while the store is open. The order made from the cards already shown must
        // still bring 10 days.
        Sell("2001-01-01T00:00:00Z");
        stage.Advance(1);
        // Each word on what the player has makes new cards.
        bool CanOrder() => play.Find("Pack")!.GetComponent<Button>()!.Interactable;
        Tap("Pack");
        Await(() => play.Find("PayButton") != null);
        // It can't be ordered twice, but again when it wasn't paid.
        Assert.False(CanOrder());
        stage.Advance(1);
        Tap("RefuseButton");
        Tap("ContinueButton");
        // The refused payment has to free the card before it can be ordered a second time.
        Await(CanOrder);
        stage.Advance(1);
        Tap("Pack");
        Await(() => play.Find("PayButton") != null);
        stage.Advance(1);
        Tap("PayButton");
        // More than 9 days can only come from the sale's 10, since the usual pack gives 7.
        Await(() => AVController.Instance.SecondsLeft > 9 * 86_400);
    }

    [Fact]
    public void Voices_that_cant_be_heard_here_arent_sold_any_more()
    {
        Assert.True(AVController.Instance.IsEligibleForVoiceChat());
        // Without a channel there is nothing to connect to, which says nothing about this device,
        // so voice stays on offer.
        OnGameAVManager.Instance.StartAVConversation(null, "silent");
        Assert.True(AVController.Instance.IsEligibleForVoiceChat());
        // This channel belongs to a provider that can't be played here. The player is told, and
        // from then on voice isn't offered.
        OnGameAVManager.Instance.StartAVConversation(new() { ["channelKey"] = "k", ["provider"] = "another" }, "room");
        stage.Advance(.5);
        Assert.Contains(LanguageManager.Instance.GetText("VOICE_UNAVAILABLE"), play.Texts);
        Assert.Equal((false, false), (AVController.Instance.IsEligibleForVoiceChat(), OnGameAVManager.Instance.IsTalking));
    }

    [Fact]
    public void Where_it_is_free_for_all_nobody_pays()
    {
        SetContent("voice.experiments", """{ "duzu_voice_chat": 5 }""");
        var kept = Kept;
        kept.used = 3;
        // Three used games would leave none to play with, so the table below opens only because
        // voice is free.
        backend.Database.Change(() => Service<PlayerStates>().Save(kept));
        SignInAgain();
        Assert.True(AVController.Instance.IsFree);
        OpenFriendsScreen();
        TickVoice();
        Tap("StartButton");
        Await(() => OnGameAVManager.Instance.IsTalking && IsShown(BaseJoinPrivateTablePopup.GetPopupName()));
        GameController.Instance.SendPacket(new GameStartActionPacket(false, 1), -1);
        Await(() => GameController.Instance.IsActive());
        // The count stays at 3 although a game has begun: free games aren't counted.
        Assert.Equal((3, true), (Kept.used, OnGameAVManager.Instance.IsTalking));
    }

    [Fact]
    public void A_second_table_with_voices_can_be_bought_after_a_lost_answer()
    {
        void Buy() => Log.Watch(AVController.Instance.onPurchaseConfirmed(AnyButton, AVController.Instance.GetCashPack()!, isRematch: true));
        // The backend carries out this purchase, but the client doesn't hear of it.
        GoUnheard("/inventory/purchaseWithGameCurrency", Buy);
        // A game has used it up meanwhile.
        var kept = Kept;
        kept.used++;
        backend.Database.Change(() => Service<PlayerStates>().Save(kept));
        VisitLobby();
        FetchReceipt();
        Buy();
        // Two games for two payments: the first counts although its answer was lost, and the
        // second isn't taken for a repeat of it.
        Await(() => Kept.games == 2);
        Assert.Equal(44, Service<PlayerStore>().Find(Player.Pid)!.Cash);
    }
}
