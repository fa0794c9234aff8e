/*
 * Holds a team's id, name and member ids, and can index a list of teams by id.
 */
namespace Duzu;

/// <summary>One team of a two-against-two game.</summary>
public sealed class Team
{
    [Key("teamId")] public string TeamId = "";
    [Key("teamName")] public string TeamName = "";
    [Key("teamMembers")] public List<string> TeamMembers = [];

    public Team() { }
    public Team(string teamId, string teamName) => (TeamId, TeamName) = (teamId, teamName);

    public void AddMemberToTeam(string userId) => TeamMembers.Add(userId);
    /// <summary>
    /// Removes only the first match, so an id added twice still counts as a member.
    /// </summary>
    public void RemoveMemberFromTeam(string userId) => TeamMembers.Remove(userId);
    public bool HasUser(string userId) => TeamMembers.Contains(userId);

    /// <summary>
    /// The first team with an id wins; without DistinctBy, a repeated id would make ToDictionary
    /// throw.
    /// </summary>
    public static Dictionary<string, Team> ById(IEnumerable<Team> teams) => teams.DistinctBy(team => team.TeamId).ToDictionary(team => team.TeamId);
}
