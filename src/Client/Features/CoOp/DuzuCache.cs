namespace Duzu;

// What the player has seen and done in the present team event, on this device. Another season has keys of its own.
public static partial class DuzuCache
{
    private static DuzuCacheReaderWriter Kept => DuzuCacheReaderWriter.Instance;
    private static string CoOpEvent => CoOpController.Instance.GetCurrentEventUniqueKey();
    private static string OfCoOpEvent(string name) => $"tw:t:{name}_{CoOpEvent}_{Pid}";
    private static string OfTeamMate(string name, string userId) => $"tw:t:{name}_{CoOpEvent}_{userId}_{Pid}";

    /// <summary>The number of milestones whose rewards wait or are collected.</summary>
    public static int GetCoOpEventCRI() => Kept.GetIntFromCache(OfCoOpEvent("coOpCRI"));
    public static void SetCoOpEventCRI(int index) => Kept.SaveIntToCache(OfCoOpEvent("coOpCRI"), index);

    /// <summary>The team's progress when the player last looked at it.</summary>
    public static int GetLastProgressSeen() => Kept.GetIntFromCache(OfCoOpEvent("lastProgressSeen"));
    public static void SetLastProgressSeen(int progress) => Kept.SaveIntToCache(OfCoOpEvent("lastProgressSeen"), progress);

    public static bool GetCoOpEventIntroPopupSeen() => Kept.GetBoolFromCache(OfCoOpEvent("coOpIntroPopupSeen"));
    public static void SetCoOpEventIntroPopupSeen() => Kept.SaveBoolToCache(OfCoOpEvent("coOpIntroPopupSeen"), true);
    public static bool GetCoOpEventIntroAnimationSeen() => Kept.GetBoolFromCache(OfCoOpEvent("coOpIntroAnimationSeen"));
    public static void SetCoOpEventAnimationSeen() => Kept.SaveBoolToCache(OfCoOpEvent("coOpIntroAnimationSeen"), true);

    /// <summary>Whether the player has seen the animation with which the first of what the team builds appears.</summary>
    public static bool GetCoOpEventStageSkipEntry() => coOpEventStageSkipEntry_.Value;
    public static void SetCoOpEventStageSkipEntry() => coOpEventStageSkipEntry_.Value = true;
    private static readonly CacheValue<bool> coOpEventStageSkipEntry_ = Flag(
        new("tw:t:coOpStageSkipEntry_", static () => $"{CoOpEvent}_{Pid}", static () => "tw:t:coOpStageSkipEntry_" + CoOpEvent));

    public static bool IsInviteSentForTeam(string userId) => Kept.GetBoolFromCache(OfTeamMate("sentTeamInvite", userId));
    public static void SetInviteSentForTeam(string userId, bool isSent = true) => Kept.SaveBoolToCache(OfTeamMate("sentTeamInvite", userId), isSent);
    public static bool IsInviteDismissedForTeam(string userId) => Kept.GetBoolFromCache(OfTeamMate("dismissedTeamInvite", userId));
    public static void SetInviteDismissedForTeam(string userId) => Kept.SaveBoolToCache(OfTeamMate("dismissedTeamInvite", userId), true);

    /// <summary>The ids of the players whose invitations the player has seen.</summary>
    public static string[] GetPendingInvites(string teamId) =>
        Kept.GetStringFromCache($"tw:t:pendingInvites_{teamId}").Split(',', StringSplitOptions.RemoveEmptyEntries);
    public static void SetPendingInvites(string teamId, IEnumerable<string> pids) =>
        Kept.SaveStringToCache($"tw:t:pendingInvites_{teamId}", string.Concat(GetPendingInvites(teamId).Union(pids).Select(pid => pid + ",")));

    /// <summary>Whether the lobby has told the player that a team event runs: it does so once.</summary>
    public static bool CoopEventLiveSlider { get => coopEventLiveSlider_.Value; set => coopEventLiveSlider_.Value = value; }
    private static readonly CacheValue<bool> coopEventLiveSlider_ = Flag(PerPlayer(CacheKeys.COOP_EVENT_LIVE_SLIDER + "_"), when: When.Changed);
}
