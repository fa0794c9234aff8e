/*
 * Plays short scenes on a Table and compares what the room told the players, mostly the last line
 * of Told. A scene places pawns, orders a roll and, where a choice is left, makes the move by
 * hand; a roll with no real choice is played by the room itself. In the told lines "next -1" means
 * that the turn waits for the same player to pick a pawn, and any other number is the seat that
 * rolls next. Rush scenes also move the clock through Table.Time.
 */
namespace Duzu.Tests;

public class TurnsTests
{
    private const int Base = BoardPosition.InBase, Home = BoardPosition.Home;

    /// <summary>
    /// A pawn of seat 0 on 54 needs exactly a 3 to come home, so a 4 or a 6 overshoots and that
    /// pawn doesn't count as a choice. Two pawns on the same cell count as one move.
    /// </summary>
    [Theory]
    [InlineData(3, new[] { Base, Base, Base, Base }, "0 rolled 3, next 1, wasted")]
    [InlineData(6, new[] { Base, Base, Base, Base }, "0 rolled 6, next -1")] // which one comes out is the player's choice
    [InlineData(6, new[] { Base, Home, Home, Home }, "0 rolled 6, next 0")] // only one can: it comes out, and the six earns a roll
    [InlineData(6, new[] { 54, Base, Home, Home }, "0 rolled 6, next 0")] // the one on the board can't use it: the other comes out
    [InlineData(6, new[] { 10, Base, Home, Home }, "0 rolled 6, next -1")] // both can
    [InlineData(3, new[] { 10, Base, Base, Base }, "0 rolled 3, next 1")] // no choice
    [InlineData(3, new[] { 10, 10, Base, Base }, "0 rolled 3, next 1")] // the same move with either
    [InlineData(3, new[] { 10, 11, Base, Base }, "0 rolled 3, next -1")]
    [InlineData(6, new[] { 10, Base, Base, Base }, "0 rolled 6, next -1")]
    [InlineData(4, new[] { 54, 10, Base, Base }, "0 rolled 4, next 1")] // the first would overshoot
    [InlineData(6, new[] { 54, 55, Home, Home }, "0 rolled 6, next 1, wasted")] // a six of no use earns nothing
    public void A_roll_is_wasted_or_played_or_left_to_the_player(int value, int[] pawns, string told)
    {
        var table = new Table(RuleType.CLASSIC, [0, 1]).Place(0, pawns);
        Assert.Equal([told], table.Roll(value).Told);
    }

    [Fact]
    public void The_third_six_loses_the_turn()
    {
        // The first six brings pawn 0 out to cell 1 and the second takes it to 7. The third is
        // lost before any move, so the pawn is still on 7 afterwards.
        var table = new Table(RuleType.CLASSIC, [0, 1]).Roll(6).Move(0).Roll(6).Move(0).Roll(6);
        Assert.Equal("0 rolled 6, next 1, wasted", table.Told[^1]);
        Assert.Equal([7, Base, Base, Base], table.Pawns(0));
    }

    [Fact]
    public void Only_the_player_whose_turn_it_is_plays_and_only_their_own_pawns()
    {
        var table = new Table(RuleType.CLASSIC, [0, 1]).Place(0, 10, 20, Base, Base);
        Assert.False(table.Room.ProcessMessage("p1", new DiceRollActionPacket(1, "0")));
        Assert.False(table.Room.ProcessMessage("p0", new PawnMoveActionPacket(0, 0, 0)));
        table.Roll(2);
        Assert.False(table.Room.ProcessMessage("p0", new PawnMoveActionPacket(1, 0, 0)));
        // Ordered dice are a switch of the room that Table turns on; with it off the room refuses
        // the packet, even from the player whose turn it is.
        table.Room.TakesOrderedDice = false;
        Assert.False(table.Room.ProcessMessage("p0", new DebugDicePacket(6, false)));
        // A pawn that can't move, or that there isn't, leaves the turn where it is.
        table.Move(3).Move(99).Move(1);
        Assert.Equal(["0 rolled 2, next -1", "0 moved, next -1", "0 moved, next -1", "0 moved, next 1"], table.Told);
    }

    [Fact]
    public void A_player_who_finishes_passes_the_turn_on_and_the_last_but_one_ends_the_game()
    {
        var table = new Table(RuleType.CLASSIC, [0, 1, 2]);
        // Seat 0 needs a 3 from 54, and seat 1 needs a 3 from 59, because the home lanes of the
        // seats have different cell numbers. With one pawn left to move, both rolls play
        // themselves.
        table.Place(0, Home, Home, Home, 54).Place(1, Home, Home, 67 - 10, 10);
        table.Roll(3);
        Assert.Equal("0 rolled 3, next 1, rank 1", table.Told[^1]);
        table.Place(1, Home, Home, Home, 59).Roll(3);
        Assert.Equal("end: p0 1, p1 2, p2 3", table.Told[^1]);
        Assert.False(table.Room.IsActive());
    }

    [Fact]
    public void Players_who_have_not_finished_are_ranked_by_how_far_they_are()
    {
        var table = new Table(RuleType.CLASSIC, [0, 1, 2, 3]);
        // One winner is enough to end this game, so the 3 that brings p0 home also ranks the other
        // three, who are still on their way. Two pawns home put p2 ahead of p3 and p1.
        table.Room.MaxWinners = 1;
        table.Place(0, Home, Home, Home, 54).Place(1, 20, Base, Base, Base).Place(2, Home, Home, 30, 40).Place(3, 10, 10, Base, Base).Roll(3);
        Assert.Equal("end: p0 1, p2 2, p3 3, p1 4", table.Told[^1]);
    }

    [Fact]
    public void The_statistics_tell_all_of_a_players_last_move()
    {
        var table = new Table(RuleType.CLASSIC, [0, 1, 2]).Place(0, Home, Home, Home, 54);
        // Set after the pawns are placed, so that the rows of the start of the game stay out. The
        // expected list is compared whole, order included.
        table.Time.Statistics = new RoomTime.Rows();
        table.Roll(3);
        Assert.Equal(
        [
            "game_pawn_move 4 progression 100-000-000-000 home",
            "game_pawn_move 3 home auto_3 0",
            "debug 3 last_move dice True",
            "game_end 1 offline custom_3 CLASSIC p0",
            "game_pawn_move 1 progression 100-000-000-000 gameEnd",
            "debug 3 last_move_2 dice False",
            "game_dice_roll 3 tap 1 2 local",
        ], table.Time.Statistics.Counted);
    }

    [Fact]
    public void The_statistics_number_the_rolls_of_a_turn()
    {
        var table = new Table(RuleType.CLASSIC, [0, 1, 2]).Place(0, 10, 20, Base, Base);
        table.Time.Statistics = new RoomTime.Rows();
        // Seat 0 rolls a 6 and then the 3 it earned, numbered 1 and 2; the final 2 belongs to seat
        // 1, where the count starts over. The number is the fourth word of a row.
        table.Roll(6).Move(0).Roll(3).Move(0).Roll(2);
        Assert.Equal(["1", "2", "1"], table.Time.Statistics.Counted.Where(row => row.StartsWith("game_dice_roll")).Select(row => row.Split(' ')[3]));
    }

    [Fact]
    public void A_finishing_move_by_hand_names_the_next_player()
    {
        // Three of four pawns home are enough here, so that a choice is left at the end.
        var rule = GameRulesConfiguration.Packed.Rules[RuleType.CLASSIC] with { PawnsCompleteForWin = 3 };
        var table = new Table(RuleType.CLASSIC, [0, 1, 2], rule: rule).Place(0, Home, Home, 54, 10).Roll(3).Move(2);
        Assert.Equal("0 moved, next 1, rank 1", table.Told[^1]);
        Assert.Equal(1, table.Room.State.CurrentIndex);
        Assert.Equal(GameStateEnum.WAITING_FOR_ROLL_ACTION, table.Room.State.GameStateEnum);
    }

    [Fact]
    public void A_player_who_leaves_passes_the_turn_on_and_the_last_one_wins()
    {
        var table = new Table(RuleType.CLASSIC, [0, 1, 2]);
        table.Room.RemoveUser("p0");
        Assert.Equal("p0 left, next 1", table.Told[^1]);
        table.Roll(3);
        // The roll of 3 is wasted with p1's pawns in base, so p2 is on turn when it closes. That
        // leaves p1 alone, who gets rank 1, while those who left get -1.
        table.Room.ProcessClosePacket(new("p2", "", "", 0, ""));
        Assert.Equal("end: p1 1, p0 -1, p2 -1", table.Told[^1]);
    }

    [Fact]
    public void The_player_whose_turn_it_is_at_the_end_of_a_rush_has_the_last_move()
    {
        // The 2 can be played from 12 or from 1, so the room waits for a choice while the time
        // runs out. Moving pawn 0 takes it to 14, where a pawn of seat 1 stands, and that late
        // move still counts.
        var table = new Table(RuleType.RUSH, [0, 1, 2]).Place(0, 12, 1, 1, 1).Place(1, 14, 10, 10, 10);
        table.Time.Pass(299_000);
        table.Roll(2);
        table.Time.Pass(20_000);
        Assert.True(table.Room.IsActive());
        table.Move(0);
        Assert.Equal("end: p0 1, p1 2, p2 2", table.Told[^1]);
        Assert.Equal(10, table.Room.RankVector[0].GameScore);
    }

    [Fact]
    public void The_last_roll_of_a_rush_passes_on_when_its_player_leaves()
    {
        var table = new Table(RuleType.RUSH, [0, 1, 2]);
        // The time is up, but p0 still has a roll to make. When p0 leaves, that last roll goes to
        // p1, and the game ends after it rather than at once.
        table.Time.Pass(301_000);
        table.Room.RemoveUser("p0");
        Assert.True(table.Room.IsActive());
        table.Roll(2);
        Assert.Equal("end: p1 1, p2 1, p0 -1", table.Told[^1]);
    }

    /// <summary>
    /// From 13 seat 1 is ahead of its own start at 10, and that decides between equal scores when a
    /// winner is needed. With 20 points each, the earlier score time, 1000 against 2000, puts p1
    /// first.
    /// </summary>
    [Theory]
    [InlineData(false, 0, 13, "end: p1 1, p0 1")]
    [InlineData(true, 0, 13, "end: p1 1, p0 2")]
    [InlineData(true, 0, 10, "end: p0 1, p1 2")]
    [InlineData(true, 20, 10, "end: p1 1, p0 2")] // who had them first
    public void A_rush_with_equal_scores_has_one_winner_only_where_the_room_needs_one(bool needsWinner, int score, int cell, string told)
    {
        var table = new Table(RuleType.RUSH, [0, 1], GameType.TYPE_1v1).Place(1, cell, 10, 10, 10);
        foreach (var player in new[] { table[0], table[1] }) player.IncrementGameScore(score);
        // The times are written after the points are given, so the ranking sees these values and
        // not the moment of scoring.
        if (score > 0) (table[1].LastScoreUpdatedTime, table[0].LastScoreUpdatedTime) = (1000, 2000);
        table.Room.NeedsWinner = needsWinner;
        table.Time.Pass(301_000);
        table.Roll(1);
        Assert.Equal(told, table.Told[^1]);
    }

    [Fact]
    public void A_player_who_has_finished_plays_for_the_partner()
    {
        var table = new Table(RuleType.CLASSIC, [0, 1, 2, 3], GameType.TYPE_2v2);
        var (first, partner) = (table[0], table.Room.State.SeatedPlayers[1]!);
        Assert.Equal(first.TeamId, partner.TeamId);
        // The 3 finishes p0 and earns another roll. A partner's pawn on 61 can't use the 2, which
        // leaves 20 to 22 as the one move, played without a choice.
        table.Place(0, Home, Home, Home, 54).Place(1, Home, Home, 61, 20).Roll(3);
        Assert.True(first.SelfGameCompleted);
        Assert.True(table.Room.IsActive());
        // The roll earned by coming home is played with the partner's pawn.
        table.Roll(2);
        Assert.Equal(22, table.Pawns(1)[3]);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void The_others_play_on_when_one_of_a_team_leaves_while_a_partners_pawn_is_to_be_moved(int leaving)
    {
        var table = new Table(RuleType.CLASSIC, [0, 1, 2, 3], GameType.TYPE_2v2);
        // The second roll, a 2, fits the partner's pawns on 30 and on 20, so the room is waiting
        // for p0 to choose when one of the two leaves.
        table.Place(0, Home, Home, Home, 54).Place(1, 30, 20, Base, Base).Roll(3).Roll(2);
        table.Room.RemoveUser($"p{leaving}");
        Assert.Equal($"p{leaving} left, next {leaving + 1}", table.Told[^1]);
    }
}
