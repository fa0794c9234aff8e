using System.Collections;

namespace Duzu;

// What waits to be shown, the most important first.
public partial class PopupController
{
    private readonly List<PopupComponent> showQueue = [];
    private int lastPopUpShowedFromQ = -1;
    private Routine? queueStart_;

    private IAutoShowScheduler _lobbyAutoShowScheduler = null!;

    protected override void Initialize()
    {
        _lobbyAutoShowScheduler = FeatureList.Rows<AutoShow>().Single().Scheduler(this);
        Follow(PlayerSession.Ended, ForgetVisit);
        Stage.Pointers.Back += OnBackPressed;
    }

    private void ForgetVisit() => SummaryPopupShown = false;

    /// <summary>False while the lobby collects what it wants to show on entry.</summary>
    public bool AutoQueueShowDone { get; set; } = true;
    public bool AutoPopupsInitialized => _lobbyAutoShowScheduler.AutoPopupsInitialized;
    public int PendingAutoShowCount => _lobbyAutoShowScheduler.PendingAutoShowCount;
    public void RegisterDynamicLobbyAutoShow(IEnumerable<ILobbyAutoShow> providers) => _lobbyAutoShowScheduler.RegisterDynamicAutoShow(providers);

    public int ShowQueueCount => showQueue.Count;
    /// <summary>Whether a popup has been opened in this session: then the summary of offers doesn't open by itself.</summary>
    public bool SummaryPopupShown { get; set; }

    public bool QueueForShow(SceneObject popup, Action<bool>? onShowComplete, bool forceShowFirst)
    {
        var component = popup.GetComponent<PopupComponent>()!;
        Follow(popup.Name, "qfs1");
        var alreadyQueued = IsQueuedForShow(component.PopUpHashId);
        if (alreadyQueued || component.IsActive)
        {
            Trace($"QueueForShow---------Rejecting--isActive:{component.IsActive}.hashID:{component.PopUpHashId}."
                + $"alreadyQueued:{alreadyQueued},---{popup.Name}");
            if (alreadyQueued) TWLogger.LogException(new InvalidOperationException("PopupController::QueueForShow - rejecting - " + popup.Name));
            TW.StatsController.CountV2("popup", 1, "events", "queue_rejected", popup.Name, alreadyQueued.ToString(), component.IsActive.ToString());
            return false;
        }
        Trace($"QueueForShow---------Queued---{popup.Name}-{component.PopUpHashId}");
        Follow(popup.Name, "qfs2");
        component.SetQueueShowCallback(onShowComplete);
        showQueue.Add(component);
        if (forceShowFirst && AutoQueueShowDone) StartQueuedLobbyPopUpShow(true);
        return true;
    }

    /// <summary>Whether popups come one after the other, as to players with a limit for each visit to the lobby.</summary>
    private static bool OneAtATime =>
        UserController.GetCurrentUser()?.MaxPopUpPerLobbyVisit > 0
            || ExperimentController.Variant(ExperimentNames.DUZU_POPUP_FLOW_CHANGE) > 1;

    /// <summary>Shows the waiting popups: one after the other, or all at once with the most important on top.</summary>
    public void StartQueuedLobbyPopUpShow(bool force)
    {
        if (OneAtATime || _lobbyAutoShowScheduler.IsGameAskedFor) { StartQueue(!force); return; }
        showQueue.RemoveAll(p => !p.Exists());
        foreach (var popup in showQueue.OrderBy(p => p.ShowPriority).ToArray()) ShowFromQueue(popup);
    }

    private void StartQueue(bool lobbyFlow)
    {
        queueStart_?.Stop();
        queueStart_ = StartRoutine(ShowNextWhenFree(lobbyFlow));
    }

    private IEnumerator ShowNextWhenFree(bool lobbyFlow)
    {
        yield return Wait.EndOfFrame;
        yield return Wait.Seconds(lobbyFlow ? 1 : .5f);
        bool IsFree() => StackCount == 0 && !_lobbyAutoShowScheduler.IsGameAskedFor && SceneController.Instance.isCurrentSceneLoaded();
        // Somebody else may open one in the pause after the last.
        while (!IsFree())
        {
            yield return Wait.Until(IsFree);
            yield return Wait.Seconds(.5f);
        }
        ShowNextPopUpInQueue();
    }

    public void ShowNextPopUpInQueue()
    {
        showQueue.RemoveAll(p => !p.Exists());
        if (showQueue.Count == 0)
        {
            lastPopUpShowedFromQ = -1;
            Trace("ShowNextPopUpInQueue---------No PopUps In Q");
            return;
        }
        ShowFromQueue(showQueue.MaxBy(p => p.ShowPriority)!);
    }

    private void ShowFromQueue(PopupComponent popup)
    {
        if (!popup.Exists()) return;
        lastPopUpShowedFromQ = popup.PopUpHashId;
        Trace($"ShowNextPopUpInQueue---------Showing--- {popup.Object.Name}--{lastPopUpShowedFromQ}");
        Follow(popup.Object.Name, "ShowNextPopUpInQueue");
        ShowPopup(popup.Object, statOverride: popup.PopUpTrackingData);
    }

    /// <summary>Whether the popup is in sight, or still to come.</summary>
    public bool IsActiveOrQueued(int popupHashId) => IsActive(popupHashId) || IsQueuedForShow(popupHashId);
    public bool IsQueuedForShow(int popupHashId) => showQueue.Exists(p => p.Exists() && p.PopUpHashId == popupHashId);

    /// <summary>Takes a popup out of the queue: the reason for it has gone before it was shown.</summary>
    public void RemoveFromShowQueue(int popupHashId) => Unqueue(p => p.Exists() && p.PopUpHashId == popupHashId);

    private void Unqueue(Predicate<PopupComponent> isMeant)
    {
        foreach (var popup in showQueue.FindAll(isMeant))
        {
            showQueue.Remove(popup);
            popup.Release();
        }
    }

    /// <summary>Closes a popup, or takes it out of the queue when it doesn't show yet.</summary>
    internal void Withdraw(PopupComponent popup)
    {
        if (!HidePopup(popup)) Unqueue(p => p == popup);
    }

    public void ClearQueuedPopUpsNotShown()
    {
        Trace($"ClearQueuedPopUpsNotShown---------START--{SceneController.Instance.CurrentSceneName}");
        PowerDebugStat("popup", 1, "clear_popup_queue");
        foreach (var _ in showQueue) TW.StatsController.CountV2("debug", 1, "popup", "clearOnSceneChange", "", "", "");
        Unqueue(_ => true);
    }

    private static void Trace(string step) => TWLogger.Log("POPUP_QUEUE_DEBUG::" + step);

    /// <summary>Logs the way of one popup through the queue.</summary>
    private static void Follow(string popup, string step) => Follow(popup, step, popup);
    internal static void Follow(string popup, string step, string classs, string family = "", string genus = "")
    {
        if (popup == "PowerPlayPromoPopup") PowerDebugStat("popup", 1, step, classs, family, genus);
    }

    /// <summary>Counts a step for the few players whose queue is being looked into.</summary>
    public static void PowerDebugStat(string category, int value, string phylum, string classs = "", string family = "", string genus = "")
    {
        if (ExperimentController.Variant(ExperimentNames.DUZU_AUTO_POPUP_DEBUG) > 1)
            TW.StatsController.CountV2(category, value, "power_debug", phylum, classs, family, genus);
    }
}
