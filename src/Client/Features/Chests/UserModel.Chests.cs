namespace Duzu;

/// <summary>Requests for the lucky chest.</summary>
public sealed partial class UserModel
{
    public void UpdateInboxVirals(List<string> virals) => userData_.inbox_virals = virals;

    /// <summary>The requests in the inbox, without those of blocked players.</summary>
    public List<string> GetInboxVirals() => MyFriends.GetBlockedFriendsForDisplay().Count == 0
        ? userData_.inbox_virals
        : [.. userData_.inbox_virals.Where(viral => !IsFromBlockedSender(viral))];

    public bool IsFromBlockedSender(string viral)
    {
        var request = new InboxViralData(viral);
        return MyFriends.IsBlocked(request.Pid.Length > 0 ? request.Pid : MyFriends.GetBlockedPidForSnuid(request.Snuid));
    }

    public void RemoveInboxUsingVId(string vID)
    {
        var found = userData_.inbox_virals.FindIndex(viral => viral.Split('|') is [_, var id, ..] && id == vID);
        if (found >= 0) userData_.inbox_virals.RemoveAt(found);
    }
}
