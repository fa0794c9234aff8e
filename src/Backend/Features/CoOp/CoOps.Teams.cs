/*
 * Lets players invite each other, refuse, accept or follow a link, and merges their teams. Update
 * picks the method by the kind of request, and each answers with a status code for the client.
 * Invitations are rows of coOpInvitations with recipient, sender and season; InvitationsFor reads
 * them and Forget removes them. Accept and FollowLink lead on to Join, which makes one team of two
 * and checks the seats itself, since an invitation reserves none.
 */
namespace Duzu.Backend.CoOp;

// How teams come together.
public sealed partial class CoOps
{
    /// <summary>
    /// Limits the rows that InvitationsFor reads, and thereby the invitations among which Accept
    /// looks.
    /// </summary>
    private const int LongestList = 200;

    /// <summary>Changes a team as a player wishes, and tells everybody whom it concerns.</summary>
    private TeamUpdateStatusCode Update(CoOpMember member, GlobalTeamUpdatePacketParams asked)
    {
        var other = asked.PlayerIds.FirstOrDefault("");
        // The arm for two ids, where the second is the season key from a link, has to stand before
        // the plain ACCEPT_INVITE, which would cover it too.
        return asked.UpdateType switch
        {
            GlobalTeamUpdateType.SEND_INVITE => Invite(member, other),
            GlobalTeamUpdateType.REJECT_INVITE => Forget(member.Pid, other) ? TeamUpdateStatusCode.TeamUpdateSuccess : TeamUpdateStatusCode.TeamInviteNotFound,
            GlobalTeamUpdateType.ACCEPT_INVITE when asked.PlayerIds.Length > 1 => FollowLink(member, other, asked.PlayerIds[1]),
            GlobalTeamUpdateType.ACCEPT_INVITE => Accept(member, other),
            _ => TeamUpdateStatusCode.TeamUpdateFailed,
        };
    }

    private TeamUpdateStatusCode Invite(CoOpMember member, string other)
    {
        var team = TeamOf(member);
        // Counts people only: computer players give way as soon as somebody joins.
        if (team.People.Length >= Rules.Seats) return TeamUpdateStatusCode.TeamFull;
        if (team.People.Any(one => one.Pid == other)) return TeamUpdateStatusCode.TeamParticipantAlreadyExists;
        // Suggest leaves out friends, so both tests are needed.
        if (!friends.AreFriends(member.Pid, other) && !Suggest(member.Pid, team).Contains(other)) return TeamUpdateStatusCode.TeamInviteInvalid;
        var knows = Find(other, member.Season) != null;
        // The number of changed rows tells whether the invitation is new. A row from another
        // season is moved to this one and counts 1; a row from this season fails the WHERE and
        // counts 0.
        var isNew = ops.Database.Execute(
            "INSERT INTO coOpInvitations (pid, sender, season) VALUES ($pid, $sender, $season) ON CONFLICT "
                + "DO UPDATE SET season = $season WHERE season <> $season",
            ("$pid", other), ("$sender", member.Pid), ("$season", member.Season)) > 0;
        if (!isNew) return TeamUpdateStatusCode.TeamInviteAlreadySent;
        // The invitation must be stored by now: Enter lets in a player with too few games because
        // IsFor finds that row.
        if (knows) TellTeam(other);
        // It's the first they hear of the event: they ask for the rest.
        else Tell(other);
        return TeamUpdateStatusCode.TeamUpdateSuccess;
    }

    /// <summary>
    /// The number of deleted rows tells whether there was an invitation. The season isn't looked at
    /// here, which is why Accept asks InvitationsFor first.
    /// </summary>
    private bool Forget(string pid, string sender) =>
        ops.Database.Execute("DELETE FROM coOpInvitations WHERE pid = $pid AND sender = $sender", ("$pid", pid), ("$sender", sender)) > 0;

    /// <summary>Accepts an invitation. That also succeeds for a player who has joined already, and didn't hear so.</summary>
    private TeamUpdateStatusCode Accept(CoOpMember member, string sender) =>
        TeamOf(member).People.Any(one => one.Pid == sender) ? TeamUpdateStatusCode.TeamUpdateSuccess
            : InvitationsFor(member).Contains(sender) && Forget(member.Pid, sender) ? Join(member, sender)
            : TeamUpdateStatusCode.TeamInviteNotFound;

    /// <summary>
    /// Follows a link to another player. Anybody can write one, so only friends come together by it at once; any other player is invited, and may refuse.
    /// </summary>
    private TeamUpdateStatusCode FollowLink(CoOpMember member, string other, string key)
    {
        if (SeasonOf(member.Season).KeyOf() != key) return TeamUpdateStatusCode.TeamInviteExpired;
        if (other == member.Pid || TeamOf(member).People.Any(one => one.Pid == other)) return TeamUpdateStatusCode.TeamParticipantAlreadyExists;
        if (friends.AreFriends(member.Pid, other)) return Join(member, other);
        if (ops.Players.Find(other) == null || friends.AreApart(member.Pid, other)) return TeamUpdateStatusCode.TeamInviteInvalid;
        // Unlike in Invite, doing this twice is no error: the row is replaced, and the other
        // player is told once more.
        ops.Database.Execute("INSERT OR REPLACE INTO coOpInvitations (pid, sender, season) VALUES ($pid, $sender, $season)", ("$pid", other),
            ("$sender", member.Pid), ("$season", member.Season));
        TellTeam(other);
        return TeamUpdateStatusCode.TeamUpdateSuccess;
    }

    /// <summary>
    /// Merges another player's team with this player's. The points of both are added up; of the help by computer players only the larger counts.
    /// </summary>
    private TeamUpdateStatusCode Join(CoOpMember member, string other)
    {
        if (Time >= EndOf(SeasonOf(member.Season))) return TeamUpdateStatusCode.TeamInviteExpired;
        // Enter puts the other player into the event with a team of their own if they had none, so
        // that there are always two teams to merge from here on.
        if (Enter(other) is not { } guest) return TeamUpdateStatusCode.TeamParticipantNotFound;
        var (team, coming) = (TeamOf(member), TeamOf(guest));
        // Without this check, a team merged with itself would have its points doubled and then be
        // deleted.
        if (team.Id == coming.Id) return TeamUpdateStatusCode.TeamParticipantAlreadyExists;
        if (team.People.Length + coming.People.Length > Rules.Seats) return TeamUpdateStatusCode.TeamFull;
        // Help is worked out from both teams as they were before the merge, because ComputersOf
        // gives none once there are two people. With 300 points and 120 of help here, and 200 and
        // 80 there, the row gets 500 and 120, a progress of 620.
        ops.Database.Execute("UPDATE coOpTeams SET points = $points, helped = $helped WHERE id = $id", ("$points", team.Points + coming.Points),
            ("$helped", Math.Max(HelpFor(team), HelpFor(coming))), ("$id", team.Id));
        ops.Database.Execute("UPDATE coOpMembers SET team = $team WHERE team = $coming", ("$team", team.Id), ("$coming", coming.Id));
        // The row may go only after its people have moved: TeamOf takes the first row it finds,
        // and would throw for a member whose team is gone.
        ops.Database.Execute("DELETE FROM coOpTeams WHERE id = $id", ("$id", coming.Id));
        // Those who came have a new team id, so they get the full message of Tell; the others only
        // need the new standing. The member who asked gets the people in the answer to their
        // request.
        foreach (var one in coming.People) Tell(one.Pid);
        foreach (var one in team.People.Where(one => one.Pid != member.Pid)) TellTeam(one.Pid);
        return TeamUpdateStatusCode.TeamUpdateSuccess;
    }

    /// <summary>
    /// Leaves out senders who are in the team already and those kept apart from the player; their
    /// rows stay stored.
    /// </summary>
    private List<string> InvitationsFor(CoOpMember member)
    {
        var apart = friends.ApartFrom(member.Pid);
        return ops.Database.Query(
            "SELECT sender FROM coOpInvitations WHERE pid = $pid AND season = $season "
                + "AND sender NOT IN (SELECT pid FROM coOpMembers WHERE team = $team) ORDER BY sender LIMIT $most",
            row => row.GetString(0), ("$pid", member.Pid), ("$season", member.Season), ("$team", member.Team), ("$most", LongestList))
            .FindAll(sender => !apart.Contains(sender));
    }

    /// <summary>People whom the player knows from elsewhere or from games, and who could come.</summary>
    private List<string> Suggest(string pid, CoOpTeam team)
    {
        // A pair is stored in one direction, so the UNION looks at both columns. The threshold of
        // games is the one that IsFor sets for newcomers.
        var met = ops.Database.Query("""
            SELECT players.pid FROM (SELECT other AS pid, games FROM met WHERE pid = $pid UNION SELECT pid, games FROM met WHERE other = $pid) AS known
                JOIN players ON players.pid = known.pid
            WHERE players.played >= $games ORDER BY known.games DESC LIMIT 50
            """, row => row.GetString(0), ("$pid", pid), ("$games", Rules.Games));
        // People known from elsewhere come before those met in games. Take stands last, so that
        // nobody who is left out uses up a place.
        return [.. friends.KnownBy(pid).Concat(met).Distinct().Except(friends.ApartFrom(pid)).Except(friends.FriendsOf(pid))
            .Except(team.People.Select(one => one.Pid)).Take(Rules.Suggestions)];
    }
}
