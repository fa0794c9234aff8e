using System.Collections;

namespace Duzu;

/// <summary>
/// Asks the features what they want to show when the player comes into the lobby: those of each weight when it's their <see cref="LobbyTurn"/>, the
/// most important first, and of the news what the player has never seen, or not for the longest time. The popups' own queue shows them.
/// </summary>
public sealed class LobbyAutoShowScheduler : IAutoShowScheduler
{
    private const int MAX_SHOW_QUEUE_COUNT = 2;
    private const float LongestLoad = 10;
    /// <summary>How many games newcomers play before the lobby shows them news and clips by itself.</summary>
    private const int GamesInPeace = 3;
    internal static bool IsNewcomer => UserController.GetCurrentUser() is not { GamesPLayed: >= GamesInPeace };

    private readonly PopupController popups_;
    private readonly List<ILobbyAutoShow> queuedLobbyAutoShows = RegisterLobbyAutoShowPopUps();
    /// <summary>The names of this visit's popups that were not shown yet.</summary>
    private readonly Dictionary<int, string> queuePopUpHashInCurrentLobbyLoad = [];
    private Routine? dequeRoutine, asking_;
    private bool isFirstVisit_, isCrowded_;
    private List<int> blockedPopups_ = [];

    public LobbyAutoShowScheduler(PopupController popups)
    {
        popups_ = popups;
        popups.Stage.Scenes.SceneLoaded.Add(OnLobbyLoad);
        popups.StartRoutine(ShowInTurn());
    }

    private static IEnumerator ShowInTurn()
    {
        while (true)
        {
            LobbyTurn.ShowNext();
            yield return null;
        }
    }

    /// <summary>One of each class that shows something by itself; a new class is found without a list.</summary>
    private static List<ILobbyAutoShow> RegisterLobbyAutoShowPopUps() =>
        [.. typeof(ILobbyAutoShow).Assembly.GetTypes()
            .Where(type => type is { IsClass: true, IsAbstract: false } && type.IsAssignableTo(typeof(ILobbyAutoShow)))
            .Select(type => (ILobbyAutoShow)Activator.CreateInstance(type)!)];

    /// <summary>Whether this visit's popups have been chosen.</summary>
    public bool AutoPopupsInitialized { get; private set; }
    /// <summary>How many popups still wait to be shown.</summary>
    public int PendingAutoShowCount => queuePopUpHashInCurrentLobbyLoad.Count;

    /// <summary>
    /// Adds offers that are known only while the game runs; to be called before the first lobby. A new one replaces the one for the same popup.
    /// </summary>
    public void RegisterDynamicAutoShow(IEnumerable<ILobbyAutoShow> providers)
    {
        if (dequeRoutine != null)
        {
            TWLogger.Log("RegisterDynamicAutoShow rejected after deque start");
            return;
        }
        foreach (var provider in providers)
        {
            queuedLobbyAutoShows.RemoveAll(known => known.GetPopUpId() == provider.GetPopUpId());
            queuedLobbyAutoShows.Add(provider);
        }
    }

    bool IAutoShowScheduler.IsGameAskedFor => IsGameAskedFor;

    public void OnPopUpShowed(int hashId) => queuePopUpHashInCurrentLobbyLoad.Remove(hashId);

    private void OnLobbyLoad(Scene scene)
    {
        PopupController.PowerDebugStat("popup", 1, "OnLobbyLoad", scene.Name);
        // The scene of the popups lies beside the others, and ends nothing.
        if (scene.Name == SceneController.Instance.PopUpScene) return;
        dequeRoutine?.Stop();
        asking_?.Stop();
        (popups_.AutoQueueShowDone, AutoPopupsInitialized) = (true, false);
        if (scene.Name != SceneController.LOBBY_SCENE_NAME) return;
        // The popups have dropped what the last visit left.
        PopupController.PowerDebugStat("popup", 1, "remove_auto_popup1", $"{queuePopUpHashInCurrentLobbyLoad.Count}");
        foreach (var name in queuePopUpHashInCurrentLobbyLoad.Values) PopupController.Follow(name, "remove_auto_popup2", name);
        queuePopUpHashInCurrentLobbyLoad.Clear();
        LobbyTurn.BeginVisit();
        isFirstVisit_ = DuzuCache.LobbyVisitCount < 1;
        dequeRoutine = popups_.StartRoutine(Choose());
    }

    /// <summary>Chooses this visit's popups, once the player is signed in and has been shown around.</summary>
    private IEnumerator Choose()
    {
        PopupController.PowerDebugStat("popup", 1, "dq_wait");
        // Without a server this can last.
        yield return Wait.Until(() => SceneController.Instance.isCurrentSceneLoaded()
            && UserController.Instance is { UserOnlineLoginComplete: true, ExtendedUserDataFetchComplete: true });
        if (LobbyGuide.Runs)
        {
            yield return Wait.Until(() => !LobbyGuide.Runs && popups_.StackCount == 0);
            LobbyTurn.CountShown();
        }
        // Who waits for a turn has asked for it by then.
        yield return null;
        isCrowded_ = LobbyTurn.HasLimit && popups_.ShowQueueCount >= Math.Min(MAX_SHOW_QUEUE_COUNT, LobbyTurn.Limit);
        PopupController.PowerDebugStat("popup", 1, "dq_done", $"{queuedLobbyAutoShows.Count(offer => offer.Weight >= LobbyWeight.Urgent)}",
            $"{queuedLobbyAutoShows.Count}");
        var visit = dequeRoutine;
        var seen = DuzuCache.LobbyPopupsSeen;
        var inTurn = queuedLobbyAutoShows.OrderBy(offer => IsNews(offer) ? seen.IndexOf(offer.GetPopUpId()) : 0)
            .ThenByDescending(offer => offer.GetPriority()).ThenBy(offer => offer.Sells);
        foreach (var offers in inTurn.GroupBy(offer => offer.Weight))
            new LobbyTurn(() => dequeRoutine == visit, () => asking_ = popups_.StartRoutine(Ask([.. offers])))
            {
                Weight = offers.Key, IsQuestion = true,
            }.Offer();
        AutoPopupsInitialized = true;
    }

    private IEnumerator Ask(ILobbyAutoShow[] offers)
    {
        popups_.AutoQueueShowDone = AutoPopupsInitialized = false;
        blockedPopups_ = DNPopupLimiterController.Instance.GetBlockedPopups();
        if (Array.Exists(offers, IsNews))
            PopupController.PowerDebugStat("popup", 1, "dq_visit", $"{LobbyTurn.Limit}", $"{HasRoom}", $"{queuedLobbyAutoShows.Count}");
        foreach (var offer in offers)
        {
            if (WhyNot(offer) is { } reason) StayAway(offer, reason);
            else yield return Queue(offer);
        }
        popups_.StartQueuedLobbyPopUpShow(false);
        popups_.AutoQueueShowDone = AutoPopupsInitialized = true;
    }

    private bool HasRoom => !(LobbyTurn.HasLimit && isFirstVisit_) && !isCrowded_ && LobbyTurn.HasRoomFor(LobbyWeight.News);

    /// <summary>The first reason why an offer doesn't show itself; null when it does.</summary>
    private string? WhyNot(ILobbyAutoShow offer)
    {
        var isNews = IsNews(offer);
        if (IsGameAskedFor) return "a game was asked for";
        if (AgeSignalsController.Instance.IsAgeSignalPopupEnabled()) return "the player is too young";
        if (isNews && LobbyTurn.HasLimit && isFirstVisit_) return "the first visit";
        if (isNews && isCrowded_) return "others wait already";
        if (isNews && LobbyTurn.HasLimit && IsNewcomer) return "a newcomer";
        if (!LobbyTurn.HasRoomFor(offer.Weight)) return "the visit has enough, or something that matters more";
        if (blockedPopups_.Contains(offer.GetPopUpId())) return "the player has played too little or too much for it";
        // Last: some count being asked as being shown.
        return Wants(offer) ? null : "it has no reason";
    }

    private IEnumerator Queue(ILobbyAutoShow offer)
    {
        SceneObject? popup = null;
        var isLoaded = false;
        var patience = Clock.RealTime + LongestLoad;
        Log.Guard(() => offer.GetPopUp(loaded => (popup, isLoaded) = (loaded, true)));
        yield return Wait.Until(() => isLoaded || Clock.RealTime > patience);
        if (popup == null)
        {
            StayAway(offer, isLoaded ? "it has nothing after all" : "it took too long");
            yield break;
        }
        var (id, offered, isNews) = (popup.GetComponent<PopupComponent>()!.PopUpHashId, offer.GetPopUpId(), IsNews(offer));
        void OnShown(bool isShown)
        {
            if (isShown && isNews) DuzuCache.LobbyPopupsSeen = [.. DuzuCache.LobbyPopupsSeen.Where(seen => seen != offered), offered];
            offer.OnShowComplete(isShown);
        }
        // Its feature may have asked for it while it was loading.
        if (popups_.IsQueuedForShow(id) || !popups_.QueueForShow(popup, OnShown, false))
        {
            StayAway(offer, "its popup is there already");
            // It's seen on this visit, whoever has asked for it.
            if (popups_.IsQueuedForShow(id) && !queuePopUpHashInCurrentLobbyLoad.ContainsKey(id)) LobbyTurn.CountShown();
            yield break;
        }
        queuePopUpHashInCurrentLobbyLoad[id] = popup.Name;
        PopupController.Follow(popup.Name, "dq_queue", $"{LobbyTurn.Limit}", $"{HasRoom}", $"{queuedLobbyAutoShows.Count}");
        LobbyTurn.CountShown();
    }

    private static bool IsNews(ILobbyAutoShow offer) => offer.Weight == LobbyWeight.News;

    /// <summary>Whether the player came for a game: they get it, and nothing over it.</summary>
    internal static bool IsGameAskedFor => UserController.Instance.RoomSwitcher?.IsJoiningRoom() == true || BeforeGame.IsChoiceOpen
        || PopupController.Instance.IsActive(POPUPS.PRIVATE_CODE_ENTRY);

    private static void StayAway(ILobbyAutoShow offer, string reason) => TWLogger.Log($"Not shown in the lobby: {offer.GetType().Name}, {reason}");

    private static bool Wants(ILobbyAutoShow offer)
    {
        var wants = false;
        Log.Guard(() => wants = offer.CanShow());
        return wants;
    }
}
