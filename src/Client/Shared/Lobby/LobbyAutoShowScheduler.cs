using System.Collections;

namespace Duzu;

/// <summary>
/// Asks the features what they want to show when the player comes into the lobby, the most important first, as far as <see cref="LobbyTurn"/> has
/// room. The popups' own queue shows them.
/// </summary>
public sealed class LobbyAutoShowScheduler : IAutoShowScheduler
{
    private const int MAX_SHOW_QUEUE_COUNT = 2;
    private const float LongestLoad = 10;
    /// <summary>Before that many games a newcomer plays in peace.</summary>
    private const int GamesInPeace = 3;
    /// <summary>Something was for sale on this visit already.</summary>
    internal static bool HasOffered { get; private set; }
    internal static bool IsNewcomer => UserController.GetCurrentUser() is not { GamesPLayed: >= GamesInPeace };

    private readonly PopupController popups_;
    private readonly List<ILobbyAutoShow> queuedLobbyAutoShows = RegisterLobbyAutoShowPopUps();
    private readonly List<int> queuePopUpHashInCurrentLobbyLoad = [];
    private Routine? dequeRoutine;

    public LobbyAutoShowScheduler(PopupController popups)
    {
        popups_ = popups;
        popups.Stage.Scenes.SceneLoaded += OnLobbyLoad;
    }

    /// <summary>Each class is found by itself.</summary>
    private static List<ILobbyAutoShow> RegisterLobbyAutoShowPopUps() =>
        [.. typeof(ILobbyAutoShow).Assembly.GetTypes()
            .Where(type => type is { IsClass: true, IsAbstract: false } && type.IsAssignableTo(typeof(ILobbyAutoShow)))
            .Select(type => (ILobbyAutoShow)Activator.CreateInstance(type)!)];

    private IEnumerable<ILobbyAutoShow> SortLobbyAutoShows() =>
        queuedLobbyAutoShows.OrderByDescending(offer => offer.ComesFirst).ThenByDescending(offer => offer.IsPresent)
            .ThenByDescending(offer => offer.GetPriority());

    /// <summary>This visit's popups have been chosen.</summary>
    public bool AutoPopupsInitialized { get; private set; }
    /// <summary>How many popups still wait to be shown.</summary>
    public int PendingAutoShowCount => queuePopUpHashInCurrentLobbyLoad.Count;

    /// <summary>Only before the first lobby. One for the same popup takes the place of another.</summary>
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
        dequeRoutine?.Stop();
        popups_.AutoQueueShowDone = true;
        if (scene.Name != SceneController.LOBBY_SCENE_NAME) return;
        // The popups have dropped what the last visit left.
        PopupController.PowerDebugStat("popup", 1, "remove_auto_popup1", $"{queuePopUpHashInCurrentLobbyLoad.Count}");
        if (queuePopUpHashInCurrentLobbyLoad.Contains(POPUPS.Hash("PowerPlayPromoPopup")))
            PopupController.PowerDebugStat("popup", 1, "remove_auto_popup2", "PowerPlayPromoPopup");
        queuePopUpHashInCurrentLobbyLoad.Clear();
        AutoPopupsInitialized = HasOffered = false;
        LobbyTurn.BeginVisit();
        dequeRoutine = popups_.StartRoutine(Choose(firstLobbyLoad: DuzuCache.LobbyVisitCount < 1));
    }

    private IEnumerator Choose(bool firstLobbyLoad)
    {
        PopupController.PowerDebugStat("popup", 1, "dq_wait");
        // Until then others may show what they have: without a server this can last.
        yield return Wait.Until(() => SceneController.Instance.isCurrentSceneLoaded()
            && UserController.Instance is { UserOnlineLoginComplete: true, ExtendedUserDataFetchComplete: true });
        if (LobbyGuide.Runs)
        {
            yield return Wait.Until(() => !LobbyGuide.Runs && popups_.StackCount == 0);
            LobbyTurn.CountShown();
        }
        popups_.AutoQueueShowDone = false;
        // Who waits for a turn has asked for it by then.
        yield return null;
        var patience = Clock.RealTime + LongestLoad;
        yield return Wait.Until(() => !LobbyTurn.IsUnsure || Clock.RealTime > patience);
        var limit = LobbyTurn.Limit;
        var isBusy = IsGameAskedFor || AgeSignalsController.Instance.IsAgeSignalPopupEnabled();
        var obstacle = IsGameAskedFor ? "a game was asked for" : isBusy ? "the player is too young" : limit == LobbyTurn.NoLimit ? "" : firstLobbyLoad
            ? "the first visit" : popups_.ShowQueueCount >= Math.Min(MAX_SHOW_QUEUE_COUNT, limit) ? "others wait already" : "";
        var isNewcomer = limit != LobbyTurn.NoLimit && IsNewcomer;
        var hasRoom = obstacle.Length == 0 && LobbyTurn.HasRoomForNews;
        PopupController.PowerDebugStat("popup", 1, "dq_done", $"{queuedLobbyAutoShows.Count(offer => offer.ComesFirst)}", $"{queuedLobbyAutoShows.Count}");
        PopupController.PowerDebugStat("popup", 1, "dq_visit", $"{limit}", $"{hasRoom}", $"{queuedLobbyAutoShows.Count}");
        var blockedPopups = DNPopupLimiterController.Instance.GetBlockedPopups();

        string? WhyNot(ILobbyAutoShow offer)
        {
            if (isBusy) return obstacle;
            if (offer.IsPresent && !LobbyTurn.HasRoomForPrize) return "the visit has enough of them";
            if (!offer.ComesFirst && !offer.IsPresent)
            {
                if (obstacle.Length > 0) return obstacle;
                if (!LobbyTurn.HasRoomForNews) return "there is something that matters more";
                if (isNewcomer) return "a newcomer";
                if (LobbyTurn.Rests) return "the player comes from a game";
                if (LobbyTurn.IsKept) return "other news have waited for this visit";
            }
            if (blockedPopups.Contains(offer.GetPopUpId())) return "the player has played too little or too much for it";
            if (HasOffered && IsLimitedSale(offer)) return "one offer for a visit";
            // Last: some count being asked as being shown.
            return Wants(offer) ? null : "it has no reason";
        }
        bool IsLimitedSale(ILobbyAutoShow offer) => offer.Sells && limit != LobbyTurn.NoLimit;

        foreach (var offer in SortLobbyAutoShows())
        {
            if (WhyNot(offer) is { } reason)
            {
                StayAway(offer, reason);
                continue;
            }
            // Asked before its popup is made: what a promotion tells next may be no sale.
            var sells = IsLimitedSale(offer);
            SceneObject? popup = null;
            var isLoaded = false;
            patience = Clock.RealTime + LongestLoad;
            Log.Guard(() => offer.GetPopUp(loaded => (popup, isLoaded) = (loaded, true)));
            yield return Wait.Until(() => isLoaded || Clock.RealTime > patience);
            if (popup == null) StayAway(offer, isLoaded ? "it has nothing after all" : "it took too long");
            // Its feature may have asked for it while it was loading.
            else if (popups_.IsQueuedForShow(popup.GetComponent<PopupComponent>()!.PopUpHashId) || !popups_.QueueForShow(popup, offer.OnShowComplete, false))
            {
                StayAway(offer, "its popup is there already");
                // It's seen on this visit, whoever has asked for it.
                var id = popup.GetComponent<PopupComponent>()!.PopUpHashId;
                if (popups_.IsQueuedForShow(id) && !queuePopUpHashInCurrentLobbyLoad.Contains(id)) LobbyTurn.CountShown();
            }
            else
            {
                queuePopUpHashInCurrentLobbyLoad.Add(popup.GetComponent<PopupComponent>()!.PopUpHashId);
                if (popup.Name == "PowerPlayPromoPopup")
                    PopupController.PowerDebugStat("popup", 1, "dq_queue", $"{limit}", $"{LobbyTurn.HasRoomForNews}", $"{queuedLobbyAutoShows.Count}");
                LobbyTurn.CountShown();
                HasOffered |= sells;
            }
        }
        popups_.StartQueuedLobbyPopUpShow(false);
        popups_.AutoQueueShowDone = AutoPopupsInitialized = true;
    }

    /// <summary>Who came for a game gets the game, and nothing over it.</summary>
    internal static bool IsGameAskedFor => UserController.Instance.RoomSwitcher?.IsJoiningRoom() == true || OnlineGameStartPopupResolver.IsActive()
        || new[] { POPUPS.LOCAL_GAME_STARTV2, POPUPS.PRIVATE_CODE_ENTRY }.Any(PopupController.Instance.IsActive);

    private static void StayAway(ILobbyAutoShow offer, string reason) => TWLogger.Log($"Not shown in the lobby: {offer.GetType().Name}, {reason}");

    private static bool Wants(ILobbyAutoShow offer)
    {
        var wants = false;
        Log.Guard(() => wants = offer.CanShow());
        return wants;
    }
}
