/*
 * Checks how ResultPopupTwoVTwo.Teams splits a result into winners and losers. Team and Result
 * build its input from short strings, and the order of the ids in each half counts as well.
 */
namespace Duzu.Tests;

public sealed class ResultTests
{
    private static Team Team(string name, params string[] members)
    {
        var team = new Team("Team_" + name, name);
        foreach (var member in members) team.AddMemberToTeam(member);
        return team;
    }

    private static WinMeta Result(string winner, params (string Pid, int Rank)[] players)
    {
        var result = new WinMeta { UserId = winner };
        foreach (var (pid, rank) in players) result.RewardsMeta.Add(new() { UserId = pid, Rank = rank });
        return result;
    }

    /// <summary>Whoever left has rank 0 and stays with their team.</summary>
    [Theory]
    [InlineData("a", "a1 c1 b2 d2", "ac", "bd")]
    [InlineData("a", "a1 c0 b2 d2", "ac", "bd")]
    [InlineData("d", "a2 c2 b0 d1", "db", "ac")]
    [InlineData("b", "b1 a2", "b", "a")]
    [InlineData("d", "a1 c1 b2 d2", "ac", "bd")]
    public void Winners_stand_with_their_partners(string winner, string players, string winners, string losers)
    {
        var result = Result(winner, [.. players.Split(' ').Select(p => (p[..1], p[1] - '0'))]);
        // "b0" becomes player b with rank 0. In "a2 c2 b0 d1" b still wins through d, but stands
        // after d; in "b1 a2" the absent partners c and d are not listed.
        var (won, lost) = ResultPopupTwoVTwo.Teams(result, [Team("A", "a", "c"), Team("B", "b", "d")]);
        Assert.Equal(winners, string.Concat(won.Select(p => p.UserId)));
        Assert.Equal(losers, string.Concat(lost.Select(p => p.UserId)));
    }
}
