/*
 * Disturbs the line between the player and a scripted rival around the end of a RUSH game. Meet
 * seats both, and AgreeOnAnother goes on from there to the countdown of a second game. The tests
 * cut the line or hold it, let the rival act meanwhile, and check what the player reads once the
 * line works again. The rival's own view tells when the server has moved on, as the player can't
 * hear it.
 */
using Duzu.Backend.Tests;

namespace Duzu.Tests;

/// <summary>The line falters or dies just as one game ends and another one is agreed on.</summary>
public sealed class MissedResultTests : SlowTable
{
    /// <summary>
    /// Set by Meet, which must run before the other helpers use it.
    /// </summary>
    private ScriptedClient rival_ = null!;

    private void Meet()
    {
        wire.Delay = 100;
        rival_ = NewPlayer();
        rival_.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
    }

    /// <summary>
    /// Plays the first game to its end and stops in the countdown to the second, which both have
    /// agreed to.
    /// </summary>
    private void AgreeOnAnother()
    {
        Meet();
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        Pass(1);
        Tap("RematchBtn");
        Pass(() => rival_.Heard.Exists(packet => packet is RematchRequestAckPacket));
        rival_.Say(new RematchAcceptPacket());
        Pass(() => Game.IsInCountDown());
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Whose_line_died_in_the_countdown_to_another_game_reads_in_the_lobby_that_it_is_over(bool hasComeBack)
    {
        AgreeOnAnother();
        // In one case the line has already been lost and restored once within the same countdown,
        // which gives the client a new game object.
        if (hasComeBack)
        {
            var before = Game;
            wire.Cut();
            // What has arrived already is heard.
            Pass(.1);
            stage.Scenes.FindComponents<GameConnectionHandler>(false).Single().Reconnect();
            wire.Mend();
            Pass(() => Game != before);
            Assert.True(Game.IsInCountDown());
        }
        wire.Cut();
        // The second game begins and ends without the player; both steps are read from the rival's
        // side.
        Pass(() => rival_.Game!.IsActive());
        Pass(() => rival_.Game!.IsGameOver);
        // Until the table is cleared.
        Pass(70);
        wire.Mend();
        // The question may or may not be up by now, so it is answered if it is there.
        if (play.Texts.Contains("Try again")) Tap("PrimaryButton");
        Pass(() => InLobby);
        Pass(1);
        Assert.Contains(LanguageManager.Instance.GetText("GAME_ENDED_MEANWHILE"), play.Texts);
        Assert.Null(Match.Game);
    }

    /// <summary>
    /// The rival asks after hearing the end, so the server sends the two messages in this order
    /// although the player's line is held.
    /// </summary>
    private void AskForAnotherAfterTheEnd()
    {
        Pass(() => rival_.Heard.Exists(packet => packet is GameEndPacket));
        rival_.Say(new RematchRequestPacket(Game.RoomId, 0));
    }

    [Fact]
    public void Who_hears_of_the_end_and_of_the_wish_for_another_game_at_once_sees_one_after_the_other()
    {
        Meet();
        List<string> told = [];
        // Records the packets in the order in which the client has processed them, which is what
        // the test compares.
        Match.Processed.Add(packet => told.Add(packet.GetType().Name));
        // Near the end and on the rival's turn, so that the game runs out without a move of the
        // player while the line is held.
        PlayOn(() => Game.GetSecondsRemaining() < 6 && !Match.IsMyTurn());
        wire.Hold(14_000);
        AskForAnotherAfterTheEnd();
        Pass(() => play.Texts.Contains("Accept"));
        Assert.Equal(["GameEndPacket", "RematchAckPacket", "RematchRequestAckPacket"],
            told.Where(packet => packet == "GameEndPacket" || packet.StartsWith("Rematch", StringComparison.Ordinal)));
    }

    [Fact]
    public void Who_read_of_a_bad_line_over_the_end_sees_the_result_though_another_game_was_asked_for()
    {
        Meet();
        PlayOn(() => Game.GetSecondsRemaining() < 5 && Match.IsMyTurn());
        wire.Hold(14_000);
        Pass(1.2);
        // The hold must have lasted long enough for the client to notice the bad line before the
        // rival asks.
        PlayOn(Match.IsReconnecting);
        AskForAnotherAfterTheEnd();
        Pass(() => play.Texts.Contains("Accept"));
        // Both must still be there after a while: neither the result nor the question may push the
        // other away.
        Pass(5);
        Assert.True(ResultPopups.IsShown);
        Assert.Contains("Accept", play.Texts);
    }
}
