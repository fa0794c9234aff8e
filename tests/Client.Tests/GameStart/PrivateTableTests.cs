/*
 * Checks how a player gets to a private table by a typed code or a followed invitation, and what
 * happens when that fails or is given up. The constructor opens the code popup for each test, so
 * those that need a clear screen close it first. Answers about a code come from a LoopbackServer
 * on its own thread, while errors and late packets are fed straight to the client. Most steps end
 * in time moved on by hand, since popups need it to come and go.
 */
namespace Duzu.Tests;

/// <summary>A friend's code, typed in.</summary>
public sealed class PrivateTableTests : LobbyWorld
{
    public PrivateTableTests()
    {
        ActionOpenCodeEntryPopup.Create().RunAction();
        play.Advance(1);
    }

    /// <summary>
    /// Looks the button up anew each time, so it reads the state after the latest key or answer.
    /// </summary>
    private bool CanJoin => play.Find<Button>("EntryCode").IsInteractable;

    [Fact]
    public void Only_a_whole_code_can_be_sent_and_a_wrong_one_can_be_typed_again()
    {
        // These are six characters, one too few: the button stays dead and Enter brings up the
        // error. The "7" below makes seven, which wakes the button and takes the error away.
        play.Type("abc12-");
        Assert.False(CanJoin);
        play.Press(Key.Enter);
        Assert.NotNull(play.Find("ErrorCode"));
        play.Type("7");
        Assert.True(CanJoin);
        Assert.Null(play.Find("ErrorCode"));
        // A hyphen is in no code: nobody is asked.
        Tap("EntryCode");
        Tap("ContinueButton");
        Assert.True(CanJoin);

        ActionOnPrivateTableError.Create(true).RunAction();
        play.Advance(1);
        var field = play.Find<TextField>("UserInputText");
        // After a refusal the field is empty and has no focus. Only closing the message gives the
        // focus back, to the same field, so that the next code can be typed at once.
        Assert.Equal(("", null), (field.Text, stage.Pointers.Focus));
        Tap("ContinueButton");
        Assert.Same(field, stage.Pointers.Focus);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.PRIVATE_CODE_ENTRY, true)!.FindDeep("CloseButton")!);
        play.Advance(1);
        // Whoever has given up isn't told any more.
        ActionOnPrivateTableError.Create(true).RunAction();
        play.Advance(1);
        Assert.False(PopupController.Instance.IsAnyPopupActive());
    }

    [Fact]
    public void A_newcomer_who_types_a_code_is_asked_only_afterwards_to_play_online()
    {
        ActionShowPopup.Create(POPUPS.FTUE_V3_PRIVATE_JOIN).RunAction();
        // The nudge must hold back for as long as the code popup is open. After 25 seconds it
        // hasn't come, but once the popup is hidden 11 seconds are enough.
        play.Advance(25);
        Assert.False(IsShown(POPUPS.PRIVATE_ONLINE_NUDGE));
        PopupController.Instance.HidePopup(POPUPS.PRIVATE_CODE_ENTRY);
        play.Advance(11);
        Assert.True(IsShown(POPUPS.PRIVATE_ONLINE_NUDGE));
    }

    [Fact]
    public void A_code_is_asked_about_once_and_who_closes_the_popup_doesnt_join_any_more()
    {
        // The server counts on its own thread, hence the Interlocked and Volatile access. The
        // completion source holds its answer back until the popup has been closed, so the answer
        // is sure to come too late.
        var (asked, mayAnswer) = (0, new TaskCompletionSource());
        using var server = new LoopbackServer(async context =>
        {
            Interlocked.Increment(ref asked);
            await mayAnswer.Task;
            LoopbackServer.Write(context,
                """{"returnCode":0,"payload":"{\"roomId\":\"r\",\"betAmount\":100,\"ruleType\":1,\"gameType\":4,\"inviteLiveServerAddress\":\"ws://127.0.0.1:1\"}","h":"1"}""");
        });
        SetServer(server.Url);
        play.Type("abc1234");
        // Enter is pressed three times before any answer, yet asked must end at 1.
        for (var i = 0; i < 3; i++) play.Press(Key.Enter);
        LoopbackServer.Await(stage, () => Volatile.Read(ref asked) > 0);
        Tap("CloseButton");
        mayAnswer.SetResult();
        // Waits until the client has taken in the answer. Without this, IsJoiningRoom could be
        // false merely because nothing had arrived yet.
        LoopbackServer.Await(stage, () => counted.Exists(row => row.StartsWith("popup/getPrivateTableInfoCallback/success", StringComparison.Ordinal)));
        Assert.Equal((1, false), (asked, GameController.Instance.IsJoiningRoom()));
    }

    [Fact]
    public void Whoever_waits_for_a_partner_can_leave()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        play.Until(() => GameController.Instance.IsActive(), 20);
        play.Advance(1);
        // The game on the device waits for nobody, so the layer with the code is shown by hand
        // over it.
        ActionController.Instance.componentHolder_!.PreGameStartLayer2v2.ShowShareAndInviteLayer("K7MPA2Q");
        Tap("LeaveButton");
        Tap("PrimaryButton");
        play.Until(SceneController.Instance.IsLobbyLoaded);
    }

    [Fact]
    public void Whoever_follows_an_invitation_in_a_game_is_asked_and_can_play_on()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        play.Until(() => GameController.Instance.IsActive(), 20);
        play.Advance(1);
        // The invitation arrives while a game is running, so the client has to ask before it
        // leaves. SecondaryButton declines, and the game must still be active afterwards.
        UserController.Instance.ProcessPrivateTableJoin("friends", "ws://invited", "", RuleType.CLASSIC, 100, ConstantsDuzu.JOIN_THROUGH_CODE,
            GameType.TYPE_PRIVATE, true);
        play.Advance(1);
        Assert.Equal("Change tables?", play.Text("TitleTxt"));
        Tap("SecondaryButton");
        play.Advance(1);
        Assert.True(GameController.Instance.IsActive());
    }

    [Theory]
    [InlineData("K7MPA2Q", "K7MPA2Q")]
    [InlineData("a&b=c d", "a&b=c d")]
    public void An_invitation_names_its_table(string code, string found)
    {
        PopupController.Instance.HideAllActivePopups();
        UserController.Instance.SetCurrentUser(null);
        // The code goes into a link and is read back out of it. "a&b=c d" holds characters with a
        // meaning of their own in a link, so it comes back whole only if they are escaped on the
        // way.
        ApplicationController.Instance.setAppLaunchURI(PromoController.GenerateReferralLink("", code));
        Assert.Equal(found, DuzuCache.PrivateRoomCode);
        DuzuCache.PrivateRoomCode = "";
        // There is no such table: whoever followed a link hears it, once.
        for (var told = 1; told >= 0; told--)
        {
            ActionOnPrivateTableError.Create(true).RunAction();
            play.Advance(1);
            // In the first round told is 1 and the toast must show; in the second it is 0 and the
            // same error must stay silent. The three seconds below let the first toast go, or the
            // second round would still see it.
            Assert.Equal(told == 1, IsShown(POPUPS.TOAST));
            play.Advance(3);
        }
    }

    /// <summary>The table has begun meanwhile, or somebody else has taken its last seat.</summary>
    [Fact]
    public void Who_comes_too_late_to_a_friends_table_can_type_another_code()
    {
        using var server = new LoopbackServer(context =>
        {
            LoopbackServer.Write(context,
                """{"returnCode":0,"payload":"{\"roomId\":\"r\",\"betAmount\":100,\"ruleType\":1,\"gameType\":4,\"inviteLiveServerAddress\":\"ws://127.0.0.1:1\"}","h":"1"}""");
            return Task.CompletedTask;
        });
        SetServer(server.Url);
        play.Type("abc1234");
        Tap("EntryCode");
        LoopbackServer.Await(stage, GameController.Instance.IsJoiningRoom);
        // This packet reaches the client while it is joining and ends the attempt. The popup must
        // stay, with its button no longer busy, so that abc1235 can be typed in place of abc1234.
        GameController.Instance.ProcessMessage(new RejoinPacket());
        play.Advance(2);
        Assert.False(Utils.IsBusy(play.Find("EntryCode")!));
        Tap("ContinueButton");
        Tap("UserInputText");
        play.Type("abc1235");
        Assert.True(CanJoin);
    }
}
