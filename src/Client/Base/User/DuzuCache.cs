namespace Duzu;

public static partial class DuzuCache
{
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

    /// <summary>Whether this is the first player whom the device has known since players have values of their own.</summary>
    internal static bool IsFirstPlayer
    {
        get
        {
            if (firstPlayer_.Value.Length == 0) firstPlayer_.Value = Pid;
            return firstPlayer_.Value == Pid;
        }
    }
    private static readonly CacheValue<string> firstPlayer_ = Text("duzu:firstPlayer");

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

    /// <summary>The player's record as JSON; it holds the session token.</summary>
    public static string UserModel => userModel_.Value;
    public static void SaveUserModel(string userModel) => userModel_.Value = userModel;
    private static readonly CacheValue<string> userModel_ = Secret("tw:t:UserModelJson");

    /// <summary>The record of a player who waits until the device is theirs again.</summary>
    internal static CacheValue<string> WaitingModel(string pid) => Secret("tw:t:UserModelJson.waiting." + pid);

    /// <summary>A record that could not be read, kept for whoever looks into it.</summary>
    public static string DamagedUserModel { get => damagedUserModel_.Value; set => damagedUserModel_.Value = value; }
    private static readonly CacheValue<string> damagedUserModel_ = Secret("tw:t:UserModelJson.damaged");

    /// <summary>The player whom the very first start found on the device, during that start only; "no_mig" otherwise.</summary>
    public static string KQMigratedPid => migratedPid_.Value;
    private static readonly CacheValue<string> migratedPid_ = Text("tw:t:kq_migrated_pid");
    private static void UpdateMigratedPid() => migratedPid_.Value = Pid != "" && KQMigratedPid == "" ? Pid : "no_mig";
}
