/*
 * Does the lobby's side tasks: the entered status, the back key, the loading cover, notices about
 * disk and machine, and the deletion of old promotion pictures. UpdateLobbyEnteredStatus schedules
 * itself again until the status is marked, and the heartbeat starts it anew. OnPlayerLoaded, which
 * can run repeatedly, calls the notices and dataCleaner, so each of them first checks a flag or
 * field. The deletion has its own thread and ends through the token of the cleaner field.
 */
namespace Duzu;

// What the lobby looks after while it stands.
public sealed partial class LobbyComponent
{
    private const int MonthsKept = 4, FilesInARow = 100, DiskFullScore = 89;
    private const float StatusRetry = 2;

    /// <summary>Popups that hide most of the lobby.</summary>
    private static readonly HashSet<string> fullPopUpList =
        [
            "inventory_popup", "BuyPopup_New", "TokkaraPassPopup", "piggy_bank", "daily_challenges", "EventRewardPopup", "MiniGame",
            "cross_promo", "inventory_popup_v2",
        ];

    [Bound] private SceneObject LoadingLayer = null!;
    /// <summary>
    /// Stays set once a cleaning has started, so that a repeated OnPlayerLoaded starts no second
    /// thread for the same lobby.
    /// </summary>
    private CancellationTokenSource? cleaner;

    private void OnPopUpViewStateChanged(string popUpName, bool shown, int hashId)
    {
        // What to play for may have been chosen there.
        if (!shown) ShowPrize();
        if (fullPopUpList.Contains(popUpName)) TW.StatsController.CountV2("debug", 1, "lobbyCanvas", popUpName, $"{shown}");
    }

    protected override bool OnKeyBack()
    {
        TW.StatsController.CountV2("button", 1, "back_key");
        if (FTUEOverlay.ActiveSelf)
        {
            OnFtueOverlayClicked();
            return true;
        }
        PopupController.Instance.ShowPopup(POPUPS.EXIT_CONFIRMATION);
        return true;
    }

    private void HeartBeat() => UpdateLobbyEnteredStatus();

    private static void HeartBeatStat()
    {
        if (!SessionController.Instance.OfflineLoad) TW.StatsController.CountV2("debug", 1, "hb", "lobby_scene");
    }

    public void UpdateLobbyEnteredStatus()
    {
        // Nothing is retried while a login runs or nobody is logged in; the next heartbeat asks
        // again. Only a mark that fails for a logged-in player leads on to the retry after two
        // seconds.
        if (SessionController.Instance.OnlineLoginInProgress || !LoginController.Instance.IsLoggedIn || StatusController.Instance.MarkStatusEnteredLobby())
            return;
        // A heartbeat can fall between two retries; cancelling by name keeps a single one pending.
        Cancel(nameof(UpdateLobbyEnteredStatus));
        Schedule(UpdateLobbyEnteredStatus, StatusRetry);
    }

    /// <summary>Covers the lobby while an invitation is being followed.</summary>
    public void ShowLoadingLayer(int timer)
    {
        LoadingLayer.SetActive(true);
        // A second call restarts the countdown, so the first one's timer can't uncover the lobby
        // too early.
        Cancel(nameof(HideLoadingLayer));
        Schedule(HideLoadingLayer, timer);
    }

    private void HideLoadingLayer() => LoadingLayer.SetActive(false);

    internal static void CheckAndShowDiskFullPopup()
    {
        if (!ApplicationController.Instance.DiskFullAlert) return;
        ApplicationController.Instance.DiskFullAlert = false;
        TW.StatsController.CountV2("popup", 1, "disk_full");
        var message = ActionShowGenericPopup.Create("LOW_DISK_SPACE_TOKEN", "CLEAR_SPACE_TOKEN", primaryButtonText: "PRIVACY_OKAY", showClose: true);
        message.UpdatePopUpProps("DISK_FULL_POPUP", (int)QueueShowPriority.HIGH, DiskFullScore, true);
        message.RunAction();
    }

    /// <summary>Says once what the machine lacks; newcomers have read it while they signed in.</summary>
    private static void TellWhatTheMachineLacks()
    {
        // Who is online has another server.
        var server = NetworkController.Instance.IsUserOffline() ? MachineFault.Server : null;
        // Memory goes before the server, so with both faults this call speaks of memory alone.
        if ((MachineFault.Memory ?? server) is not { IsTold: false } fault) return;
        var message = ActionShowGenericPopup.Create("NOTE", "", primaryButtonText: "PRIVACY_OKAY", showClose: true);
        message.Say(fault);
        message.UpdatePopUpProps("MACHINE_POPUP", (int)QueueShowPriority.HIGH, DiskFullScore, true);
        if (fault == server) NetworkController.Instance.TellOffline(message, null);
        else message.RunAction();
    }

    /// <summary>Deletes pictures of old promotions, a few at a time and out of the player's way.</summary>
    private void dataCleaner()
    {
        if (cleaner != null || ExperimentController.Variant(ExperimentNames.DUZU_DATA_CLEANER) < 2) return;
        var oldest = Clock.UtcNow.AddMonths(-MonthsKept);
        // Both dates must be more than four months back, and no feature may still show the
        // picture. ToArray settles the list here, so the features are asked before the thread
        // starts and not on it.
        var files = Directory.EnumerateFiles(AppFolder.Path).Where(file =>
            file.Contains("promoPopupPNGImage") && File.GetCreationTimeUtc(file) < oldest && File.GetLastWriteTimeUtc(file) < oldest
                && !FeatureList.Any(feature => feature.Shows(file)))
            .ToArray();
        if (files.Length == 0) return;
        cleaner = new();
        var cancelled = cleaner.Token;
        new Thread(() => Log.Guard(() => Delete(files, cancelled)))
        {
            IsBackground = true,
            Priority = ThreadPriority.Lowest, Name = "Promotion pictures"
        }.Start();
    }

    private static void Delete(string[] files, CancellationToken cancelled)
    {
        for (var i = 0; i < files.Length && !cancelled.IsCancellationRequested; i++)
        {
            File.Delete(files[i]);
            // Rests 16 ms after each full hundred, at i = 99, 199 and so on.
            if (i % FilesInARow == FilesInARow - 1) Thread.Sleep(16);
        }
    }

    private void StopCleaner() => cleaner?.Cancel();
}
