namespace Duzu;

/// <summary>The running co-op event: another event has other keys.</summary>
public static partial class DuzuCache
{
    /// <summary>Players asked into a team who haven't answered, each followed by a comma.</summary>
    public static string GetPendingInvites(string teamId) => Store.GetStringFromCache("tw:t:pendingInvites_" + teamId);

    public static void SetPendingInvites(string teamId, string pid)
    {
        var invites = GetPendingInvites(teamId);
        if (!invites.Split(',').Contains(pid)) Store.SaveStringToCache("tw:t:pendingInvites_" + teamId, $"{invites}{pid},");
    }
}
