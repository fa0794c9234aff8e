namespace Duzu.Tests;

public class MovesTests
{
    private const int Base = BoardPosition.InBase, Home = BoardPosition.Home;

    // Seat 0 moves its first pawn; its others wait at home, so that seat 2's pawns are all that it meets.
    [Theory]
    [InlineData(RuleType.CLASSIC, 20, 3, 23, new[] { 23, Base, Base, Base }, 23, new[] { Base, Base, Base, Base }, true)] // a lone pawn is captured
    [InlineData(RuleType.CLASSIC, 20, 3, 23, new[] { 23, 23, Base, Base }, 23, new[] { 23, 23, Base, Base }, false)] // a pair protects itself
    [InlineData(RuleType.CLASSIC, 19, 3, 22, new[] { 22, Base, Base, Base }, 22, new[] { 22, Base, Base, Base }, false)] // a safe cell
    [InlineData(RuleType.CLASSIC, 25, 2, 27, new[] { 27, Base, Base, Base }, 27, new[] { 27, Base, Base, Base }, false)] // a start cell
    [InlineData(RuleType.CLASSIC, 50, 3, 53, new[] { 30, Base, Base, Base }, 53, new[] { 30, Base, Base, Base }, false)] // into the home lane
    [InlineData(RuleType.CLASSIC, 54, 3, Home, new[] { 30, Home, Base, Base }, Home, new[] { 30, Home, Base, Base }, true)] // home earns a roll, and captures nobody
    [InlineData(RuleType.BOLT, 34, 3, 1, new[] { 30, Base, Base, Base }, 1, new[] { 30, Base, Base, Base }, false)] // a locked lane: round again
    [InlineData(RuleType.DASH_DEATH, 2, 3, 5, new[] { 5, 12, 24, 36 }, 5, new[] { 0, 12, 24, 36 }, true)] // back to the lane's start
    [InlineData(RuleType.DASH_DEATH, 9, 2, 11, new[] { 5, 12, 24, 36 }, 11, new[] { 5, 12, 24, 36 }, true)] // a lane's end
    public void A_pawn_lands_and_captures_by_the_rules(RuleType rule, int from, int value, int hint, int[] rival, int to, int[] rivalAfter, bool rollsAgain)
    {
        var dash = rule == RuleType.DASH_DEATH;
        var table = new Table(rule, [0, 2]).Place(0, dash ? [from, 23, 35, 46] : [from, Home, Home, 40]).Place(2, rival);
        Assert.Equal(hint, table.Room.ProcessMoveQueryPacket(0, [value])[value][0].CellId);

        table.Roll(value);
        // Dash plays a pawn that has no alternative by itself.
        if (table.Room.State.GameStateEnum == GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION) table.Move(0);

        Assert.Equal(to, table.Pawns(0)[0]);
        Assert.Equal(rivalAfter, table.Pawns(2));
        Assert.Equal(rollsAgain ? 0 : 2, table.Room.State.CurrentIndex);
    }

    // Seat 0 lands where each of these has a pawn. In a game of two against two its partner sits opposite.
    [Theory]
    [InlineData(GameType.TYPE_4p, new[] { 1, 2, 3 }, new[] { 1, 2, 3 })] // each stands alone
    [InlineData(GameType.TYPE_2v2, new[] { 1 }, new[] { 1 })]
    [InlineData(GameType.TYPE_2v2, new[] { 1, 3 }, new int[0])] // partners protect each other
    [InlineData(GameType.TYPE_2v2, new[] { 2 }, new int[0])] // and capture none of their own
    [InlineData(GameType.TYPE_2v2, new[] { 1, 2 }, new[] { 1 })]
    public void A_pawn_without_a_second_one_of_its_team_on_the_cell_is_captured(GameType kind, int[] seats, int[] captured)
    {
        var table = new Table(RuleType.CLASSIC, [0, 2, 1, 3], kind).Place(0, 20, Home, Home, 40);
        foreach (var seat in seats) table.Place(seat, 23, Base, Base, Base);
        // The computer's choice and power-ups go by what a roll would bring.
        Assert.Equal(captured.Length > 0, table.Room.GetGain(table[0], 3).Gain == PowerUpNudge.POWER_UP_KILL);
        table.Roll(3).Move(0);
        Assert.Equal(captured, seats.Where(seat => table.Pawns(seat)[0] == Base));
    }

    [Fact]
    public void A_move_query_about_some_pawns_is_answered_for_those_alone()
    {
        var room = new Table(RuleType.CLASSIC, [0, 2]).Place(0, 20, Base, 54, 30).Room;
        var cells = room.ProcessMoveQueryPacket(0, [3, 6, 3], [1, 2]);
        Assert.Equal(["3: -999 -2", "6: 1 -999"], cells.Select(value => $"{value.Key}: {string.Join(" ", value.Value.Select(cell => cell.CellId))}"));
    }

    [Fact]
    public void A_capture_opens_the_bolt_lane()
    {
        var table = new Table(RuleType.BOLT, [0, 2]).Place(0, 20, 34, Base, Base).Place(2, 22, Base, Base, Base);
        Assert.False(table.Room.CanEnterHouse(0));
        table.Roll(2).Move(0).Roll(3).Move(1);
        Assert.Equal([22, 37, Base, Base], table.Pawns(0));
        Assert.Equal(new() { [0] = true, [2] = false }, table.Room.GetHomeLaneUnlockStatus());
    }

    [Theory]
    [InlineData(RuleType.CLASSIC, 0, Base, 1, false, new[] { -1, 1 })]
    [InlineData(RuleType.CLASSIC, 0, 10, 14, false, new[] { 10, 11, 12, 13, 14 })]
    [InlineData(RuleType.CLASSIC, 1, 11, 58, false, new[] { 11, 12, 57, 58 })]
    [InlineData(RuleType.CLASSIC, 0, 54, Home, false, new[] { 54, 55, 56, -2 })]
    [InlineData(RuleType.CLASSIC, 0, 5, Base, true, new[] { 5, 4, 3, 2, 1, -1 })]
    [InlineData(RuleType.BOLT, 0, 34, 2, false, new[] { 34, 35, 0, 1, 2 })]
    [InlineData(RuleType.RUSH, 1, 12, 10, true, new[] { 12, 11, 10 })]
    [InlineData(RuleType.DASH_DEATH, 3, 17, 12, true, new[] { 17, 16, 15, 14, 13, 12 })]
    public void A_pawn_passes_every_cell_of_its_way(RuleType rule, int seat, int from, int to, bool captured, int[] way) =>
        Assert.Equal(way, HeadlessGame.Create(rule, 0, 1, new()).GenerateMovementArray(new(seat, 0, from, to, 0, captured)));
}
