namespace Duzu;

/// <summary>The running co-op event: another event has other keys.</summary>
public static partial class DuzuCache
{
    private static string EventKey => CoOpController.Instance.GetCurrentEventUniqueKey();
    private static string EventAndPlayer => $"{EventKey}_{Pid}";

    public static int GetLastProgressSeen() => Store.GetIntFromCache("tw:t:lastProgressSeen_" + EventAndPlayer);
    public static void SetLastProgressSeen(int value) => Store.SaveIntToCache("tw:t:lastProgressSeen_" + EventAndPlayer, value);

    public static bool GetCoOpEventIntroPopupSeen() => Store.GetBoolFromCache("tw:t:coOpIntroPopupSeen_" + EventAndPlayer);
    public static void SetCoOpEventIntroPopupSeen(bool value) => Store.SaveBoolToCache("tw:t:coOpIntroPopupSeen_" + EventAndPlayer, value);

    public static bool GetCoOpEventIntroAnimationSeen() => Store.GetBoolFromCache("tw:t:coOpIntroAnimationSeen_" + EventAndPlayer);
    public static void SetCoOpEventAnimationSeen(bool value) => Store.SaveBoolToCache("tw:t:coOpIntroAnimationSeen_" + EventAndPlayer, value);

    public static int GetCoOpEventCRI() => Store.GetIntFromCache("tw:t:coOpCRI_" + EventAndPlayer);
    public static void SetCoOpEventCRI(int value) => Store.SaveIntToCache("tw:t:coOpCRI_" + EventAndPlayer, value);

    /// <summary>The entry screen was skipped, whoever plays.</summary>
    public static bool GetCoOpEventTemplateSkipEntry => Store.GetBoolFromCache("tw:t:coOpTemplateSkipEntry_" + EventKey);
    public static void SetCoOpEventTemplateSkipEntry(bool value) => Store.SaveBoolToCache("tw:t:coOpTemplateSkipEntry_" + EventKey, value);

    /// <summary>Players asked into a team who haven't answered, each followed by a comma.</summary>
    public static string GetPendingInvites(string teamId) => Store.GetStringFromCache("tw:t:pendingInvites_" + teamId);

    public static void SetPendingInvites(string teamId, string pid)
    {
        var invites = GetPendingInvites(teamId);
        if (!invites.Split(',').Contains(pid)) Store.SaveStringToCache("tw:t:pendingInvites_" + teamId, $"{invites}{pid},");
    }

    public static bool IsInviteSentForTeam(string userId) => Store.GetBoolFromCache(InviteKey("sent", userId));
    public static void SetInviteSentForTeam(string userId) => Store.SaveBoolToCache(InviteKey("sent", userId), true);
    public static bool IsInviteDismissedForTeam(string userId)
    {
        var key = InviteKey("dismissed", userId);
        var dismissed = Store.GetBoolFromCache(key);
        TWLogger.info(nameof(DuzuCache), $"{key} {dismissed}");
        return dismissed;
    }

    public static void SetInviteDismissedForTeam(string userId) => Store.SaveBoolToCache(InviteKey("dismissed", userId), true);
    private static string InviteKey(string what, string userId) => $"tw:t:{what}TeamInvite_{EventKey}_{userId}_{Pid}";
}
