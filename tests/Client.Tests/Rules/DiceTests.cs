/*
 * Checks the odds of the dice and the advice on power-ups against tables set up by hand. The odds
 * are measured by rolling 20,000 times and comparing percentages within a small margin, while
 * rules without chance, such as no third six, are checked exactly. What a seat has been through is
 * set with its turn and six counters before the first roll, since those shift the odds.
 */
namespace Duzu.Tests;

public class DiceTests
{
    private const int Rolls = 20_000;
    private const int Base = BoardPosition.InBase;

    /// <summary>How often each face falls for seat 0, in percent.</summary>
    private static int[] Share(BaseSimulationRoom room)
    {
        // The face is the index, so slot 0 stays empty and is skipped. In the result, index 5 is
        // therefore the six.
        var faces = new int[7];
        for (var i = 0; i < Rolls; i++) faces[room.GetDiceRollValue(0)]++;
        return [.. faces.Skip(1).Select(count => (int)Math.Round(100.0 * count / Rolls))];
    }

    [Theory]
    [InlineData(0, 25)]
    [InlineData(1, 40)]
    [InlineData(3, 80)]
    [InlineData(4, 99)]
    [InlineData(9, 99)]
    public void The_first_six_gets_likelier_with_every_turn_without_one(int idleTurns, int sixes)
    {
        var table = new Table(RuleType.CLASSIC, [0, 2]);
        for (var i = 0; i < idleTurns; i++) table[0].IncrementTurnCount(false);
        Assert.InRange(Share(table.Room)[5], sixes - 1, sixes + 1);
    }

    /// <summary>Of the faces that are left each is as likely as in any roll; nobody can buy a third six.</summary>
    [Theory]
    [InlineData(Powers.HIGH, 0, "0 0 0 25 25 50")]
    [InlineData(Powers.HIGH, 2, "0 0 0 50 50 0")]
    [InlineData(Powers.Low, 0, "33 33 33 0 0 0")]
    [InlineData(Powers.EVEN, 0, "0 25 0 25 0 50")]
    [InlineData(Powers.ODD, 0, "33 0 33 0 33 0")]
    public void A_power_up_rolls_only_its_own_faces(Powers power, int sixes, string expected)
    {
        var table = new Table(RuleType.CLASSIC, [0, 2]).Place(0, 53, 20, Base, Base);
        // A six that is counted and then reset puts the seat past its first six, with none counted
        // in the present turn. Otherwise the raised odds of the first six would blur the shares.
        table[0].IncrementSixRolled();
        table[0].ResetSixCount();
        for (var six = 0; six < sixes; six++) table[0].IncrementSixRolled();
        var faces = new int[7];
        for (var roll = 0; roll < Rolls; roll++) faces[table.Room.GetDiceRollValue(table[0], power.Faces())]++;
        foreach (var (count, percent) in faces.Skip(1).Zip(expected.Split(' ').Select(int.Parse)))
            Assert.InRange(100.0 * count / Rolls, percent - 1.5, percent + 1.5);
    }

    [Fact]
    public void A_six_taken_from_two_paid_dice_is_followed_by_no_third_six()
    {
        var table = new Table(RuleType.CLASSIC, [0, 2]).Place(0, 20, 34, Base, Base);
        // Uses up the first six of the turn.
        table.Roll(6).Move(0);
        // It was told ahead before they were bought.
        (table[0].StoredDiceRoll, table[0].OfferedDice) = (6, new() { [Powers.MULTIROLL1] = 6, [Powers.MULTIROLL2] = 3 });
        // Taking the first paid die is the second six, so the stored 6 would be a third and has to
        // be replaced by something from 1 to 5.
        Assert.True(table.Room.ProcessMessage(table[0].Pid, new DiceRollActionPacket(0, Powers.MULTIROLL1.Id())));
        Assert.InRange(table.Room.GetStoredDiceRollForPowerup(table[0], Powers.NONE), 1, 5);
    }

    /// <summary>
    /// The distance decides: 25 - 20 = 5 is within HIGH, 23 - 20 = 3 within Low. In the last case
    /// only a 6 would capture, and after two sixes that can't be rolled.
    /// </summary>
    [Theory]
    [InlineData("a pawn stands 5 ahead", Powers.HIGH, PowerUpNudge.POWER_UP_KILL, 20, 25)]
    [InlineData("a pawn stands 3 ahead", Powers.Low, PowerUpNudge.POWER_UP_KILL, 20, 23)]
    [InlineData("all are in the base", Powers.HIGH, PowerUpNudge.POWER_UP_NEST, Base, 22)]
    [InlineData("nothing is near", Powers.NONE, PowerUpNudge.NONE, 20, 40)]
    [InlineData("after a six", Powers.HIGH, PowerUpNudge.POWER_UP_CONSECUTIVE_SIX, 20, 40, 1)]
    [InlineData("only the third six would capture", Powers.NONE, PowerUpNudge.NONE, 20, 26, 2)]
    public void A_power_up_is_advised_when_it_brings_something(string when, Powers power, PowerUpNudge why, int own, int other, int sixes = 0)
    {
        var table = new Table(RuleType.CLASSIC, [0, 2]).Place(0, own, Base, Base, Base).Place(2, other, Base, Base, Base);
        for (var six = 0; six < sixes; six++) table[0].IncrementSixRolled();
        var advice = table.Room.Advise(table[0]);
        // No advice is null and compares as NONE for both parts.
        Assert.True((advice?.Power ?? Powers.NONE, advice?.Why ?? PowerUpNudge.NONE) == (power, why), when);
        // Pawn 0 captures the other's pawn 0.
        if (why == PowerUpNudge.POWER_UP_KILL) Assert.Equal((0, 2, 0), (advice!.Pawns.Single(), advice.Rival!.UserIndex, advice.Rival.PawnId));
    }

    [Fact]
    public void Nobody_rolls_three_sixes_in_a_turn()
    {
        var table = new Table(RuleType.CLASSIC, [0, 2]);
        table[0].IncrementSixRolled();
        table[0].IncrementSixRolled();
        // Exactly zero, without a margin: one six in all the rolls that rounds up to a percent
        // would break the rule.
        Assert.Equal(0, Share(table.Room)[5]);
    }

    [Theory]
    [InlineData(false, 8, 14)]
    [InlineData(true, 8, 33)] // five chances in fifteen
    [InlineData(true, 3, 14)] // it isn't due yet
    public void An_overdue_capture_is_likelier_where_the_room_helps(bool helps, int turnsWithout, int fours)
    {
        // The rival stands 4 ahead of the pawn on 20, so the four is the face that captures. Its
        // usual share is one in seven, about 14 percent, because the six counts double.
        var table = new Table(RuleType.CLASSIC, [0, 2], GameType.TYPE_1v1, helps: helps).Place(0, 20, 53, Base, Base).Place(2, 24, Base, Base, Base);
        table[0].IncrementSixRolled();
        table[0].ResetSixCount();
        // Twelve turns with one capture among them. For 8 turns without, the capture falls at i =
        // 3 and i = 4 to 11 follow; for 3 it falls at i = 8.
        for (var i = 0; i < 12; i++) table[0].IncrementTurnCount(isCapture: i == 11 - turnsWithout);
        Assert.InRange(Share(table.Room)[3], fours - 1, fours + 1);
    }
}
