using System.Globalization;
using System.Text.Json;

namespace Duzu;

/// <summary>The signed-in player and what belongs to the account.</summary>
public static partial class DuzuCache
{
    private const int WeekInSeconds = 604800;

    /// <summary>The signed-in player's id; values of a player lie under keys that end in it.</summary>
    public static string Pid
    {
        get => pid_.Value;
        set
        {
            if (pid_.Value == value) return;
            TWLogger.SetUserId(value);
            pid_.Value = value;
        }
    }
    private static readonly CacheValue<string> pid_ = Text("tw:t:user_configuration_pid");

    // Phones tell these; a desktop doesn't.
    public static string Imei => "";
    public static string PrimaryId => "";
    public static string SnAccountId => "";
    public static int GetAndroidAPILevel() => -1;

    public static void SaveUserInfo(string pid, int snid, string snuid, string accessToken)
    {
        Pid = pid;
        Snuid = snuid;
        Snid = snid;
        AccessToken = accessToken;
    }

    public static void ClearSnInfo()
    {
        Snuid = "";
        Snid = 0;
        AccessToken = "";
    }

    /// <summary>The player's record as JSON; it holds the session token.</summary>
    public static string UserModel => userModel_.Value;
    public static void SaveUserModel(string userModel) => userModel_.Value = userModel;
    private static readonly CacheValue<string> userModel_ = Secret("tw:t:UserModelJson");

    /// <summary>A record that could not be read, kept for whoever looks into it.</summary>
    public static string DamagedUserModel { get => damagedUserModel_.Value; set => damagedUserModel_.Value = value; }
    private static readonly CacheValue<string> damagedUserModel_ = Secret("tw:t:UserModelJson.damaged");

    /// <summary>Day of the last session with the social network.</summary>
    public static DateTime LastSnSessionTime
    {
        get
        {
            if (Store.GetStringFromCache(LastSnSessionKey).Trim() != "") return lastSnSessionTime_.Value;
            if (Pid.Trim() == "" || Snuid.Trim() == "") return default;
            var reminded = Store.GetIntFromCache("tw:t:last_sn_login_reminder_time" + Pid);
            return reminded == 0 ? default : Utils.Epoch.AddSeconds(reminded);
        }
        set => lastSnSessionTime_.Value = value;
    }
    private const string LastSnSessionKey = "tw:t:snsession_last_open";
    private static readonly CacheValue<DateTime> lastSnSessionTime_ = Date(LastSnSessionKey, "MM/dd/yyyy", when: When.Changed);

    /// <summary>Players blocked in chat. A stored list reads with one empty entry at its end.</summary>
    public static List<string> BlockedUsers
    {
        get => blockedUsers_.Value is { Length: > 0 } text ? [.. text.Split('|')] : [];
        set => blockedUsers_.Value = string.Concat(value.Where(id => !string.IsNullOrEmpty(id)).Select(id => id + "|"));
    }
    private static readonly CacheValue<string> blockedUsers_ = Text("tw:t:user_configuration_blocked_list");

    /// <summary>The player of the first start that had one, during that start only.</summary>
    public static string KQMigratedPid => migratedPid_.Value;
    public static string getKQMigratedPid() => KQMigratedPid;
    private static readonly CacheValue<string> migratedPid_ = Text("tw:t:kq_migrated_pid");
    private static void UpdateMigratedPid() => migratedPid_.Value = Pid != "" && KQMigratedPid == "" ? Pid : "no_mig";

    /// <summary>When the account promotion was last shown; 0 never.</summary>
    public static long LoginAccountPromoLastShown { get => accountPromoLastShown_.Value; set => accountPromoLastShown_.Value = Math.Max(0, value); }
    private static readonly CacheValue<long> accountPromoLastShown_ = Long(PerPlayer("tw:t:loginAccountPromoLastShown"));

    public static bool CanDeleteProfilePics() => Utils.SecondsNow() - ProfilePicDelTime > WeekInSeconds;
    public static string GetProfilePicInvalidateVersion() => Store.GetStringFromCache(PROFILE_PIC_INVALIDATE_VERSION_CACHE_KEY);
    public static void SaveProfilePicInvalidateVersion(string version) => Store.SaveStringToCache(PROFILE_PIC_INVALIDATE_VERSION_CACHE_KEY, version);

    public static LinkedSnReconnectCacheState GetLinkedSnReconnectState(string pid)
    {
        if (string.IsNullOrEmpty(pid)) return new();
        try { return SanitizeLinkedSnReconnectState(Records.ReadTyped<LinkedSnReconnectCacheState>(Store.GetStringFromCache(ReconnectKey(pid)))); }
        catch (JsonException) { return new(); }
    }

    public static void SetLinkedSnReconnectState(string pid, LinkedSnReconnectCacheState? state)
    {
        if (!string.IsNullOrEmpty(pid)) Store.SaveStringToCache(ReconnectKey(pid), Records.WriteTyped(SanitizeLinkedSnReconnectState(state)));
    }

    public static LinkedSnReconnectCacheState SanitizeLinkedSnReconnectState(LinkedSnReconnectCacheState? state) => state == null ? new() : new()
    {
        sessionCount = Math.Max(0, state.sessionCount),
        lastShownSession = Math.Max(0, state.lastShownSession),
        lastShownAtMs = Math.Max(0, state.lastShownAtMs),
        shownCount = Math.Max(0, state.shownCount),
    };

    private static string ReconnectKey(string pid) => $"tw:t:linkedSocialNetworkReconnectState_{pid}";
}

/// <summary>How often a player who lost the link to the social network was asked to connect again.</summary>
public sealed class LinkedSnReconnectCacheState
{
    /// <summary>Logins since the link was lost.</summary>
    public int sessionCount;
    public int lastShownSession;
    public long lastShownAtMs;
    public int shownCount;
}
