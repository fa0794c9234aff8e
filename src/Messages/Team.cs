/*
 * Keeps a team's user ids in one list, in joining order.
 */
namespace Duzu;

/// <summary>One team of a two-against-two game.</summary>
public class Team(string teamId, string teamName)
{
    protected string teamId_ = teamId;
    protected string teamName_ = teamName;
    protected List<string> teamMembers_ = [];

    public string TeamId => teamId_;
    public string TeamName => teamName_;
    /// <summary>
    /// Hands out the list itself, so changes made through it bypass the virtual methods.
    /// </summary>
    public List<string> TeamMembers => teamMembers_;

    public virtual void AddMemberToTeam(string userId) => teamMembers_.Add(userId);
    /// <summary>
    /// Removes one entry, so an id added twice remains a member.
    /// </summary>
    public virtual void RemoveMemberFromTeam(string userId) => teamMembers_.Remove(userId);
    public virtual bool HasUser(string userId) => teamMembers_.Contains(userId);
}
