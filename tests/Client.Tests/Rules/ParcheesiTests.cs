namespace Duzu.Tests;

public class ParcheesiTests
{
    private const int Base = BoardPosition.InBase, Home = BoardPosition.Home;

    private static Table Start(int[] mine, int[] theirs) => new Table(RuleType.PARCHEESI, [0, 2]).Place(0, mine).Place(2, theirs);

    /// <summary>The pawns that seat 0 can move after the roll, by value; nothing when the room has played.</summary>
    private static string Choice(Table table) => table.Room.State.GameStateEnum != GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION ? ""
        : string.Join(" ", table.Room.GeneratePawnHighlightMeta(table[0])
            .Select(value => $"{value.Key}:{string.Concat(value.Value.Select(pawn => pawn.PawnId))}"));

    [Theory]
    [InlineData(new[] { 20, 30, Home, Home }, new[] { Base, Base, Base, Base }, 3, 4, "3:01 4:01")]
    [InlineData(new[] { 20, 30, Home, Home }, new[] { 23, 23, Base, Base }, 3, 4, "3:1 4:1")] // nobody passes a pair
    [InlineData(new[] { 20, 20, 17, Home }, new[] { Base, Base, Base, Base }, 4, 2, "4:01 2:012")] // nor the own one
    [InlineData(new[] { 20, 30, Home, Home }, new[] { 28, Base, Base, Base }, 6, 2, "6:01 2:01")]
    [InlineData(new[] { 24, 30, Home, Home }, new[] { 28, Base, Base, Base }, 4, 2, "4:1 2:01")] // one pawn holds a safe cell
    [InlineData(new[] { 20, 30, Base, Base }, new[] { Base, Base, Base, Base }, 5, 2, "5:23 2:01")] // a five brings a pawn out
    [InlineData(new[] { 20, 30, Base, Base }, new[] { Base, Base, Base, Base }, 2, 3, "2:0123 3:0123")] // two and three do, too
    [InlineData(new[] { 20, 20, 30, Home }, new[] { Base, Base, Base, Base }, 4, 4, "4:02")] // a double has taken the pair apart: who stayed rests
    public void A_player_chooses_among_the_moves_that_the_rules_allow(int[] mine, int[] theirs, int first, int second, string choice) =>
        Assert.Equal(choice, Choice(Start(mine, theirs).Roll(first, second)));

    [Fact]
    public void Each_die_and_each_reward_is_played_once_and_rewards_come_first()
    {
        var table = Start([20, 40, 50, Home], [23, 30, Base, Base]).Roll(3, 1).Move(0);
        Assert.Equal([Base, 30, Base, Base], table.Pawns(2));
        // Twenty cells for the capture come before the other die.
        Assert.Equal("20:012", Choice(table));
        table.Move(1).Move(0, move: 1);
        Assert.Equal([24, 60, 50, Home], table.Pawns(0));
        Assert.Equal(2, table.Room.State.CurrentIndex);
    }

    [Fact]
    public void A_pawn_that_comes_out_captures_another_on_its_start_cell()
    {
        var table = Start([Base, 20, 30, Home], [4, 40, Base, Base]).Roll(5, 1).Move(0);
        Assert.Equal((4, Base), (table.Pawns(0)[0], table.Pawns(2)[0]));
    }

    [Fact]
    public void The_third_double_sends_the_farthest_pawn_back_to_base()
    {
        var table = Start([20, 40, Home, Home], [Base, Base, Base, Base]);
        for (var i = 0; i < 2; i++) table.Roll(1, 1).Move(0).Move(0, move: 1);
        Assert.Equal(0, table.Room.State.CurrentIndex);
        table.Roll(6, 6);
        Assert.Equal([24, Base, Home, Home], table.Pawns(0));
        Assert.Equal(2, table.Room.State.CurrentIndex);
    }
}
