/*
 * Crosses the rematch packets of the player and a scripted opponent or partner in awkward orders,
 * and checks which popups, games and payments follow. Tests that need a plain finished 1v1 game
 * get it from PlayToResult, while the others set up their own game because they hold the result
 * back or play in teams. The wire is delayed, held or cut to decide which side's packet gets
 * through first.
 */
using Duzu.Backend.Tests;

namespace Duzu.Tests;

public sealed class CalledOffRematchTests : SlowTable
{
    /// <summary>Plays a game until its result offers another one.</summary>
    private ScriptedClient PlayToResult(int delay = 20)
    {
        // The delay has to be set before anyone joins, so that it holds for the whole game. The
        // rival then takes a seat first, and the player joins with the same rule and game type.
        wire.Delay = delay;
        var rival = NewPlayer();
        rival.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        Pass(1);
        return rival;
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Nobody_is_asked_whether_to_call_off_a_rematch_that_has_been_answered(bool accepts)
    {
        var rival = PlayToResult();
        var first = Game.InstanceId;
        Tap("RematchBtn");
        Pass(() => IsShown(POPUPS.REMATCH_SENDER));
        Pass(1);
        // Whoever doesn't mean it goes on waiting.
        var question = LanguageManager.Instance.GetText("REMATCH_CANCEL_CONFIRMATION");
        // The first tap raises the question, the second backs out of it and the third raises it
        // again, so that it is open when the rival's answer comes.
        Tap("StartButton");
        Tap("SecondaryButton");
        Tap("StartButton");
        // The question is known by its text, since the popup's type alone wouldn't tell it from
        // another message.
        bool IsAsked() => stage.Scenes.FindComponents<PopUp>(false).Any(message => message.PopupComponent.IsActive && message.BodyTxt.Text == question);
        Assert.True(IsAsked());
        rival.Say(accepts ? new RematchAcceptPacket() : new RematchDeclinePacket());
        Pass(() => !IsShown(POPUPS.REMATCH_SENDER));
        Pass(1);
        Assert.False(IsAsked());
        // A yes must lead to a game with a new instance id, while a no leaves the player at the
        // result.
        if (accepts) Pass(() => Match.IsActive() && Game.InstanceId != first);
        else Assert.True(ResultPopups.IsShown);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Nobody_is_asked_for_another_game_who_asks_for_it_too(bool isLost)
    {
        var rival = PlayToResult(delay: 100);
        var first = Game.InstanceId;
        // Cutting the line before the tap means that the rival's request is sent while the
        // player's own is still stuck, and the two meet only after the line is mended.
        if (isLost) wire.Cut();
        Tap("RematchBtn");
        rival.Say(new RematchRequestPacket(Game.RoomId, 0));
        Pass(1);
        if (isLost) wire.Mend();
        var isAsked = false;
        // The flag is latched with |=, so a popup that shows for a single pass still counts. As &&
        // binds more tightly than ||, the wait ends either at the popup or at a new active game.
        Pass(() => (isAsked |= IsShown(POPUPS.REMATCH_RECIEVER)) || Match.IsActive() && Game.InstanceId != first);
        Assert.False(isAsked);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Nobody_is_offered_a_rematch_that_was_called_off_before_they_read_the_result(bool goes)
    {
        wire.Delay = 20;
        var rival = NewPlayer();
        rival.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        // A feature still shows something when the last move has been seen, and what is said of another game waits no longer.
        double? end = null;
        // Until the game ends, end is null and the comparison below is false, so nothing is held.
        // If it ends at 100, the result is held until 106.
        Match.GameEnded.Add(_ => end = Clock.RealTime);
        Match.HoldResultWhile(() => Clock.RealTime < end + 6);
        PlayOn(() => Game.IsGameOver);
        rival.Say(new RematchRequestPacket(Game.RoomId, 0));
        if (goes) rival.Leave();
        else rival.Say(new RematchDeclinePacket());
        // These 4.5 seconds lie within the six of the hold, so the request and its withdrawal are
        // both sent before the result may show.
        Pass(4.5);
        Assert.False(ResultPopups.IsShown);
        Pass(() => ResultPopups.IsShown);
        Pass(2);
        play.KeepPicture("called off " + goes);
        Assert.Equal((null, true), (play.Find("RematchBtn"), play.Find("NextBtn")?.IsActive));
    }

    [Fact]
    public void Whose_friend_says_no_to_another_game_in_their_team_waits_no_longer()
    {
        wire.Delay = 20;
        var friend = NewPlayer(reaction: 700);
        friend.Join(RuleType.RUSH, GameType.TYPE_2v2, 100, partner: TeamPartnerType.FRIENDS);
        // The room's id is read from the friend's game, so that game has to exist before the
        // player can join it.
        Pass(() => friend.Game != null);
        DuzuCache.StreakInfoShown = true;
        Match.TryRoomJoin(RuleType.RUSH, GameType.TYPE_2v2, 100, ConstantsDuzu.GameColorOrder[0], friend.Game!.RoomId, partnerType: TeamPartnerType.FRIENDS);
        PlayOn(() => Match.Game?.IsGameOver == true);
        Pass(() => ResultPopups.IsShown);
        Pass(1);
        Tap("Rematchbutton");
        Pass(() => IsShown(POPUPS.REMATCH_SENDER));
        Pass(1);
        friend.Say(new RematchDeclinePacket());
        Pass(1);
        Assert.Equal((false, null), (IsShown(POPUPS.REMATCH_SENDER), play.Find("Rematchbutton")));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Who_calls_another_game_off_as_the_other_one_agrees_to_it_doesnt_pay(bool isCut)
    {
        var rival = PlayToResult();
        Tap("RematchBtn");
        Pass(() => IsShown(POPUPS.REMATCH_SENDER));
        Pass(1);
        // Reads the server's store, because the client's own count can't tell of a stake taken
        // while its line is dead.
        long Purse() => Service<PlayerStore>().Find(Player.Pid)!.Coins;
        var before = Purse();
        // With the line cut, the server can't hear the two taps below before the rival's yes has
        // been said.
        if (isCut) wire.Cut();
        else wire.Hold(2000);
        // The table's time goes on, too.
        foreach (var button in new[] { "StartButton", "PrimaryButton" })
        {
            play.Tap(button);
            Pass(.3);
        }
        rival.Say(new RematchAcceptPacket());
        Pass(1);
        if (isCut) wire.Mend();
        Pass(() => InLobby);
        Pass(1);
        // They have wished it themselves.
        Assert.DoesNotContain(LanguageManager.Instance.GetText("SEAT_LOST"), play.Texts);
        Pass(9);
        Assert.Equal((before, null), (Purse(), Match.Game));
        // The rival's game has to go on although the player isn't in it.
        Assert.True(rival.Game!.IsActive());
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_no_to_another_game_that_a_dead_line_has_lost_is_said_again(bool asked)
    {
        var rival = PlayToResult();
        // Calling off one's own request takes two taps, the second to confirm, while turning down
        // the rival's takes one.
        if (asked) Tap("RematchBtn");
        else rival.Say(new RematchRequestPacket(Game.RoomId, 0));
        Pass(() => IsShown(asked ? POPUPS.REMATCH_SENDER : POPUPS.REMATCH_RECIEVER));
        Pass(1);
        wire.Cut();
        Tap(asked ? "StartButton" : "declineButton");
        if (asked) Tap("PrimaryButton");
        Pass(1);
        wire.Mend();
        // The refusal was tapped on a dead line, so the rival can hear of it only if it is sent
        // again after the mending.
        Pass(() => rival.Heard.OfType<RematchDeclineAckPacket>().Any());
        Assert.Equal((Player.Pid, ""), (rival.Last<RematchDeclineAckPacket>().Pid, rival.Last<RematchDeclineAckPacket>().declineSource));
        // A late yes to a rematch already refused must start nothing, and ten seconds give it time
        // to do so.
        rival.Say(new RematchAcceptPacket());
        Pass(10);
        Assert.Equal((false, false, null), (Match.IsActive(), IsShown(POPUPS.REMATCH_RECIEVER), play.Find("RematchBtn")));
    }
}
