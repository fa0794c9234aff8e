/*
 * Writes the action's name and the message as one log line through TWLogger, so Login with
 * "timeout" becomes "Login_timeout".
 */
namespace Duzu;

public enum CrashLogAction
{
    Login = 1, DLC, Stats, EventListener, Permission, LocalNotif, PushNotif, WormHole, Friends, Chest, Equipment, UserEngagement, CrossPromo,
}

public static class CrashLogUtils
{
    public static void sendCrashLogs(CrashLogAction action, string message) => TWLogger.Log($"{action}_{message}");
}
