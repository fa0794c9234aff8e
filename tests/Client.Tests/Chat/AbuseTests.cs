/*
 * Follows how long a silenced or muted player stays so in the one shared AbuseController. The
 * first test signs two accounts in and out and reads after each step which of three ids are
 * silenced. The second names two tables in turn and asks who is still muted there.
 */
namespace Duzu.Tests;

public sealed class AbuseTests : ClientWorld
{
    [Fact]
    public void Whom_a_player_doesnt_want_to_hear_is_known_until_the_program_ends_and_to_nobody_else()
    {
        string[] Silenced() => [.. new[] { "loud", "rude", "kept" }.Where(AbuseController.Instance.IsSilenced)];
        AbuseController.Instance.OnLogin("me", ["loud"]);
        AbuseController.Instance.BlockPid("rude");
        PlayerSession.End();
        AbuseController.Instance.OnLogin("me", null);
        // "loud" came with the sign-in and "rude" from BlockPid. Both outlast the end of the
        // session, and a sign-in with null instead of a list takes neither away.
        Assert.Equal(["loud", "rude"], Silenced());
        // A server that keeps them has the last word.
        AbuseController.Instance.OnLogin("me", ["kept"]);
        // The new list replaces the earlier one, so "loud" goes, while "rude", blocked on this
        // side, stays.
        Assert.Equal(["rude", "kept"], Silenced());
        AbuseController.Instance.OnLogin("you", null);
        Assert.Empty(Silenced());
    }

    /// <summary>Computer players have the same ids at all tables.</summary>
    [Fact]
    public void What_was_chosen_for_a_computer_ends_with_its_table()
    {
        var (computer, abuse) = (LocalGamePlayer.BotPrefix + 1, AbuseController.Instance);
        bool[] MutedAt(string room)
        {
            abuse.OnTable(room);
            return [abuse.IsMuted(computer), abuse.IsMuted("loud")];
        }
        abuse.OnTable("first");
        abuse.MutePid(computer);
        abuse.MutePid("loud");
        Assert.Equal([true, true], MutedAt("first"));
        // Another room's name drops the computer's mute only; a person's mute goes along.
        Assert.Equal([false, true], MutedAt("second"));
    }
}
