namespace Duzu;

/// <summary>The steps of the newcomers' lesson about chests, in their order.</summary>
public enum ChestFtueState { NONE = 0, LOBBY_UNLOCK_FIRST_CHEST = 2, CHEST_POPUP_LETS_START = 3, CHEST_POPUP_CASH_GRAB = 4, LOBBY_OPEN_FIRST_CHEST = 5 }

/// <summary>Leads newcomers through the opening of their first chest, and shows once where pieces are put together.</summary>
public sealed class ChestFTUE : AbstractController<ChestFTUE>
{
    /// <summary>The keys under which the lessons that a player has had are stored, each followed by the player's id.</summary>
    public const string CHEST_FTUE = "chest_ftue", CHEST_FRAGMENT_FTUE = "chest_fragment_ftue", CHEST_EXCESS_FRAGMENT_FTUE = "chest_excess_fragment_ftue",
        CHEST_ADS_FTUE = "chest_ads_ftue";
    private const float Beat = .5f;

    /// <summary>Whether newcomers have lessons about chests; the server decides.</summary>
    public bool IsChestFTUEEnabled { get; private set; } = true;
    /// <summary>Whether the first chest is still to be opened, and the player is led there.</summary>
    public bool IsFTUEOn => IsChestFTUEEnabled && !DuzuCache.IsChestFtueOver && FindStarter() != null;
    /// <summary>Whether the lesson that leads to the player's items is open.</summary>
    public bool IsFragmentFTUEOn => PopupController.Instance.IsActive(POPUPS.CHEST_FRAGMENT_FTUE);
    public bool FtueRunning => IsFTUEOn || IsFragmentFTUEOn;
    /// <summary>The last step that was shown on this visit.</summary>
    public ChestFtueState currentState { get; private set; }
    /// <summary>The button that is to be lit now, and its step.</summary>
    internal (ChestFtueState State, Button Button)? Lit { get; private set; }
    /// <summary>A thing of which the player has all pieces; null as long as there is nothing to show.</summary>
    public InventoryCardInfo? FirstComplete { get; private set; }
    private readonly LobbyTurn lesson_ = new(static () => Instance.FirstComplete != null && !DuzuCache.FragmentFtueShown,
        ActionShowPopup.Create(POPUPS.CHEST_FRAGMENT_FTUE).RunAction) { Weight = LobbyWeight.News };

    internal void Take(bool isEnabled)
    {
        IsChestFTUEEnabled = isEnabled;
        Cancel(nameof(LookForNext));
        if (isEnabled) StartFTUE();
    }

    // The first chest: one button after the other is lit, and does what it always does.

    private void StartFTUE()
    {
        if (!DuzuCache.IsChestFtueOver) Schedule(LookForNext, Beat, Beat);
    }

    internal void MoveFTUEState(ChestFtueState state)
    {
        currentState = state;
        if (state == ChestFtueState.LOBBY_OPEN_FIRST_CHEST) EndFTUE();
    }

    /// <summary>Ends the lesson: whoever has seen it, or doesn't care to, isn't shown it again.</summary>
    internal void EndFTUE()
    {
        (DuzuCache.IsChestFtueOver, currentState) = (true, ChestFtueState.NONE);
        Cancel(nameof(LookForNext));
    }

    private void LookForNext()
    {
        if (PopupController.Instance.IsActive(POPUPS.CHEST_FTUE) || FindNext() is not { } next) return;
        // Who has left the chest without unlocking it is back at the beginning.
        if (next.State <= currentState && next.State != ChestFtueState.LOBBY_UNLOCK_FIRST_CHEST) return;
        Lit = next;
        ActionShowPopup.Create(POPUPS.CHEST_FTUE).RunAction();
    }

    /// <summary>Whether the lit button is visible, and the first chest is still in the state that the lesson's step is about.</summary>
    internal static bool IsToDo((ChestFtueState State, Button Button) lit)
    {
        if (!lit.Button.Object.Exists() || !lit.Button.Object.IsActive || FindStarter() is not { } starter) return false;
        return ChestController.Instance.getVictoryChestModule().GetStatus(starter) == lit.State switch
        {
            ChestFtueState.LOBBY_OPEN_FIRST_CHEST => ChestStatus.OPEN, ChestFtueState.CHEST_POPUP_CASH_GRAB => ChestStatus.UNLOCKING, _ => ChestStatus.LOCKED,
        };
    }

    /// <summary>The slot of the first chest; null also while the first chest has to wait until another one has unlocked.</summary>
    private static string? FindStarter()
    {
        var chests = ChestController.Instance.getVictoryChestModule();
        return chests.SlotIds.FirstOrDefault(slot => UserController.GetCurrentUser()!.GetChestSlotAt(slot)?.chestType == CHEST_TYPE.STARTER_CHEST
            && (chests.GetStatus(slot) == ChestStatus.OPEN || !chests.IsAnotherChestInProgress(slot)));
    }

    private static (ChestFtueState State, Button Button)? FindNext()
    {
        var chests = ChestController.Instance.getVictoryChestModule();
        if (FindStarter() is not { } starter || !SceneController.Instance.IsLobbyLoaded()) return null;
        var status = chests.GetStatus(starter);
        if (PopupController.Instance.IsActive(POPUPS.CHEST_POPUP) && PopupController.Instance.GetPopup(POPUPS.CHEST_POPUP, true) is { } popup)
            return PopupController.Instance.IsOnTop(popup) && popup.GetComponent<ChestPopup>()!.Ways is var ways && ways.Slot == starter
                ? status switch
                {
                    ChestStatus.LOCKED => (ChestFtueState.CHEST_POPUP_LETS_START, ways.Unlock),
                    ChestStatus.UNLOCKING => (ChestFtueState.CHEST_POPUP_CASH_GRAB, ways.OpenNow),
                    ChestStatus.OPEN => (ChestFtueState.LOBBY_OPEN_FIRST_CHEST, ways.OpenNow),
                    _ => null,
                }
                : null;
        // The lesson waits until nothing else is shown in the lobby.
        if (!PopupController.Instance.NoPopupToBeShown() || ActionController.Instance.GetLobbyComponentHolder() is not { } lobby) return null;
        if (lobby.Object.Descendants(false).FirstOrDefault(item => item.Name == $"Chest{starter}")?.GetComponent<Button>() is not { } place
            || place.Object.GetComponentInParent<LobbyComponent>() is { IsBlockingLobbyPointerFtue: true })
            return null;
        return status switch
        {
            ChestStatus.LOCKED => (ChestFtueState.LOBBY_UNLOCK_FIRST_CHEST, place),
            ChestStatus.OPEN => (ChestFtueState.LOBBY_OPEN_FIRST_CHEST, place),
            _ => null,
        };
    }

    // The first thing of which the player has all pieces.

    internal void Begin()
    {
        Follow(InventoryController.Instance.OnInventoryUpdate, ChekAndStartFragFTUE);
        ChekAndStartFragFTUE();
    }

    /// <summary>Looks for a complete thing when the inventory has changed.</summary>
    internal void ChekAndStartFragFTUE()
    {
        if (!IsChestFTUEEnabled || DuzuCache.FragmentFtueShown) return;
        FirstComplete = (from kind in InventoryController.Instance.FragmentProgress
                         from id in kind.Value.Keys
                         select InventoryController.Instance.FindCard($"{kind.Key}_{id}"))
                         .FirstOrDefault(card => card?.state == InventoryCardState.FRAGMENTS_COMPLETE);
        RequeuFragFTUE();
    }

    /// <summary>Offers the lesson about pieces to the lobby, also after something else has closed it.</summary>
    internal void RequeuFragFTUE() => lesson_.Offer();

    /// <summary>Ends the lesson about pieces for good: the player has followed it, or doesn't care to.</summary>
    internal void EndFragmentFTUE() => DuzuCache.FragmentFtueShown = true;
}

public static partial class DuzuCache
{
    /// <summary>Whether the player has been shown where pieces are put together.</summary>
    public static bool FragmentFtueShown { get => fragmentFtueShown_.Value; set => fragmentFtueShown_.Value = value; }
    private static readonly CacheValue<bool> fragmentFtueShown_ = Flag(PerPlayer(ChestFTUE.CHEST_FRAGMENT_FTUE + "_"));

    /// <summary>Whether the player has heard that a thing at its highest level needs no more pieces.</summary>
    public static bool ExcessFragmentFtueShown { get => excessFragmentFtue_.Value > 0; set => excessFragmentFtue_.Value = value ? 1 : 0; }
    private static readonly CacheValue<int> excessFragmentFtue_ = Number(PerPlayer(ChestFTUE.CHEST_EXCESS_FRAGMENT_FTUE + "_"));

    /// <summary>Whether the player has heard that clips shorten the time of chests.</summary>
    public static bool ChestAdsFtueShown { get => chestAdsFtueShown_.Value; set => chestAdsFtueShown_.Value = value; }
    private static readonly CacheValue<bool> chestAdsFtueShown_ = Flag(PerPlayer(ChestFTUE.CHEST_ADS_FTUE + "_"));

    /// <summary>Whether the lesson about the first chest is over. Any number above 0 says so: earlier versions stored the number of the last step.</summary>
    public static bool IsChestFtueOver { get => chestFtue_.Value > 0; set => chestFtue_.Value = value ? 1 : 0; }
    private static readonly CacheValue<int> chestFtue_ = Number(PerPlayer(ChestFTUE.CHEST_FTUE + "_"));
}

public sealed class ChestFtueFeature : Feature
{
    public override IEnumerable<object> Rows =>
        [new Told<bool>("chestFTUEEnabled", isEnabled => ChestFTUE.Instance.Take(isEnabled)), new LobbyGuide(() => ChestFTUE.Instance.FtueRunning)];

    public override void OnSettled(UserGetResponse answer)
    {
        ChestFTUE.Instance.Begin();
    }
}
